#pragma once

#include <optional>
#include <vector>

#include "engine/math/math.h"
#include "roster/athletes/athlete_info.h"

namespace racer::athletes {

// One athlete that a claw can reach, and what it brings.
struct ICaptureData {
  std::vector<core::RewardData> RewardList;
  roster::AthleteBasicInfo BasicInfo;
};

struct CaptureData : ICaptureData {
  std::int32_t Id = 0;
  std::int32_t State = 0;
  engine::Vector3 Pos{0};

  bool CanCatch() const { return State == 0; }
};

// The animals over which the claw hangs, and how much luck the player has gathered there.
struct CapturePoolData {
  std::int32_t PoolId = 0, TypeId = 0;
  std::int32_t CurLuckyValue = 0, MaxLuckyValue = 0;
  std::vector<CaptureData> AnimalList;
  engine::OrderedMap<std::int32_t, CaptureData> AnimalDict;  // by their ids
};

// The claw over animals that can be chosen. No server offers such animals yet, so there are none.
struct CaptureByFixed {
  std::optional<athletes::CapturePoolData> CapturePoolData;
};

}  // namespace racer::athletes
