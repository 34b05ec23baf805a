#include "server/world.h"

#include "engine/data/asset_files.h"
#include "server/battle/battles.h"

namespace racer::server {
namespace {

constexpr std::string_view TablesFolder = "tables/";
// Texts and boot tables are wanted before all others.
constexpr int UrgentPriority = 10;

}  // namespace

World::World(const std::filesystem::path& dataFolder)
    : accounts(dataFolder / "accounts.json"), battles(std::make_unique<Battles>(*this)) {
  for (const std::string& file : engine::ListAssetFiles("tables", ".json")) {
    std::string name = file.substr(TablesFolder.size());
    name.resize(name.size() - std::string_view(".json").size());
    const bool isUrgent = name.starts_with("resourceCfg") || name.starts_with("basicResourceCfg");
    tables[name] = {engine::ReadAssetFile(file).value_or(""), 1, isUrgent ? UrgentPriority : 0};
  }
}

World::~World() = default;

void World::Note(std::string line) {
  const std::lock_guard lock(mutex);
  journal.push_back(std::move(line));
}

std::vector<std::string> World::TakeJournal() {
  const std::lock_guard lock(mutex);
  return std::exchange(journal, {});
}

}  // namespace racer::server
