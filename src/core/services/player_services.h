#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "core/services/context.h"
#include "core/services/manager.h"

namespace racer::core {

// The services of a login, each supplied by its feature and made in one fixed order at every
// launch.
//
// A feature writes in the .cpp of its manager:
//   RACER_PLAYER_SERVICE(ShopManager);
// and everybody reaches it with Context::Services<ShopManager>().
class PlayerServices {
 public:
  using Factory = void (*)(ServiceContainer& container);
  static bool Add(std::string_view name, Factory factory);

  // Makes a new player context, makes it the current one and fills it. Each service can find those
  // before it. Services of features that are not in this build are left out.
  static void Startup();
  // All names in the order of their making.
  static std::span<const std::string_view> GetOrder();
  static bool IsPresent(std::string_view name);
};

#define RACER_PLAYER_SERVICE(Class)                                                               \
  [[maybe_unused]] static const bool isService##Class =                                           \
      ::racer::core::PlayerServices::Add(#Class, [](::racer::core::ServiceContainer& container) { \
        container.Register(::racer::core::MakeManager<Class>());                                  \
      })

}  // namespace racer::core
