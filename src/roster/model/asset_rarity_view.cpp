/*
 * Fills a view with an item's rarity, name and description, skipping the widgets that a template
 * lacks.
 */
#include "roster/model/asset_rarity_view.h"

#include "engine/text/text.h"
#include "roster/model/dress_up_util.h"
#include "ui/items/res_display_handler.h"
#include "ui/widgets/face.h"

namespace racer::roster {

using ui::ResDisplayHandler;

RACER_COMPONENT(AssetRarityView);

void AssetRarityView::Setup(std::int32_t itemId) {
  constexpr std::array faces{"paper", "grass", "sky", "grape", "sun"};
  const net::RarityType rarity = ResDisplayHandler::GetRarity(itemId);
  // Set in both directions, so a view hidden for one item reappears for the next.
  GetObject().SetActive(rarity != net::RarityType::None);
  if (rarity == net::RarityType::None) return;
  // The rarity's number picks the face, so the order of faces matters; at() throws for 5 and
  // above.
  if (rarityPanel) ui::ApplyFace(*rarityPanel, faces.at(static_cast<std::size_t>(rarity)));
  if (rarityText) rarityText->SetText(DressUpUtil::GetDressUpRarityDesc(rarity));
  if (nameText) nameText->SetText(ResDisplayHandler::GetNameText(itemId));
  if (descText) descText->SetText(ResDisplayHandler::GetDescText(itemId));
}

}  // namespace racer::roster
