#pragma once

#include <string>
#include <string_view>

namespace racer::core {

// Analytics events on their way through the platform's own side.
class FirebaseAnalyticsUtil {
 public:
  // `info` left out stands for the player's trophies, experience, coins, green gems and milk.
  static void SendEvent(const std::string& eventName, const std::string& ext = {},
                        const std::string& info = {});

  // The player's state supplies it once there is one; before that the info is empty.
  static inline std::string (*GetBasicInfo)() = nullptr;
};

}  // namespace racer::core
