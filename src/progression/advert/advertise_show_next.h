#pragma once

namespace racer::progression {

// A dialog has closed: the next promotion may pop up.
struct AdvertiseShowNext {};

}  // namespace racer::progression
