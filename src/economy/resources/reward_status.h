#pragma once

#include <boost/describe.hpp>

namespace racer::economy {

// Of a task, a step of a road or of a pass, as the server numbers them.
enum class RewardStatus { Locked = 0, CanClaim = 1, Claimed = 2 };
BOOST_DESCRIBE_ENUM(RewardStatus, Locked, CanClaim, Claimed)

}  // namespace racer::economy
