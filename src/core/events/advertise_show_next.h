#pragma once

namespace racer::core {

// Something new waits for the player at home.
struct AdvertiseShowNext {};

}  // namespace racer::core
