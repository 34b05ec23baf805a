#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/ws/pb.h"
#include "proto/activity.pb.h"

// What the races of timed activities bring.
namespace racer::progression {

// A medal of an activity: what it asks for and what it pays.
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

// What a race has changed. Medals count from 1.
struct ActivityChange {
  std::int32_t ActivityId = 0;
  engine::OrderedSet<std::int32_t> LastStarHashSet, CurStarHashSet;  // held before and now
  bool NewRecord = false;
};

struct ActivityChangeUtil {
  static ActivityChange ToActivityChange(const pb::ActivityChangeResp& message);
};

// A page of an activity's ranking; each screen looks whether it is its own.
struct EventActivityRank {
  pb::ActivityRankResp RankResp;
};

}  // namespace racer::progression
