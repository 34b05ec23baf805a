#pragma once

namespace racer::home {

// The player looks at his room again: furniture that was unlocked meanwhile may appear.
struct EventHubNewElement {};

}  // namespace racer::home
