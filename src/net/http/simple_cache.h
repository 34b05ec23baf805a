#pragma once

#include <cstdint>
#include <filesystem>
#include <mutex>
#include <optional>
#include <string>

#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"
#include "engine/task/task.h"

namespace racer::net {

// Caches HTTP replies on disk until they expire by the server's clock. Keeps about a thousand
// replies. If there are more, the reply that expires first is dropped. Thread-safe.
class SimpleCache : public engine::Singleton<SimpleCache> {
 public:
  static constexpr int DEFAULT_CACHE_TIME = 21600;  // seconds
  static constexpr std::size_t MAX_CACHE_FILE = 1000;

  // Loads what earlier runs have stored. Occasionally removes expired replies, on a worker thread.
  SimpleCache();

  void SaveCache(const std::string& key, const std::string& data, int expired = DEFAULT_CACHE_TIME);
  void SaveCacheWithExpiredTime(const std::string& key, const std::string& data,
                                std::int64_t expiredTime);
  // Returns nothing if the reply is missing or expired.
  std::optional<std::string> ReadCache(const std::string& key);
  void ClearCache(const std::string& key);
  void ClearAllCache();

 private:
  static engine::Task<> Sweep(SimpleCache* cache);
  void CheckCacheExpired();
  void LoadIndex();
  void SaveIndex() const;
  void LruClear();
  bool IsCacheExpiredOrNotExit(const std::string& key) const;
  void Drop(const std::string& key);
  std::filesystem::path GetCacheFile(const std::string& key) const;

  const std::filesystem::path folder;
  std::mutex mutex;  // protects the members below and the files
  engine::OrderedMap<std::string, std::int64_t> cacheFileDic;  // expiry in Unix seconds, by key
  std::int32_t loadCount = 0;
};

}  // namespace racer::net
