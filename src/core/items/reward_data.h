#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "core/settings/game_config.h"
#include "engine/data/type_description.h"

namespace racer::core {

// The kind of an item: the last two decimal digits of its id.
enum class ResMainType {
  None = 0,
  Digital = 1,  // a currency or counter
  Animal = 2,
  Athlete = 3,
  Box = 7,
  Badge = 8,
  InherentSkill = 9,
  Fashion = 20,
  GameItem = 22,
  Trait = 26,
  Skin = 32,
  HubElement = 34
};

// The items that the code refers to by name. Any other item id is a valid value, too.
enum class ResType {
  None = 0,
  Milk = 101,
  Coin = 201,
  ClawExp = 301,
  TrainCoin = 401,
  PlayerExp = 501,
  Trophy = 601,
  BpExp = 701,
  ActiveCoin = 801,
  GreenGem = 901,
  Star = 1001,
  ArenaScore = 1101,
  ArenaTicket = 1201,
  ItemRocket = 122,
  ItemGoldWhistle = 10122
};

// An item id and an amount: a balance, a reward, a cost or a price.
struct RewardData {
  std::int32_t ItemId = 0;
  std::int32_t ItemCnt = 0;

  // Converts the 64-bit count of a message. Values out of range are clamped.
  static constexpr std::int32_t ToCount(std::int64_t count) {
    using Limits = std::numeric_limits<std::int32_t>;
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(count, Limits::min(), Limits::max()));
  }

  ResType GetResType() const { return static_cast<ResType>(ItemId); }
  ResMainType GetMainType() const {
    return static_cast<ResMainType>(ItemId % GameConfig::INT_HUNDRED);
  }
  friend bool operator==(const RewardData&, const RewardData&) = default;

  BOOST_DESCRIBE_CLASS(RewardData, (), (ItemId, ItemCnt), (), ())
};

}  // namespace racer::core
