#pragma once

namespace racer::progression {

// Something new waits for the player at home.
struct AdvertiseShowNext {};

}  // namespace racer::progression
