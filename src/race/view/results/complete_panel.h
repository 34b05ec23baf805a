#pragma once

#include <functional>
#include <memory>

#include "engine/scene/scene_object.h"
#include "race/engine/flow/race_data.h"

namespace racer::race {

struct CompletePanelVm {
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  engine::OrderedMap<std::int32_t, pb::RankResult> AllRankResult;
  bool MultiplierState = false;
  std::vector<core::RewardData> Rewards;
  engine::OrderedMap<std::int32_t, std::vector<economy::ResAcqDistribution>> AcqDistribution;
  std::function<void()> OnAnimComplete;
  bool ShowRank = true;
};

// Place, rewards and the ad that multiplies them: part of every result dialog.
class CompletePanel : public engine::Component {
 public:
  void SetUp(CompletePanelVm vm);
};

}  // namespace racer::race
