#include "net/http/simple_cache.h"

#include <bit>

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/host/device.h"
#include "engine/task/worker.h"
#include "net/time/server_time_manager.h"

namespace racer::net {
namespace {

static_assert(std::endian::native == std::endian::little);

constexpr std::string_view IndexName = "dic";
constexpr std::size_t CrowdedCache = 900;
constexpr int LoadsBetweenSweeps = 10;

// The index file is a tree of objects and numbers.
enum class Tag : std::uint8_t { Object = 2, Number = 4 };

template <class T>
void Put(std::string& to, T value) {
  to.append(reinterpret_cast<const char*>(&value), sizeof(value));
}
void PutName(std::string& to, std::string_view name) {
  std::size_t size = name.size();
  for (; size >= 0x80; size >>= 7) to += static_cast<char>(size | 0x80);
  to += static_cast<char>(size);
  to += name;
}
void PutObject(std::string& to, std::size_t count) {
  Put(to, Tag::Object);
  Put(to, static_cast<std::int32_t>(count));
}
void PutNumber(std::string& to, std::int64_t value) {
  Put(to, Tag::Number);
  Put(to, static_cast<double>(value));
}

// Reads the index file from the beginning. Each function throws if the next value is of another
// kind.
class IndexReader {
 public:
  explicit IndexReader(std::string_view bytes) : bytes(bytes) {}

  template <class Member>
  void ReadObject(Member member) {
    Expect(Tag::Object);
    for (auto count = Take<std::int32_t>(); count > 0; --count) member(TakeName());
  }
  std::int64_t ReadNumber() {
    Expect(Tag::Number);
    const auto number = Take<double>();
    if (!(std::abs(number) < 9e15)) throw std::out_of_range("not an integer");
    return static_cast<std::int64_t>(number);
  }

 private:
  void Expect(Tag tag) {
    if (Take<Tag>() != tag) throw std::invalid_argument("another value");
  }
  template <class T>
  T Take() {
    T value;
    std::memcpy(&value, TakeBytes(sizeof(T)).data(), sizeof(T));
    return value;
  }
  std::string TakeName() {
    std::size_t size = 0;
    for (int shift = 0; shift < 32; shift += 7) {
      const auto part = Take<std::uint8_t>();
      size |= static_cast<std::size_t>(part & 0x7F) << shift;
      if (part < 0x80) break;
    }
    return std::string(TakeBytes(size));
  }
  std::string_view TakeBytes(std::size_t size) {
    if (size > bytes.size()) throw std::out_of_range("cut short");
    const std::string_view taken = bytes.substr(0, size);
    bytes.remove_prefix(size);
    return taken;
  }

  std::string_view bytes;
};

}  // namespace

SimpleCache::SimpleCache() : folder(engine::Device::GetDataFolder() / "HttpFileCache") {
  LoadIndex();
  if (loadCount % LoadsBetweenSweeps == 1 || cacheFileDic.size() > CrowdedCache) {
    engine::StartTask(Sweep(this));
  }
}

void SimpleCache::SaveCache(const std::string& key, const std::string& data, int expired) {
  const std::int64_t now = ServerTimeManager::GetServerTimestamp();
  SaveCacheWithExpiredTime(key, data, now + expired);
}

void SimpleCache::SaveCacheWithExpiredTime(const std::string& key, const std::string& data,
                                           std::int64_t expiredTime) {
  const std::lock_guard lock(mutex);
  LruClear();
  cacheFileDic.erase(key);
  cacheFileDic[key] = expiredTime;
  if (!data.empty()) engine::WriteCacheFile(GetCacheFile(key), data);
  SaveIndex();
}

std::optional<std::string> SimpleCache::ReadCache(const std::string& key) {
  const std::lock_guard lock(mutex);
  if (IsCacheExpiredOrNotExit(key)) {
    engine::LogInfo("Cache is expired or not exit!");
    return std::nullopt;
  }
  return engine::ReadFile(GetCacheFile(key));
}

void SimpleCache::ClearCache(const std::string& key) {
  const std::lock_guard lock(mutex);
  Drop(key);
}

void SimpleCache::ClearAllCache() {
  const std::lock_guard lock(mutex);
  while (!cacheFileDic.empty()) Drop(std::string(cacheFileDic.begin()->first));
}

engine::Task<> SimpleCache::Sweep(SimpleCache* cache) {
  const auto work = [cache] { cache->CheckCacheExpired(); };
  engine::Task<> sweeping = engine::OnWorker(work);
  co_await sweeping;
}

void SimpleCache::CheckCacheExpired() {
  std::vector<std::string> keys;
  {
    const std::lock_guard lock(mutex);
    for (const auto& [key, expiry] : cacheFileDic) keys.push_back(key);
  }
  // Releases the lock after each file, so that the main thread never waits long.
  for (const std::string& key : keys) {
    const std::lock_guard lock(mutex);
    if (IsCacheExpiredOrNotExit(key)) Drop(key);
  }
}

void SimpleCache::LoadIndex() {
  const std::optional<std::string> bytes = engine::ReadFile(folder / IndexName);
  if (!bytes) return;
  try {
    IndexReader index(*bytes);
    index.ReadObject([&](const std::string& name) {
      if (name == "loadCount") {
        loadCount = static_cast<std::int32_t>(index.ReadNumber());
      } else {
        index.ReadObject([&](const std::string& key) { cacheFileDic[key] = index.ReadNumber(); });
      }
    });
  } catch (const std::logic_error&) {
    engine::LogWarning("The index of the HTTP cache is damaged; the cache starts empty");
    cacheFileDic.clear();
    loadCount = 0;
  }
  ++loadCount;
}

void SimpleCache::SaveIndex() const {
  std::string bytes;
  PutObject(bytes, 2);
  PutName(bytes, "caches");
  PutObject(bytes, cacheFileDic.size());
  for (const auto& [key, expiry] : cacheFileDic) {
    PutName(bytes, key);
    PutNumber(bytes, expiry);
  }
  PutName(bytes, "loadCount");
  PutNumber(bytes, loadCount);
  engine::WriteCacheFile(folder / IndexName, bytes);
}

void SimpleCache::LruClear() {
  if (cacheFileDic.size() <= MAX_CACHE_FILE) return;
  const auto first = std::ranges::min_element(
      cacheFileDic, [](const auto& a, const auto& b) { return a.second < b.second; });
  Drop(std::string(first->first));
}

bool SimpleCache::IsCacheExpiredOrNotExit(const std::string& key) const {
  const auto* const found = engine::FindValue(cacheFileDic, key);
  return !found || *found < ServerTimeManager::GetServerTimestamp();
}

void SimpleCache::Drop(const std::string& key) {
  cacheFileDic.erase(key);
  std::error_code missing;
  std::filesystem::remove(GetCacheFile(key), missing);
}

std::filesystem::path SimpleCache::GetCacheFile(const std::string& key) const {
  return folder / engine::EncodeBase64(key);
}

}  // namespace racer::net
