#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

// The native classes of a desktop, with the same class and method names as on a phone. There is no
// app store and no analytics service. Calls to them are recorded, and tests read the records.
namespace racer::core {

// The latest recorded calls, oldest first, as "method argument argument …". Device ids and tokens
// are never recorded.
class NativeCallLog {
 public:
  static const std::vector<std::string>& Get() { return lines; }
  static void Clear() { lines.clear(); }
  static void Add(std::string line);

 private:
  static inline std::vector<std::string> lines;
};

// A fake ad network for tests. Deliver makes an ad available, End closes it. Both notify the
// scene's AndroidAdBridge, as a real network does.
class FakeAds {
 public:
  static void Install();  // call it before the bridge is created
  static void Deliver(int viewId);
  static void End(int viewId, bool isRewarded);
  static inline std::set<int> ready;
  static inline bool isLoadedAgain = false;  // whether closing an ad loads the next ad
};

// Simulates the features that only phones have, vibration and ratings, during its lifetime.
class FakePhone {
 public:
  FakePhone();
  FakePhone(const FakePhone&) = delete;
  ~FakePhone();
};

void VibrateDevice(std::int64_t milliseconds);

}  // namespace racer::core
