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

// Texts of HTTP replies on disk, each until a moment of the server's clock. About a thousand are
// kept; the one that ends first makes room. For any thread.
class SimpleCache : public engine::Singleton<SimpleCache> {
 public:
  static constexpr int DEFAULT_CACHE_TIME = 21600;  // seconds
  static constexpr std::size_t MAX_CACHE_FILE = 1000;

  // Reads what earlier runs have kept; now and then it sweeps the expired out, on a worker.
  SimpleCache();

  void SaveCache(const std::string& key, const std::string& data, int expired = DEFAULT_CACHE_TIME);
  void SaveCacheWithExpiredTime(const std::string& key, const std::string& data,
                                std::int64_t expiredTime);
  // Nothing when the text is missing or expired.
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
  std::mutex mutex;                                            // for all below and the files
  engine::OrderedMap<std::string, std::int64_t> cacheFileDic;  // Unix seconds by key
  std::int32_t loadCount = 0;
};

}  // namespace racer::net
