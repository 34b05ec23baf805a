#pragma once

#include <memory>
#include <string_view>

#include "core/services/context.h"
#include "core/services/manager.h"

namespace racer::core {

// The services of a login, each supplied by its feature and made at every launch.
//
// A feature writes in the .cpp of its manager:
//   RACER_PLAYER_SERVICE(ShopManager);
// and everybody reaches it with Context::Services<ShopManager>().
class PlayerServices {
 public:
  using Factory = std::shared_ptr<IService> (*)();
  static bool Add(std::string_view name, Factory factory);

  // Makes a new player context, makes it the current one and fills it. A service that asks for
  // another one in its Init gets it whole, unless that one is just asking for it.
  static void Startup();
};

#define RACER_PLAYER_SERVICE(Class)                                                         \
  [[maybe_unused]] static const bool isService##Class = ::racer::core::PlayerServices::Add( \
      #Class,                                                                               \
      []() -> std::shared_ptr<::racer::core::IService> { return std::make_shared<Class>(); })

}  // namespace racer::core
