#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

namespace racer::engine {

// Changes whenever files under assets/ are replaced.
int GetAssetFilesVersion();

// A value that is read from files under assets/ on first use, and again after an update has
// replaced any file. References to the old value stay valid. Thread-safe.
//
//   static Authored<Skins> skins(&ReadSkins);
//   return skins.Get();
template <class T>
class Authored {
 public:
  explicit Authored(T (*read)()) : read(read) {}

  const T& Get() {
    const int wanted = GetAssetFilesVersion();
    if (version.load(std::memory_order_acquire) != wanted) {
      const std::lock_guard lock(mutex);
      if (version != wanted) {
        made.emplace_back(new T(read()));
        current = made.back().get();
        version.store(wanted, std::memory_order_release);
      }
    }
    return *current;
  }

 private:
  T (*const read)();
  std::mutex mutex;
  std::vector<std::unique_ptr<const T>> made;
  std::atomic<const T*> current = nullptr;
  std::atomic<int> version = -1;
};

}  // namespace racer::engine
