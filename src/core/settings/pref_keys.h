#pragma once

#include <string>
#include <string_view>

// The preferences of one device serve whoever signs in there. Each key says whose its value is, so
// that nobody finds what another player has left.
namespace racer::core {

// The device's own: options, and what concerns the machine or its store.
struct DeviceKey {
  std::string_view name;
};

// Of the player who is signed in. What was kept before the keys told players apart belongs to the
// first who asks for it.
struct PlayerKey {
  std::string_view name;
};

// As the preferences know it.
class PrefKey {
 public:
  PrefKey(DeviceKey key) : text(key.name) {}
  PrefKey(PlayerKey key);
  operator std::string_view() const { return text; }

  // Who signs players in sets it. Empty for nobody.
  static inline std::string (*getPlayerId)() = [] { return std::string(); };

 private:
  std::string text;
};

}  // namespace racer::core
