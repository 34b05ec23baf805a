#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

// The native side on a desktop, behind the class and method names that a phone's has. There is no
// store and no analytics service here: what they would get is noted, and tests read it.
namespace racer::core {

// The last calls, oldest first, as "method argument argument …". Never holds device ids or tokens.
class NativeCalls {
 public:
  static const std::vector<std::string>& Get() { return lines; }
  static void Clear() { lines.clear(); }
  static void Add(std::string line);

 private:
  static inline std::vector<std::string> lines;
};

// An ad network for tests; players have none. Ads are ready when the test delivers them. Both calls
// report to the scene's AndroidAdBridge, as a network would.
class StandInAds {
 public:
  static void Install();  // before the bridge is created
  static void Deliver(int viewId);
  static void End(int viewId, bool isRewarded);
  static inline std::set<int> ready;
  static inline bool isLoadedAgain = false;  // whether a closed ad asks for the next
};

// While one lives, the machine has what only phones have: it shakes, and somebody hears what
// players think of the game.
class StandInPhone {
 public:
  StandInPhone();
  StandInPhone(const StandInPhone&) = delete;
  ~StandInPhone();
};

void VibrateDevice(std::int64_t milliseconds);

}  // namespace racer::core
