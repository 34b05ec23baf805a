#pragma once

#include <string>
#include <string_view>

// All players of a device share its preferences. The type of a key says whether a value belongs to
// the device or to one player.
namespace racer::core {

// For values of the device: options, and the state of its hardware and app store.
struct DeviceKey {
  std::string_view name;
};

// For values of the signed-in player. Older versions stored a single value for all players. The
// first player who uses such a key takes over that value.
struct PlayerKey {
  std::string_view name;
};

// A key as it is stored.
class PrefKey {
 public:
  PrefKey(DeviceKey key) : text(key.name) {}
  PrefKey(PlayerKey key);
  operator std::string_view() const { return text; }

  // Returns the signed-in player's id, or an empty string. Set by the login code.
  static inline std::string (*getPlayerId)() = [] { return std::string(); };

 private:
  std::string text;
};

}  // namespace racer::core
