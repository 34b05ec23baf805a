/*
 * Draws a trait as a small tag and as a full description. The panel contains a tag and passes it
 * the same pair, and clicking a tag opens the dialog for the pair it last received. Trait 0 means
 * none and hides either view.
 */
#include "athletes/traits/trait_view.h"

#include "athletes/traits/trait_tips_dialog.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "roster/athletes/trait_util.h"
#include "ui/items/res_display_handler.h"
#include "ui/widgets/face.h"

namespace racer::athletes {

using roster::TraitUtil;
using ui::ResDisplayHandler;

RACER_COMPONENT(TraitViewUGUI);
RACER_COMPONENT(TraitTipsPanel);

void TraitViewUGUI::SetTrait(std::pair<std::int32_t, std::int32_t> traitAndLevel) {
  // Stored even for trait 0, so a click can't open the trait shown before.
  shown = traitAndLevel;
  const std::int32_t trait = shown.first;
  GetObject().SetActive(trait != 0);
  if (trait == 0) return;
  const roster::TraitAsset& look = TraitUtil::GetTraitAsset(trait);
  // The panel, mark and icon are optional, but the text must be set.
  if (panelImg) panelImg->SetEdge(look.PanelEdge);
  if (panelMark) panelMark->SetFill(look.MarkFill);
  if (panelMarkImg) panelMarkImg->SetIcon(ResDisplayHandler::IconAddress(trait));
  text->SetText(ResDisplayHandler::GetNameText(trait));
  if (!keepsColor) text->SetColor(look.TextColor);
}

void TraitViewUGUI::OnClick() { TraitTipsDialog::ShowDialog(shown); }

void TraitTipsPanel::SetTrait(std::pair<std::int32_t, std::int32_t> traitAndLevel) {
  const auto [traitType, level] = traitAndLevel;
  GetObject().SetActive(traitType != 0);
  if (traitType == 0) return;
  traitViewUGUI->SetTrait(traitAndLevel);
  rarityText->SetText(TraitUtil::GetTraitRarityDesc(ResDisplayHandler::GetRarity(traitType)));
  ui::ApplyFace(*rarityTag, TraitUtil::GetTraitAsset(traitType).Face);
  traitDesc->SetText(TraitUtil::GetTraitDesc(traitType, level));
  // Must follow the new description, because the alignment depends on its number of lines.
  CalLayout();
}

void TraitTipsPanel::CalLayout() { traitDesc->AlignByLines(); }

}  // namespace racer::athletes
