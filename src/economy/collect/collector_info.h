#pragma once

#include <functional>
#include <optional>

#include "core/items/reward_data.h"
#include "engine/math/math.h"

namespace racer::economy {

// How far a flight of icons has come. Whoever asks for one fills what he needs.
struct CollectCallback {
  std::function<void()> onCollectBegin;
  std::function<void()> onCompleteFirst;  // the first icon has landed, and the counter counts
  // At each landing: how many there are with this one, and whether it is the last icon. First and
  // last go by the icons' numbers; those in between may overtake each other.
  std::function<void(int landed, bool isLast)> onUpdate;
  std::function<void()> onCompleteAll;      // also when nothing flies
  std::function<void()> onCompleteUpdater;  // the counter shows the balance
};

// A gain that flies to its counter as a few icons.
struct CollectorInfo {
  core::RewardData ResData;
  std::optional<engine::Vector3> From;   // in the world; none: the middle of the screen
  std::optional<engine::Vector3> ToPos;  // none: the counter
  economy::CollectCallback CollectCallback;

  core::ResType GetResourceType() const { return ResData.GetResType(); }
};

}  // namespace racer::economy
