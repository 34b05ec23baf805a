#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/transform.h"
#include "net/config/race_records.h"

namespace racer::race {

class PathCreator;

// On the root of a map's scenery.
class MapModelEntity : public engine::Component {
 public:
  engine::Ref<engine::Transform> baseTransform;
};

// On the root of a map's track.
class MapPathEntity : public engine::Component {
 public:
  engine::Ref<engine::Transform> baseTransform;
  engine::Ref<race::PathCreator> pathCreator;
};

// A map that stands in the scene.
struct MapEntity {
  std::string MapId;
  engine::Ref<engine::Transform> MapRoot;
  engine::Ref<MapModelEntity> ModelEntity;
  engine::Ref<MapPathEntity> PathEntity;
};

// Builds the map of a race and takes it away again.
class MapLoader : public engine::Tracked {
 public:
  // The latest call counts: what arrives for an earlier one is thrown away. The action runs once
  // all of the map stands; it gets false when something of it is missing.
  void LoadMap(const net::MapData& mapData, std::function<void(bool)> complete);
  void UnloadMap();
  const std::shared_ptr<const net::MapData>& GetMapData() const { return MapData; }
  const std::shared_ptr<const race::MapEntity>& GetMapEntity() const { return MapEntity; }
  bool LoadComplete() const { return MapEntity != nullptr; }

  // Below the parent, or at the root, without offset or turn.
  static void ResetEntityTransform(engine::Transform& transform, engine::SceneObject* parent);

 private:
  std::shared_ptr<const net::MapData> MapData;
  std::shared_ptr<const race::MapEntity> MapEntity;  // once both parts have arrived
};

struct MapEffect {
  // Flowers over the finish line.
  static void MapCompleteEffect(engine::Transform& mapRoot);
};

}  // namespace racer::race
