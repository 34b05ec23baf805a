#pragma once

#include <boost/describe.hpp>

namespace racer::economy {

// Status of a task or of a step of the career road or the pass. The values are the server's.
enum class RewardStatus { Locked = 0, CanClaim = 1, Claimed = 2 };
BOOST_DESCRIBE_ENUM(RewardStatus, Locked, CanClaim, Claimed)

}  // namespace racer::economy
