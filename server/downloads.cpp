/*
 * Looks up the path's prefix and name in the world's tables or assets, and answers 200 with the
 * shared text, or 404 without a body.
 */
#include "server/downloads.h"

#include "engine/base/find_value.h"
#include "server/world.h"

namespace racer::server {

namespace {

constexpr std::string_view Tables = "/tables/", Assets = "/assets/";

std::shared_ptr<const std::string> FindContent(const World& world, const std::string& path) {
  if (path.starts_with(Tables)) {
    const auto* const table = engine::FindValue(world.tables, path.substr(Tables.size()));
    return table ? table->content : nullptr;
  }
  return engine::GetValue(world.assetFiles, path.substr(Assets.size()));
}

}  // namespace

std::optional<ConnectionListener::Answer> Download(World& world, const std::string& path) {
  constexpr int Found = 200, NotFound = 404;
  if (!path.starts_with(Tables) && !path.starts_with(Assets)) return std::nullopt;
  // Counts down only while above zero. With 2, the next two downloads get 404 even if their
  // content exists, and the third is looked up.
  const bool isRefused = world.refusedDownloads > 0 && world.refusedDownloads--;
  const auto content = isRefused ? nullptr : FindContent(world, path);
  return ConnectionListener::Answer{content ? Found : NotFound, content};
}

}  // namespace racer::server
