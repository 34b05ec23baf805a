/*
 * Turns presses into level requests and shows what the next level costs. PointDown() starts a
 * press, and OnUpdate() turns it into a long press after a delay; a release before that is a tap.
 * Both end in DoLvUpgrade(), which checks the level limit and the cost before it calls the owner.
 * During a long press the owner drives the repetition through LongNextClick(). The cost is cached
 * by UpdateBtn(), which must therefore run after a level has been gained.
 */
#include "athletes/training/athlete_upgrade_btn.h"

#include "athletes/widgets/missing_res.h"
#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/kits/string_kit.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/resource_cost_tips.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "net/config/boot_config_manager.h"
#include "net/config/range.h"
#include "roster/athletes/athlete_utils.h"
#include "ui/items/res_display_handler.h"

namespace racer::athletes {

using core::AudioConstant;
using core::AudioController;
using economy::ResHandler;
using roster::AthleteInfo;
using roster::AthleteUtils;

RACER_COMPONENT(AthleteUpgradeItem);
RACER_COMPONENT(AthleteUpgradeBtn);
RACER_COMPONENT(PointerDownListener);
RACER_COMPONENT(AthleteUpgradeBtnAnim);

namespace {

std::vector<core::RewardData> GetNextCost(const AthleteInfo& athlete) {
  return AthleteUtils::GetUpgradeLvCost(athlete.BasicInfo.Star, athlete.Lv + 1);
}

}  // namespace

void AthleteUpgradeItem::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&AthleteUpgradeItem::OnBalance>(this));
}

void AthleteUpgradeItem::Setup(const AthleteInfo& athlete) {
  const bool isMax = AthleteUtils::ReachMaxLevel(athlete);
  costView->SetActive(!isMax);
  maxView->SetActive(isMax);
  costs = GetNextCost(athlete);
  ShowCosts();
}

// Runs again when a balance changes, to update the warning color. The icons set the number of
// places: with three icons and one cost, two places are hidden. There must be a text for every
// icon, because both lists share the index.
void AthleteUpgradeItem::ShowCosts() {
  for (std::size_t i = 0; i < costIcons.size(); ++i) {
    const bool isShown = i < costs.size();
    costIcons[i]->GetObject().SetActive(isShown);
    costTexts[i]->GetObject().SetActive(isShown);
    if (!isShown) continue;
    costIcons[i]->SetIcon(ui::ResDisplayHandler::IconAddress(costs[i].ItemId));
    economy::ShowCost(*costTexts[i], core::StringKit::NumberFormat(costs[i].ItemCnt),
                      ResHandler::ResEnough(costs[i]), warningColor);
  }
}

void AthleteUpgradeBtn::Setup(std::function<void(float)> lvUpgrade,
                              std::function<void()> longClickAction) {
  onLvUpgrade = std::move(lvUpgrade);
  onLongClick = std::move(longClickAction);
}

void AthleteUpgradeBtn::UpdateBtn(std::shared_ptr<const AthleteInfo> info) {
  athleteInfo = std::move(info);
  // `info` must not be null here. ResEnough() and OfferCost() rely on this list until the next
  // call.
  costList = GetNextCost(*athleteInfo);
  item->Setup(*athleteInfo);
}

bool AthleteUpgradeBtn::ResEnough() const { return ResHandler::ResEnough(costList); }

bool AthleteUpgradeBtn::DoLvUpgrade(bool preLongClick) {
  if (!athleteInfo || AthleteUtils::ReachMaxLevel(*athleteInfo)) return false;
  if (!ResEnough()) {
    // Also clears `click`, so that releasing the button after the offer does not count as a tap.
    StopLongClick();
    AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
    OfferCost();
    return false;
  }
  constexpr float Tap = 1, FirstOfHold = 1.6f, LaterOfHold = 1.9f;
  AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
  if (preLongClick) {
    onLvUpgrade(FirstOfHold);
  } else {
    // OnLongClick() has already counted the first level, so only later ones are added. The count
    // rises before the callback, because a request that fails at once resets it through Cancel().
    if (longClick) ++longClickNum;
    onLvUpgrade(longClick ? LaterOfHold : Tap);
  }
  return true;
}

// Offers the missing amount of the first item that the player lacks. For milk, offers the amount in
// the table for a price of this size, which is enough for several levels.
void AthleteUpgradeBtn::OfferCost() const {
  const auto cost = std::ranges::find_if_not(
      costList, [](const core::RewardData& one) { return ResHandler::ResEnough(one); });
  if (cost == costList.end()) return;
  if (cost->GetResType() == core::ResType::Milk) {
    for (const net::MilkConvertData& row : net::BootConfigManager::Resource->MilkConvert) {
      // The row is chosen by the full price, not by the missing part. If no row matches, the
      // missing amount is offered below.
      if (net::InRange(row, cost->ItemCnt)) return OfferMissingRes({cost->ItemId, row.Count});
    }
  }
  // With a price of 500 and 320 owned, 180 are offered.
  OfferMissingRes({cost->ItemId, cost->ItemCnt - ResHandler::GetResCnt(cost->ItemId)});
}

void AthleteUpgradeBtn::OnLongClick() {
  longClickNum = 1;
  // Set before the request, because a request that fails at once ends the long press.
  longClick = true;
  // Cancel() clears `click` too, so OnUpdate() does not try again while the finger stays down.
  if (!DoLvUpgrade(true)) Cancel();
}

bool AthleteUpgradeBtn::LongNextClick() {
  // Levels from taps are reported here as well without having been counted, so the count must not
  // fall below 0.
  longClickNum = std::max(longClickNum - 1, 0);
  return longClick && DoLvUpgrade(false);
}

void AthleteUpgradeBtn::Cancel() {
  // StopLongClick() alone keeps the count, so a level still on its way after the release is shown
  // as part of the long press. Cancel() drops it, because that level will not come.
  StopLongClick();
  longClickNum = 0;
}

void AthleteUpgradeBtn::PointDown() {
  click = true;
  downTime = 0;
  if (ResEnough() && onLongClick) onLongClick();
}

void AthleteUpgradeBtn::PointUp() {
  // After a long press has begun, the release must not buy another level.
  if (click && !longClick && !reqLock) DoLvUpgrade(false);
  click = false;
}

void AthleteUpgradeBtn::OnUpdate() {
  if (click && !longClick) {
    downTime += engine::Time::Delta();
    if (downTime > pressDurationTime) OnLongClick();
  } else if (longClick && engine::Input::WasReleased()) {
    StopLongClick();
    click = false;  // the press has ended, even if the finger has left the button
  }
}

void AthleteUpgradeBtnAnim::BtnAni(const AthleteInfo& info) {
  AnimKill();
  // A stopped pulse leaves the button at some size in between, so it returns to its original scale
  // before a new pulse starts or the button stays still.
  GetTransform().SetLocalScale(btnScale);
  if (AthleteUtils::ReachMaxLevel(info) || !btn->ResEnough()) return;
  btnAnim = engine::Tween::Scale(*this, btnScale * 1.1f, 0.5f)
                .SetEase(engine::Ease::OutSine)
                .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
}

}  // namespace racer::athletes
