#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/render/light.h"
#include "engine/scene/transform.h"
#include "engine/task/load_ticket.h"
#include "engine/task/task.h"
#include "net/config/race_records.h"

namespace racer::race {

class PathCreator;

// The root component of a map's scenery.
class MapModelEntity : public engine::Component {
 public:
  engine::Ref<engine::Transform> baseTransform;

  // Builds the scenery along the track, with ground, start and finish.
  engine::Task<> Build(engine::Ref<PathCreator> path, float trackWidth);
  // Hides the arch behind the finish, so that it does not block a camera that faces the athletes.
  void HideFinishArch();
  // The sunlight of the scenery; null before it is built.
  engine::Light* GetSun() const { return GetComponentInChildren<engine::Light>(); }

 private:
  BOOST_DESCRIBE_CLASS(MapModelEntity, (Component), (baseTransform), (), ())
};

// The root component of a map's track.
class MapPathEntity : public engine::Component {
 public:
  engine::Ref<engine::Transform> baseTransform;
  engine::Ref<race::PathCreator> pathCreator;

 private:
  BOOST_DESCRIBE_CLASS(MapPathEntity, (Component), (baseTransform, pathCreator), (), ())
};

// A map in the scene.
struct MapEntity {
  std::string MapId;
  engine::Ref<engine::Transform> MapRoot;
  engine::Ref<MapModelEntity> ModelEntity;
  engine::Ref<MapPathEntity> PathEntity;
};

// Loads and unloads the map of a race.
class MapLoader : public engine::Tracked {
 public:
  // Cancels an earlier call. `complete` runs once the whole map is built, or with false if a part
  // of it is missing.
  void LoadMap(const net::MapData& mapData, std::function<void(bool)> complete);
  void UnloadMap();
  const std::shared_ptr<const net::MapData>& GetMapData() const { return MapData; }
  const std::shared_ptr<const race::MapEntity>& GetMapEntity() const { return MapEntity; }
  bool LoadComplete() const { return MapEntity != nullptr; }

  // The template of a map's scenery or track, by its name in the map table.
  static std::string GetAddress(const std::string& resId) { return "Race/maps/" + resId; }
  // Moves the object below the parent, if any, and resets position and rotation.
  static void ResetEntityTransform(engine::Transform& transform, engine::SceneObject* parent);

 private:
  struct Arrivals;

  template <class Part>
  void LoadPart(const std::string& resId, engine::LoadTicket ticket,
                engine::Ref<Part> race::MapEntity::*part, std::shared_ptr<Arrivals> arrivals);
  engine::Task<> Build(std::shared_ptr<Arrivals> arrivals);

  std::shared_ptr<const net::MapData> MapData;
  std::shared_ptr<const race::MapEntity> MapEntity;  // null until the map is built
  engine::Ref<engine::Transform> mapRoot;
  std::uint32_t loads = 0;
};

struct MapEffect {
  // Shows flowers over the finish line.
  static void MapCompleteEffect(engine::Transform& mapRoot);
};

}  // namespace racer::race
