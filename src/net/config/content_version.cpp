/*
 * Decides whether a stored record matches an announced version: numbered versions are compared by
 * size, negative ones by hashing the stored content again.
 */
#include "net/config/content_version.h"

#include "engine/data/encoding.h"

namespace racer::net {

std::int32_t GetContentVersion(std::string_view content) {
  const std::string print = engine::GetMd5(content).substr(0, 8);
  // The top bit makes the result negative: the digits 0000002a become 0x8000002A, which is
  // -2147483606.
  return static_cast<std::int32_t>(std::stoul(print, nullptr, 16) | 0x8000'0000u);
}

bool IsUpToDate(const LocalConfigMeta& record, std::int32_t latestVersion) {
  if (!record.Content) return false;
  // A stored 5 satisfies an announced 4 or 5, but not 6.
  if (latestVersion >= 0) return record.LatestVersion >= latestVersion;
  const auto content = engine::DecodeBase64(*record.Content);
  return content && GetContentVersion(*content) == latestVersion;
}

}  // namespace racer::net
