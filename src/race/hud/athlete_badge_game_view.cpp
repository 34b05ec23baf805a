/*
 * Shows a toast whenever a badge of the tracked athlete starts to work, and stacks the toasts in
 * slots along y. UpdateView compares the active skills with those of the last server frame and
 * hands new ones to Show, which builds the toast, animates it and calls Restack. A toast leaves
 * through Expire after two seconds, or sooner if Restack counts more than maxNum. Both ways use
 * Hide, which destroys it after the fade.
 */
#include "race/hud/athlete_badge_game_view.h"

#include "athletes/badges/badge_config.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/scene/copy.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(AthleteBadgeGameItem);
RACER_COMPONENT(AthleteBadgeGameView);

void AthleteBadgeGameItem::Setup(const athletes::AthleteBadge& badge) {
  descText->SetText(PromptState2Str(badge.Id));
  // Type and rarity form one number: type 2 with rarity 3 gives "badge/32". If there is no such
  // icon, "badge/1" is shown.
  const std::string icon = fmt::format("badge/{}", badge.StatsType + badge.Rarity * 10);
  iconImg->SetIcon(FindIconLook(icon) ? icon : "badge/1");
}

std::string AthleteBadgeGameItem::PromptState2Str(int skillId) {
  constexpr int IdsOfType = 1000;
  // The division drops the last three digits, so the id 12034 gives "label_passive_type_12".
  return Localise(fmt::format("label_passive_type_{}", skillId / IdsOfType), "");
}

void AthleteBadgeGameItem::Show() {
  constexpr float Seconds = 0.3f;
  canvasGroupAni.Kill();
  canvasGroupAni = Tween::Fade(*canvasGroup, 1, Seconds);
}

void AthleteBadgeGameItem::Hide() {
  constexpr float Seconds = 0.6f;
  // A toast can be hidden while it still fades in, and the two fades would then set opposite
  // values.
  canvasGroupAni.Kill();
  canvasGroupAni =
      Tween::Fade(*canvasGroup, 0, Seconds).OnComplete([this] { Destroy(&GetObject()); });
}

void AthleteBadgeGameItem::NextMove(float h, int index) {
  constexpr float Seconds = 0.6f;
  const float x = GetTransform().GetLocalPosition().x;
  // Only the first call places the toast directly in its slot; later calls move it from where it
  // is. Afterwards posIndex is one past the target slot, so each call moves the toast on by at
  // least one. After a first call with index 0 it is 1, and a call with index -1 then leads to
  // slot 1.
  if (posIndex < 0) GetTransform().SetLocalPosition({x, static_cast<float>(index) * h, 0});
  posIndex = std::max(posIndex, index);
  moveAni.Kill();
  moveAni = Tween::LocalMoveY(*this, static_cast<float>(posIndex++) * h, Seconds);
}

void AthleteBadgeGameView::UpdateView(const UnitStateMap& unitStateMap) {
  constexpr int Begins = 1;
  const response::UnitState* state =
      FindUnitState(unitStateMap, GameCoreManager::Instance().GetTrackedUnit());
  // Extrapolated frames list no badges.
  if (!state || AnimalsRunManager::Instance()->IsExtrapolated()) return;
  const auto& badges = athletes::GetBadges().BadgeCfg;
  // Empties the set and refills it from this frame, so a skill that stops and later begins again
  // gets a new toast.
  const engine::OrderedSet<int> before = std::exchange(working, {});
  for (const response::SkillAndBuffState& buff : state->skillbuffstate()) {
    if (buff.stateflag() != Begins) continue;
    working.insert(buff.skillid());
    if (before.contains(buff.skillid())) continue;
    if (const auto* const badge = engine::FindValue(badges, buff.skillid())) Show(*badge);
  }
}

void AthleteBadgeGameView::Show(const athletes::AthleteBadge& badge) {
  constexpr float MoveSeconds = 0.3f, WidthSeconds = 0.45f, HeightSeconds = 0.5f, ShownSeconds = 2;
  AthleteBadgeGameItem& item = Instantiate(*itemPrefab, itemParent.Get());
  item.Setup(badge);
  item.GetTransform().SetLocalPosition({startPos, 0});
  item.GetTransform().SetLocalScale(0);
  item.Show();
  Tween::LocalMoveX(item, endPos.x, MoveSeconds);
  Tween::ScaleX(item, 1, WidthSeconds).SetEase(Ease::OutBack);
  Tween::ScaleY(item, 1, HeightSeconds).SetEase(Ease::OutCirc);
  items.push_back(&item);
  DelayedCall(item, ShownSeconds, [this, &item] { Expire(item); }).SetUnscaled();
  Restack();
}

void AthleteBadgeGameView::Expire(AthleteBadgeGameItem& item) {
  item.Hide();
  // An index of -1 never decides the slot, so the toast just moves on by one while it fades.
  item.NextMove(endPos.y, -1);
  std::erase(items, &item);
}

void AthleteBadgeGameView::Restack() {
  // Drops toasts that have been destroyed, before they are counted or moved.
  std::erase_if(items, [](const auto& item) { return !item; });
  // Slots count from the newest toast. With four toasts and a maxNum of 3, the newest gets index 0
  // and the oldest 3; tooMany is 1, so the oldest is hidden and then leaves the list.
  const int count = static_cast<int>(items.size()), tooMany = std::max(count - maxNum, 0);
  for (int i = 0; i < count; ++i) {
    items[i]->NextMove(endPos.y, count - 1 - i);
    if (i < tooMany) items[i]->Hide();
  }
  items.erase(items.begin(), items.begin() + tooMany);
}

}  // namespace racer::race
