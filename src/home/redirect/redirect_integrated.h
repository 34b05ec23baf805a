#pragma once

namespace racer::core {
class ServiceContainer;
}

namespace racer::home {

// Knows where each kind of redirect leads.
struct RedirectIntegrated {
  // For the whole process; a start that is tried again finds them there.
  static void OnInit(core::ServiceContainer& services);
};

}  // namespace racer::home
