#pragma once

namespace racer::core {

// Published when there is something new to show to the player at home.
struct AdvertiseShowNext {};

}  // namespace racer::core
