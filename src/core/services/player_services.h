#pragma once

#include <memory>
#include <string_view>

#include "core/services/context.h"
#include "core/services/manager.h"

namespace racer::core {

// The services of a player, registered by the features and created at every launch.
//
// In the .cpp file of its manager, a feature writes
//   RACER_PLAYER_SERVICE(ShopManager);
// and callers use Context::Services<ShopManager>().
class PlayerServices {
 public:
  using Factory = std::shared_ptr<IService> (*)();
  static bool Add(std::string_view name, Factory factory);

  // Creates a new player context with all services and makes it the current context. A service can
  // use other services in its Init. They are initialized first, unless two services need each
  // other.
  static void Startup();
};

#define RACER_PLAYER_SERVICE(Class)                                                         \
  [[maybe_unused]] static const bool isService##Class = ::racer::core::PlayerServices::Add( \
      #Class,                                                                               \
      []() -> std::shared_ptr<::racer::core::IService> { return std::make_shared<Class>(); })

}  // namespace racer::core
