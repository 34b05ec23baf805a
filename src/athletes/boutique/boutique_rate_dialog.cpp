/*
 * Lists the boutique's possible prizes under a heading for each rarity. The panel flattens
 * headings and prizes into a single list of entries, and a heading is an entry whose item ID is 0.
 * The list view asks PickTemplate for the kind of row and Show for its content, and both rely on
 * that ID, so they have to agree.
 */
#include "athletes/boutique/boutique_rate_dialog.h"

#include "athletes/boutique/boutique_mgr.h"
#include "economy/resources/image_loader.h"
#include "economy/resources/reward_ratio_ex.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"

namespace racer::athletes {

using engine::Bind;
using ui::ResDisplayHandler;

RACER_COMPONENT(BoutiqueAnimalItem);
RACER_COMPONENT(BoutiqueRateGroup);
RACER_COMPONENT(BoutiqueRatePanel);
RACER_COMPONENT(BoutiqueRateDialog);

void BoutiqueAnimalItem::Setup(const net::RewardRatio& data) {
  const core::RewardData reward = economy::RewardRatioEx::ToReward(data);
  // An animal gets no count, so its row shows the name alone.
  const std::string count =
      reward.GetMainType() == core::ResMainType::Animal
          ? std::string()
          : ResDisplayHandler::GetRewardCountText(reward, ui::CountDisplayMode::MulNoFormat);
  const std::string name = ResDisplayHandler::GetNameText(data.Id);
  nameText->SetText(count.empty() ? name : name + " " + count);
  rarityText->SetText(economy::RewardRatioEx::GetDisRate(data));
  bg->SetFill(ResDisplayHandler::GetRarityStyle(data.Id));
  economy::ImageLoader::SetResIconSprite(*item, data.Id);
}

void BoutiqueRateGroup::Setup(net::RarityType rarity) {
  const int number = static_cast<int>(rarity);
  // Indexed by the rarity's number, from 0 to 4. A higher one makes at() throw, so a new rarity
  // needs a face here.
  constexpr std::array faces{"paper", "grass", "sky", "grape", "sun"};
  bg->SetStyle(faces.at(number));
  title->SetFace(faces.at(number));
  title->SetText(engine::Localise(fmt::format("label_accessory_rarity_{}", number)));
}

std::vector<BoutiqueRatePanel::Entry> BoutiqueRatePanel::GetRewardItems() {
  std::vector<Entry> items;
  for (const net::RewardRatio& row : BoutiqueMgr::Config().ClawSkinRatioCfg) {
    items.push_back({ResDisplayHandler::GetRarity(row.Id), row});
  }
  // Stable, so prizes of equal rarity stay in their configured order.
  std::ranges::stable_sort(items,
                           [](const Entry& a, const Entry& b) { return a.rarity > b.rarity; });
  std::vector<Entry> entries;
  for (const Entry& item : items) {
    // Starts a heading whenever the rarity changes, which works because the items are sorted.
    // Rarities 2, 4, 2 become heading 4, one prize, heading 2, two prizes: five rows.
    if (entries.empty() || entries.back().rarity != item.rarity) {
      entries.push_back({item.rarity, {}});
    }
    entries.push_back(item);
  }
  return entries;
}

void BoutiqueRatePanel::Setup() {
  entries = GetRewardItems();
  list->pickTemplate = Bind<&BoutiqueRatePanel::PickTemplate>(this);
  list->bind = Bind<&BoutiqueRatePanel::Show>(this);
  // Comes last, since the callbacks index into `entries` and must be in place when the list asks
  // for rows.
  list->SetCount(static_cast<int>(entries.size()));
}

void BoutiqueRatePanel::Show(engine::SceneObject& row, int item) {
  const Entry& entry = entries[item];
  if (entry.data.Id == 0) return row.Require<BoutiqueRateGroup>().Setup(entry.rarity);
  row.Require<BoutiqueAnimalItem>().Setup(entry.data);
}

}  // namespace racer::athletes
