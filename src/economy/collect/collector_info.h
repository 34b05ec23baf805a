#pragma once

#include <functional>
#include <optional>

#include "core/items/reward_data.h"
#include "engine/math/math.h"

namespace racer::economy {

// Progress callbacks of a reward animation. All are optional.
struct CollectCallback {
  std::function<void()> onCollectBegin;
  std::function<void()> onCompleteFirst;  // the first icon has landed, and counting starts
  // Called at each landing with the icon's number, from 1, and whether that is the last number.
  // Icons may overtake each other, so the numbers can arrive out of order.
  std::function<void(int landed, bool isLast)> onUpdate;
  std::function<void()> onCompleteAll;      // also called if nothing flies
  std::function<void()> onCompleteUpdater;  // the counter has reached the balance
};

// A reward to show as icons that fly to its counter.
struct CollectorInfo {
  core::RewardData ResData;
  std::optional<engine::Vector3> From;   // world position; default: the middle of the screen
  std::optional<engine::Vector3> ToPos;  // default: the counter
  economy::CollectCallback CollectCallback;

  core::ResType GetResourceType() const { return ResData.GetResType(); }
};

}  // namespace racer::economy
