#include "server/downloads.h"

#include "server/world.h"

namespace racer::server {

namespace {

constexpr std::string_view Tables = "/tables/", Assets = "/assets/";

std::shared_ptr<const std::string> FindContent(const World& world, const std::string& path) {
  if (path.starts_with(Tables)) {
    const auto table = world.tables.find(path.substr(Tables.size()));
    return table == world.tables.end() ? nullptr : table->second.content;
  }
  const auto file = world.assetFiles.find(path.substr(Assets.size()));
  return file == world.assetFiles.end() ? nullptr : file->second;
}

}  // namespace

std::optional<ConnectionListener::Answer> Download(World& world, const std::string& path) {
  constexpr int Found = 200, NotFound = 404;
  if (!path.starts_with(Tables) && !path.starts_with(Assets)) return std::nullopt;
  const bool isRefused = world.refusedDownloads > 0 && world.refusedDownloads--;
  const auto content = isRefused ? nullptr : FindContent(world, path);
  return ConnectionListener::Answer{content ? Found : NotFound, content};
}

}  // namespace racer::server
