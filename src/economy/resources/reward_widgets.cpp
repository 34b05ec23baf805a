/*
 * Implements the optional parts of a reward cell. RewardDisplayItem::Setup() calls BuildUp() on
 * each widget after it has set the icon and texts, so the widgets work on a filled cell. Cells are
 * reused, so a widget has to set its full state each time and not build on what the last reward
 * left. ResStars and ResCardTraitRarity are no such widgets: other code calls them directly.
 */
#include "economy/resources/reward_widgets.h"

#include "economy/resources/image_loader.h"
#include "engine/base/find_value.h"
#include "engine/data/assets.h"
#include "engine/scene/copy.h"
#include "engine/scene/rect_transform.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "net/config/boot_config_manager.h"

namespace racer::economy {

using core::RewardData;
using ui::ResDisplayHandler;

RACER_COMPONENT(DynamicDisplayWidget);
RACER_COMPONENT(DynamicOffsetWidget);
RACER_COMPONENT(DynamicScaleWidget);
RACER_COMPONENT(DynamicPileWidget);
RACER_COMPONENT(NativeSizeWidget);
RACER_COMPONENT(RewardBgWidget);
RACER_COMPONENT(ResStars);
RACER_COMPONENT(RewardStarWidget);
RACER_COMPONENT(ResCardTraitRarity);
RACER_COMPONENT(RewardCanClaimWidget);
RACER_COMPONENT(RewardClaimWidget);

void DynamicDisplayWidget::BuildUp(RewardDisplayItem& displayItem, const RewardData& reward) {
  ImageLoader::SetResIconSprite(displayItem.GetIcon(), reward.ItemId, iconDisplayMode);
}

void DynamicOffsetWidget::BuildUp(RewardDisplayItem& displayItem, const RewardData&) {
  // Sets the position instead of adding to it, so repeated calls don't push the icon further up.
  displayItem.GetIcon().GetRect().SetAnchoredPosition({0, offset});
}

void DynamicScaleWidget::BuildUp(RewardDisplayItem& displayItem, const RewardData&) {
  displayItem.GetIcon().GetTransform().SetLocalScale(scale);
}

void DynamicPileWidget::BuildUp(RewardDisplayItem& displayItem, const RewardData& reward) {
  auto* const pile =
      engine::FindAsset<engine::Sprite>(ResDisplayHandler::IconAddress(reward.ItemId) + suffix);
  // With an empty suffix the lookup asks for the plain icon, which could undo the display mode
  // chosen before; hence the check. If no such sprite exists, the icon stays as it is. For
  // example, icon "gem" with suffix "_pile" looks for "gem_pile".
  if (!suffix.empty() && pile) displayItem.GetIcon().SetSprite(pile);
}

void NativeSizeWidget::BuildUp(RewardDisplayItem& displayItem, const RewardData&) {
  engine::Image& icon = displayItem.GetIcon();
  const engine::SceneObject* parent = icon.GetObject().GetParent();
  // Has to come before the sizes are compared, as it undoes the size that an earlier reward was
  // given.
  icon.SetNativeSize();
  if (!parent || !parent->GetRect()) return;
  const engine::Vector2 room = parent->GetRect()->GetSize(), size = icon.GetRect().GetSize();
  if (room.x >= size.x && room.y >= size.y) return;
  // One side too large is enough to get here. A 200 x 100 icon in a 120 x 120 frame takes the
  // frame's size, and keeping the aspect preserves its 2:1 shape.
  icon.GetRect().SetSize(room);
  icon.SetKeepsAspect(true);
}

void RewardBgWidget::SetBg(const RewardData& reward) {
  SetFace(ResDisplayHandler::GetRarityStyle(reward.ItemId));
}

void RewardBgWidget::SetFace(std::string_view face) {
  // Built from `style` each time, so faces replace each other: "epic" gives "cell epic" with the
  // default style.
  if (bg) bg->SetStyle(fmt::format("{} {}", style, face));
}

void ResStars::CreateStar(int count) {
  // A reference to the object's own list, so the loop sees each copy it adds and ends. Needs at
  // least one child as the template if count is above 0.
  const auto& stars = GetObject().GetChildren();
  while (std::ssize(stars) < count) engine::Instantiate(*stars.front(), &GetObject());
  // Counts down while it walks the row. With five stars and a count of 3, the first three see 3, 2
  // and 1 and are shown; the others see 0 and -1 and are hidden.
  for (engine::SceneObject* star : stars) star->SetActive(count-- > 0);
}

void ResStars::CreateInitStar(std::int32_t itemId) {
  const auto& animals = net::BootConfigManager::Animal->AnimalBasic;
  const auto* const animal = engine::FindValue(animals, itemId);
  CreateStar(animal ? animal->InitStar : 0);
}

void RewardStarWidget::SetStar(const RewardData& reward) {
  const bool isAnimal = reward.GetMainType() == core::ResMainType::Animal;
  // Switched both ways, since a reused cell may have held an athlete before.
  starContent->GetObject().SetActive(isAnimal);
  if (isAnimal) starContent->CreateInitStar(reward.ItemId);
}

void ResCardTraitRarity::Setup(std::int32_t traitId) {
  // Having a rarity is the whole test for a trait. Id 0, which the reward list passes for items
  // that aren't athletes, is meant to hide the label.
  const bool isTrait = ResDisplayHandler::GetRarity(traitId) != net::RarityType::None;
  traitObj->SetActive(isTrait);
  if (!isTrait) return;
  trait->SetFill(ResDisplayHandler::GetRarityStyle(traitId));
  traitText->SetText(ResDisplayHandler::GetNameText(traitId));
}

}  // namespace racer::economy
