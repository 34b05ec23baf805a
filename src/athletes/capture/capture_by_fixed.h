#pragma once

#include <optional>
#include <vector>

#include "engine/math/math.h"
#include "roster/athletes/athlete_info.h"

namespace racer::athletes {

// An athlete that the claw can catch, and its rewards.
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

// The animals below the claw, and the luck that the player has collected with them.
struct CapturePoolData {
  std::int32_t PoolId = 0, TypeId = 0;
  std::int32_t CurLuckyValue = 0, MaxLuckyValue = 0;
  std::vector<CaptureData> AnimalList;
  engine::OrderedMap<std::int32_t, CaptureData> AnimalDict;  // by ID
};

// The claw with animals that the player can choose. No server offers any yet, so there are none.
struct CaptureByFixed {
  std::optional<athletes::CapturePoolData> CapturePoolData;
};

}  // namespace racer::athletes
