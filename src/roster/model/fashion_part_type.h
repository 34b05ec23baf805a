#pragma once

#include <boost/describe.hpp>

namespace racer::roster {

// Where a fashion item is worn. Each part holds one item.
enum class FashionPartType {
  None = 0,
  Hat = 1,
  Glasses = 2,
  Backpack = 3,
  Mouth = 4,
  LeftHand = 5,
  RightHand = 6,
  LeftEar = 7,
  RightEar = 8,
  WaistLeft = 9,
  Tie = 10,
  WaistRight = 11
};
BOOST_DESCRIBE_ENUM(FashionPartType, None, Hat, Glasses, Backpack, Mouth, LeftHand, RightHand,
                    LeftEar, RightEar, WaistLeft, Tie, WaistRight)

}  // namespace racer::roster
