/*
 * Presents a level change as a badge and a list of unlocked and upcoming features. Show() creates
 * the lines before it fits the panel, because the fit measures their total height. UnlockAnim
 * separates a level that was just reached, which animates the badge and publishes events for the
 * unlocked modules and at the end, from a mere lookup, which does neither.
 */
#include "progression/player/player_level_upgrade_dialog.h"

#include <algorithm>
#include <map>

#include "core/events/event_bus.h"
#include "engine/data/localised_text.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/layout.h"
#include "engine/ui/screen_change.h"
#include "net/config/boot_config_manager.h"
#include "progression/unlock/unlock_events.h"
#include "ui/home/home_events.h"

namespace racer::progression {

using engine::SceneObject;
using engine::Tween;

RACER_COMPONENT(PlayerLevelUpgradeDialog);

void PlayerLevelUpgradeDialog::Show() {
  Dialog::Show();
  ShowLevel();
  ShowUnlocks();
  engine::ScreenChange() += engine::Bind<&PlayerLevelUpgradeDialog::FitToScreen>(this);
  FitToScreen();
}

// Drops in the badge with the old level, then flips it to the new one. Celebrates nothing if the
// player only looks their level up.
void PlayerLevelUpgradeDialog::ShowLevel() {
  const std::string reached = std::to_string(dialogContext.Level);
  level->SetText(dialogContext.UnlockAnim ? std::to_string(dialogContext.LastLevel) : reached);
  confetti->SetActive(dialogContext.UnlockAnim);
  // A lookup stops here, with the badge at rest and the reached level already in place.
  if (!dialogContext.UnlockAnim) return title->SetTerm("item_name_501");
  // The resting height is read before the badge is raised by 700, so that the drop can end there.
  const float height = badge->GetRect()->GetAnchoredPosition().y;
  badge->GetRect()->SetAnchoredY(height + 700);
  // The number changes while its horizontal scale is 0, which hides the swap in the middle of the
  // flip.
  engine::Sequence(*this)
      .AppendInterval(0.1f)
      .Append(Tween::AnchoredMoveY(*badge, height, 0.6f).SetEase(engine::Ease::OutBounce))
      .Append(Tween::ScaleX(*level, 0, 0.12f).SetEase(engine::Ease::InSine))
      .AppendCallback([this, reached] { level->SetText(reached); })
      .Append(Tween::ScaleX(*level, 1, 0.3f).SetEase(engine::Ease::OutBack));
}

void PlayerLevelUpgradeDialog::ShowUnlocks() {
  // The map sorts the rows by level, which the upper_bound searches need. Several modules can
  // share a level.
  std::map<std::int32_t, std::vector<const net::ModuleUnlockCfg*>> levels;
  for (const net::ModuleUnlockCfg& row : net::BootConfigManager::Module->ModuleUnlockCfg) {
    if (row.UnlockCondition.Key == net::ConditionType::AccountLevel) {
      levels[row.UnlockCondition.Val].push_back(&row);
    }
  }
  const auto getTerms = [](const auto& rows) {
    Terms terms;
    for (const auto* row : rows) {
      // A row without a description gets no line, but its module can still be announced below.
      if (!row->DescKey.empty()) terms.push_back(row->DescKey);
    }
    return terms;
  };
  Terms unlocked;
  const auto next = levels.upper_bound(dialogContext.Level);
  // Visits the levels above LastLevel up to and including Level. With rows at 5, 6, 7 and 9, a
  // change from 5 to 7 visits 6 and 7, and next is 9. LastLevel must not exceed Level, or the loop
  // could start beyond next and miss its end.
  for (auto at = levels.upper_bound(dialogContext.LastLevel); at != next; ++at) {
    const Terms terms = getTerms(at->second);
    unlocked.insert(unlocked.end(), terms.begin(), terms.end());
    if (!dialogContext.UnlockAnim) continue;
    for (const auto* row : at->second) {
      core::Bus().Publish(progression::EventUnlockModule{row->Module});
    }
  }
  AddSection("label_unlock_unlocked", 0, *unlockObj, unlocked);
  if (next != levels.end()) {
    AddSection("label_unlock_next", next->first, *nextObj, getTerms(next->second));
  }
}

void PlayerLevelUpgradeDialog::AddSection(const std::string& title, std::int32_t titleLevel,
                                          const SceneObject& line, const Terms& terms) {
  if (terms.empty()) return;
  AddLine(*unlockTitle, title, {std::to_string(titleLevel)});
  for (const std::string& term : terms) AddLine(line, term);
}

void PlayerLevelUpgradeDialog::AddLine(const SceneObject& source, const std::string& term,
                                       std::vector<std::string> arguments) {
  SceneObject& line = engine::Instantiate(source, unlockParent.Get());
  line.SetActive(true);
  const engine::Ref text = line.GetComponentInChildren<engine::LocalisedText>();
  text->SetTerm(term, std::move(arguments));
  line.GetTransform().SetLocalScale(0);
  // The lines grow in turn: the first after 0.3 s, the second after 0.36 s. The counter runs on
  // across titles and sections, so the order on screen is kept.
  Tween::Scale(line, 1, 0.2f).SetDelay(0.3f + 0.06f * static_cast<float>(lines++));
}

void PlayerLevelUpgradeDialog::FitToScreen() {
  constexpr float CheerHeight = 430;  // height of the cheering athletes above the panel
  engine::RectTransform& frame = unlockParent->Require<engine::RectTransform>();
  // The height read below must include the lines that were just added.
  engine::RebuildLayout(frame);
  const float wanted = frame.GetHeight() + 2 * CheerHeight;
  // A frame of 1000 wants 1860. A height of 1500 then gives a scale of about 0.81, while 2000
  // leaves it at 1.
  scaled->GetTransform().SetLocalScale(std::min(1.0f, GetRect().GetHeight() / wanted));
}

void PlayerLevelUpgradeDialog::OnDestroyed() {
  if (dialogContext.UnlockAnim) core::Bus().Publish(ui::EventHubNewElement{});
}

}  // namespace racer::progression
