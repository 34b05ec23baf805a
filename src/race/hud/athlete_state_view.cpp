/*
 * Shows one card for each of the player's athletes and enlarges the card of the main unit. SetUp
 * stores a pointer to the caller's race data, which must outlive its use here, then takes cards
 * from a pool and picks the main unit. Later, follow events and UpdateView can both change that
 * unit, and both go through ChangeMainUnit so that at most one card is large. UpdateView also
 * hands each unit's state to its card, which updates only the parts that the state contains.
 */
#include "race/hud/athlete_state_view.h"

#include "core/events/event_bus.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/ui/canvas_group.h"
#include "net/config/boot_config_manager.h"
#include "race/room/battle_room_manager.h"
#include "race/units/unit_types.h"
#include "roster/athletes/athlete.h"

namespace racer::race {

using core::EventChangeFollow;
using core::EventOperateSpeedUp;
using core::OperateSpeedUpType;

using namespace engine;

RACER_COMPONENT(AthleteStateItem);
RACER_COMPONENT(AthleteStateView);

void AthleteStateItem::Setup(int newUnitId, int skillId, int modelId, int skinId) {
  unitId = newUnitId;
  statsInfo->ClearSlider();
  skill->SetUp(skillId);
  ShowAthleteHead(*animalIcon, modelId, skinId, unitId);
}

void AthleteStateItem::ShowAnim() {
  constexpr float Way = 20, Seconds = 0.3f;
  Tween::LocalMoveX(*statsInfo, statsInfo->GetTransform().GetLocalPosition().x + Way, Seconds);
}

void AthleteStateItem::UpdateView(const response::UnitState& state) {
  if (state.has_naturalskilldurationstate()) {
    const response::NaturalDurationInfo& info = state.naturalskilldurationstate();
    UpdateSkillSlider(static_cast<float>(info.skillduration()),
                      static_cast<float>(info.skillallduration()), info.naturalskillstate());
  }
  if (state.has_hpprogressstate()) statsInfo->UpdateSlider(state.hpprogressstate());
  if (state.has_speedprogressstate()) statsInfo->UpdateSlider(state.speedprogressstate());
}

void AthleteStateItem::UpdateSkillSlider(float remainCd, float allCd, int state) {
  skill->GetObject().SetActive(state < static_cast<int>(SkillFlagType::SkillNormal));
  skill->UpdateSkillSlide(remainCd, allCd);
  skill->ChangeSkillMask(true);
}

void AthleteStateItem::SkillIconClick() {
  // A tap with 0.5 left is sent on, while one with 3 left is dropped.
  if (!skill->CdOk()) return;
  core::Reg::EventDispatcher().DispatchEvent(core::AppEventType::Head_Click, unitId);
}

void AthleteStateItem::OnPointDownEvent(OperateSpeedUpType type) {
  constexpr float LargeScale = 1.15f, Seconds = 0.3f;
  // Stops the earlier animation first, so that a quick release does not compete with the press.
  // Types other than press and release start no new one.
  statsAni.Kill();
  if (type == OperateSpeedUpType::PointDown) {
    statsAni = Tween::Scale(*statsInfo, LargeScale, Seconds);
  } else if (type == OperateSpeedUpType::PointUp) {
    statsAni = Tween::Scale(*statsInfo, 1, Seconds);
  }
}

void AthleteStateView::SetUp(AthleteCoreData& coreData) {
  athleteCoreData = &coreData;
  // Reset before the cards are filled, so that each starts small and ChangeMainUnit does not skip
  // a unit that was main before.
  mainUnitId = -1;
  if (!matchItemPool) matchItemPool.emplace(stateItemPre);
  const int count = static_cast<int>(coreData.PlayerUnits.size());
  const auto cards = matchItemPool->InstantiateAll(count, *matchItemParent);
  auto card = cards.begin();
  matchItemDict.clear();
  for (const int unitId : coreData.PlayerUnits) {
    SetUpCard(**card, unitId);
    matchItemDict[unitId] = *card++;
  }
  // Each competing unit becomes main in turn and moves to the front, and the tracked one goes last
  // so that it wins. If PlayerUnits yields 1, 2 and 3, all competing, and 2 is tracked, the cards
  // end up as 2, 3, 1. If the tracked unit does not compete, the last competing one stays main.
  for (const int unitId : coreData.PlayerUnits) ChangeFollow({unitId});
  ChangeFollow({coreData.TrackedUnit});
}

void AthleteStateView::ChangeFollow(const EventChangeFollow& change) {
  // Reads athleteCoreData, so SetUp must have run before a follow event arrives.
  if (athleteCoreData->CompetitionUnits.contains(change.UintId)) ChangeMainUnit(change.UintId);
}

namespace {

// Returns the athlete's trained skill or, if it has none, the skill of its species.
int FindSkill(const response::AthleteInfo& info) {
  auto* const roster = core::Context::FindService<roster::Athlete>();
  const auto athlete = roster ? roster->Find(info.athleteid()) : nullptr;
  if (athlete && !athlete->Skills.empty()) return athlete->Skills[0].Id;
  const auto& species = net::BootConfigManager::Animal->AnimalBasic;
  const auto* const found = engine::FindValue(species, info.athletemodelid());
  return found ? found->NaturalSkill : 0;
}

}  // namespace

void AthleteStateView::SetUpCard(AthleteStateItem& card, int unitId) {
  if (const auto* const athlete = engine::FindValue(BattleRoomManager::Room().Animals, unitId)) {
    const response::AthleteInfo& info = *athlete;
    card.Setup(unitId, FindSkill(info), info.athletemodelid(), info.skinid());
  }
  ShowAsMain(card, unitId == mainUnitId);
}

void AthleteStateView::ShowAsMain(AthleteStateItem& card, bool isMain) {
  card.GetTransform().SetLocalScale(isMain ? 1 : SideScale);
  card.ShowStats(isMain);
}

void AthleteStateView::InitView() {
  core::Bus().Subscribe<EventOperateSpeedUp>(Bind<&AthleteStateView::OperateSpeedUp>(this));
  core::Bus().Subscribe<EventChangeFollow>(Bind<&AthleteStateView::ChangeFollow>(this));
}

void AthleteStateView::DisposeView() {
  core::Bus().Unsubscribe<EventOperateSpeedUp>(Bind<&AthleteStateView::OperateSpeedUp>(this));
  core::Bus().Unsubscribe<EventChangeFollow>(Bind<&AthleteStateView::ChangeFollow>(this));
}

void AthleteStateView::OperateSpeedUp(const EventOperateSpeedUp& event) {
  // GuideReady hides the view and GuideTrigger shows it again. In between, guideSetHide keeps
  // ShowView from revealing it early. Other types leave the visibility alone.
  const bool isReady = event.SpeedUpType == OperateSpeedUpType::GuideReady;
  if (isReady || event.SpeedUpType == OperateSpeedUpType::GuideTrigger) {
    guideSetHide = isReady;
    GetObject().SetActive(!isReady);
  }
  for (const auto& [unitId, card] : matchItemDict) card->OnPointDownEvent(event.SpeedUpType);
}

void AthleteStateView::ShowView() {
  if (!guideSetHide) GetObject().SetActive(true);
  MoveAndFade(true);
  for (const auto& [unitId, card] : matchItemDict) card->ShowAnim();
}

void AthleteStateView::HideView() { MoveAndFade(false); }

void AthleteStateView::MoveAndFade(bool isShown) {
  const float y = canvasGroup->GetTransform().GetLocalPosition().y;
  Tween::Fade(*canvasGroup, isShown ? 1 : 0, ShowDuration);
  // The move is relative: with an offset of 50, showing takes y from 0 to 50 and hiding takes it
  // back. The view returns to its place only if the calls alternate and each move has ended before
  // the next.
  Tween::LocalMoveY(*canvasGroup, y + (isShown ? doMoveOffset : -doMoveOffset), ShowDuration);
}

void AthleteStateView::UpdateView(const UnitStateMap& unitStateMap) {
  if (!Active) return;
  for (const auto& [unitId, card] : matchItemDict) {
    if (const response::UnitState* state = FindUnitState(unitStateMap, unitId)) {
      card->UpdateView(*state);
    }
    const auto& competing = athleteCoreData->CompetitionUnits;
    // If the main unit does not compete, the first card whose unit does takes over. ChangeMainUnit
    // updates mainUnitId at once, so later cards fail the second test and stay small.
    if (competing.contains(unitId) && !competing.contains(mainUnitId)) ChangeMainUnit(unitId);
  }
}

void AthleteStateView::ChangeMainUnit(int unitId) {
  if (unitId == mainUnitId) return;
  // The exchange stores the new id and yields the old one, whose card shrinks. A new unit without
  // a card still becomes main, and then no card is large.
  const auto earlier = matchItemDict.find(std::exchange(mainUnitId, unitId));
  if (earlier != matchItemDict.end()) ShowAsMain(*earlier->second, false);
  const auto now = matchItemDict.find(unitId);
  if (now == matchItemDict.end()) return;
  now->second->GetObject().SetSiblingIndex(0);
  ShowAsMain(*now->second, true);
}

}  // namespace racer::race
