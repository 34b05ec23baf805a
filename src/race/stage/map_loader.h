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

// On the root of a map's scenery.
class MapModelEntity : public engine::Component {
 public:
  engine::Ref<engine::Transform> baseTransform;

  // Builds the land along the track, with ground to run on, the start and the finish.
  engine::Task<> Build(engine::Ref<PathCreator> path, float trackWidth);
  // The light that suits the land; null before it is built.
  engine::Light* GetSun() const { return GetComponentInChildren<engine::Light>(); }

 private:
  BOOST_DESCRIBE_CLASS(MapModelEntity, (Component), (baseTransform), (), ())
};

// On the root of a map's track.
class MapPathEntity : public engine::Component {
 public:
  engine::Ref<engine::Transform> baseTransform;
  engine::Ref<race::PathCreator> pathCreator;

 private:
  BOOST_DESCRIBE_CLASS(MapPathEntity, (Component), (baseTransform, pathCreator), (), ())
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

  // The template of a map's scenery or track, as the map table names it.
  static std::string GetAddress(const std::string& resId) { return "Race/maps/" + resId; }
  // Below the parent, or at the root, without offset or turn.
  static void ResetEntityTransform(engine::Transform& transform, engine::SceneObject* parent);

 private:
  struct Arrivals;

  template <class Part>
  void LoadPart(const std::string& resId, engine::LoadTicket ticket,
                engine::Ref<Part> race::MapEntity::*part, std::shared_ptr<Arrivals> arrivals);
  engine::Task<> Build(std::shared_ptr<Arrivals> arrivals);

  std::shared_ptr<const net::MapData> MapData;
  std::shared_ptr<const race::MapEntity> MapEntity;  // once both parts have arrived
  engine::Ref<engine::Transform> mapRoot;
  std::uint32_t loads = 0;
};

struct MapEffect {
  // Flowers over the finish line.
  static void MapCompleteEffect(engine::Transform& mapRoot);
};

}  // namespace racer::race
