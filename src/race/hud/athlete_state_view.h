#pragma once

#include "core/events/race_events.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "race/hud/i_run_view.h"
#include "race/hud/match_state_skill.h"
#include "race/hud/match_stats.h"
#include "race/room/unit_states.h"
#include "race/units/core_data.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::race {

// The status card of one of the player's athletes: its skill while in use, and its stats.
class AthleteStateItem : public engine::Component {
 public:
  void Setup(int unitId, int skillId, int modelId, int skinId);
  void ShowAnim();
  void UpdateView(const response::UnitState& state);
  void UpdateSkillSlider(float remainCd, float allCd, int state);
  void ShowStats(bool value) { statsInfo->GetObject().SetActive(value); }
  void SkillIconClick();
  // Enlarges the stats while the whistle is held.
  void OnPointDownEvent(core::OperateSpeedUpType type);

 private:
  engine::Ref<engine::Icon> animalIcon;
  engine::Ref<MatchStateSkill> skill;
  engine::Ref<MatchStatsInfo> statsInfo;
  int unitId = 0;
  engine::Tween statsAni;

  BOOST_DESCRIBE_CLASS(AthleteStateItem, (Component), (SkillIconClick), (),
                       (animalIcon, skill, statsInfo))
};

// The status cards of the player's athletes. If the tracked athlete competes, its card is the
// largest. That card is also the lowest, because higher up it would cover the athlete.
class AthleteStateView : public engine::Component, public IRunView {
 public:
  RunViewType GetViewType() const override { return RunViewType::State; }
  void SetUp(AthleteCoreData& coreData);
  void InitView() override;
  void DisposeView() override;
  void ShowView() override;
  void HideView() override;
  void UpdateView(const UnitStateMap& unitStateMap);
  void ChangeMainUnit(int unitId);

 private:
  static constexpr float ShowDuration = 0.6f, SideScale = 0.8f;

  void SetUpCard(AthleteStateItem& card, int unitId);
  static void ShowAsMain(AthleteStateItem& card, bool isMain);
  void OperateSpeedUp(const core::EventOperateSpeedUp& event);
  void ChangeFollow(const core::EventChangeFollow& change);
  void MoveAndFade(bool isShown);

  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::SceneObject> matchItemParent;
  engine::Ref<AthleteStateItem> stateItemPre;
  float doMoveOffset = 50;

  AthleteCoreData* athleteCoreData = nullptr;
  int mainUnitId = -1;  // the large card's unit; -1: none
  engine::OrderedMap<int, engine::Ref<AthleteStateItem>> matchItemDict;
  std::optional<ui::InstantiatePool<AthleteStateItem>> matchItemPool;
  bool guideSetHide = false;  // a guide will show this view later

  BOOST_DESCRIBE_CLASS(AthleteStateView, (Component), (), (),
                       (canvasGroup, matchItemParent, stateItemPre, doMoveOffset))
};

}  // namespace racer::race
