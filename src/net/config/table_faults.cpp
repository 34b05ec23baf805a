/*
 * Refuses decoded tables that would leave the game unplayable and says why in a short text.
 * FindTableFault first measures the lists of the table, whatever its type, then lets FindIn
 * compare the type with the bundles that have rules of their own. The matching overload of Find
 * returns the first fault it meets, or an empty text. A table of another type passes once its
 * lists are short enough.
 */
#include "net/config/table_faults.h"

#include <set>

#include "net/config/boot_bundles.h"

namespace racer::net {
namespace {

// Some screens create an object for each row of a list, so very long lists are refused.
bool HasOverlongList(const engine::TypeDescription& type, const void* value) {
  using engine::Kind;
  if (type.kind == Kind::Record) {
    return std::ranges::any_of(type.fields, [&](const engine::FieldDescription& field) {
      return HasOverlongList(field.type(), field.get(const_cast<void*>(value)));
    });
  }
  if (type.kind != Kind::List && type.kind != Kind::Map) return false;
  constexpr int MaxRows = 1000;
  int rows = 0;
  bool isEndless = false;
  type.visit(value, [&](const void*, const void* row) {
    // Only the rows of a list count, and each list counts for itself: 1000 rows pass, the 1001st
    // is refused. The entries of a map are not counted, but lists inside them are.
    isEndless |=
        (type.kind == Kind::List && ++rows > MaxRows) || HasOverlongList(type.element(), row);
  });
  return isEndless;
}

bool HasStageTwice(const std::vector<StageCfg>& rows) {
  std::set<std::int32_t> stages;
  // insert reports false for a number already in the set, so stages 1, 2, 2 stop at the third row.
  return !std::ranges::all_of(rows,
                              [&](const StageCfg& row) { return stages.insert(row.Stage).second; });
}

std::string Find(const AnimalCfgBundle& table) {
  if (table.MaxStar < 1 || table.MaxLevel < 1) return "no athlete can have a star or a level";
  if (table.AnimalBasic.empty()) return "there are no athletes";
  if (table.AthleteLvCfg.empty() || table.AthleteStarCfg.empty())
    return "levels or stars are missing";
  if (table.PowerLvRangeCfg.empty() || table.StatsRangeCfg.empty()) return "ranges are missing";
  for (const auto& [id, animal] : table.AnimalBasic) {
    if (animal.ModelId != id) return fmt::format("athlete {} is called {}", id, animal.ModelId);
  }
  return {};
}

std::string Find(const MapCfgBundle& table) {
  if (table.MapData.empty()) return "there are no maps";
  return table.TrackWidth < 1 ? "tracks have no width" : "";
}

std::string Find(const BattleCfgBundle& table) {
  if (table.BattleCfg.FrameTime < 1) return "frames have no duration";
  using enum GameCameraType;
  for (const auto camera : {PlayerFollowLockFacing, PlayerFollowLockAngle}) {
    if (!table.MapCameraCfg.CameraDataDict.contains(camera)) return "a camera is missing";
  }
  return {};
}

std::string Find(const PvpCfgBundle& table) {
  if (table.StageCfg.empty()) return "there are no stages";
  if (HasStageTwice(table.StageCfg)) return "duplicate stage";
  // An empty list passes, as all_of is true without rows. A BoxLimit of 0 is accepted, but a
  // PerBoxTime of 0 is not.
  const bool hasGifts = std::ranges::all_of(table.IdleRewardCfg, [](const OfflineResLvCfg& row) {
    return row.BoxLimit >= 0 && row.PerBoxTime > 0;
  });
  return hasGifts ? "" : "gifts never arrive";
}

std::string Find(const ArenaCfgBundle& table) {
  return table.Stage.empty() ? "there are no stages" : "";
}

template <class Table>
bool Look(const engine::TypeDescription& type, const void* table, std::string& fault) {
  // Compares addresses, so it relies on TypeOf returning the same object for a type each time.
  // False lets FindIn try the next bundle.
  if (&type != &engine::TypeOf<Table>()) return false;
  fault = Find(*static_cast<const Table*>(table));
  return true;
}

template <class... Tables>
std::string FindIn(const engine::TypeDescription& type, const void* table) {
  std::string fault;
  std::ignore = (Look<Tables>(type, table, fault) || ...);
  return fault;
}

}  // namespace

std::string FindTableFault(const engine::TypeDescription& type, const void* table) {
  if (HasOverlongList(type, table)) return "a list is too long";
  return FindIn<AnimalCfgBundle, MapCfgBundle, BattleCfgBundle, PvpCfgBundle, ArenaCfgBundle>(
      type, table);
}

}  // namespace racer::net
