#pragma once

namespace racer::core {
class ServiceContainer;
}

namespace racer::home {

// Registers the targets of all redirects.
struct RedirectIntegrated {
  // Does nothing if called again, as when a failed start is repeated.
  static void OnInit(core::ServiceContainer& services);
};

}  // namespace racer::home
