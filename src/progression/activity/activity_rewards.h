#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/ws/pb.h"
#include "proto/activity.pb.h"

// Rewards of the races in timed activities.
namespace racer::progression {

// A medal of an activity: its requirement and its rewards.
struct RewardRule {
  std::int32_t Level = 0;
  std::int32_t ReqValue = 0;  // points, or milliseconds in a time trial
  std::vector<core::RewardData> Rewards;
};

struct RewardRuleUtil {
  static RewardRule ToRewardRule(const pb::RewardRule& message);
  static std::vector<RewardRule> ToRewardRule(
      const google::protobuf::RepeatedPtrField<pb::RewardRule>& messages);
};

// What a race has changed in an activity. Medals are numbered from 1.
struct ActivityChange {
  std::int32_t ActivityId = 0;
  // The medals that the player had before the race, and has after it.
  engine::OrderedSet<std::int32_t> LastStarHashSet, CurStarHashSet;
  bool NewRecord = false;
};

struct ActivityChangeUtil {
  static ActivityChange ToActivityChange(const pb::ActivityChangeResp& message);
};

// Published when a page of an activity's ranking has arrived. Screens must check that it is for
// their activity.
struct EventActivityRank {
  pb::ActivityRankResp RankResp;
};

}  // namespace racer::progression
