/*
 * Loads a map as two templates, the scenery and the track, below one new root object, and builds
 * the scenery along the track once both are there. The two callbacks share an Arrivals record, and
 * the later one starts Build or reports the failure. MapEntity is set only after Build has
 * succeeded, so it also tells whether the map is complete. UnloadMap comes first in each load, as
 * it raises the load counter and destroys the old root. MapEffect later searches the built scenery
 * for the finish line.
 */
#include "race/stage/map_loader.h"

#include "engine/physics/collider.h"
#include "engine/scenery/scenery.h"
#include "net/config/boot_config_manager.h"
#include "race/effects/game_effect_manager.h"
#include "race/stage/path_creator.h"
#include "race/track/track_line.h"
#include "race/units/game_core_setting.h"
#include "ui/loading/loading_system.h"

namespace racer::race {

using engine::SceneObject;
using engine::Transform;

RACER_COMPONENT(MapModelEntity);
RACER_COMPONENT(MapPathEntity);

engine::Task<> MapModelEntity::Build(engine::Ref<PathCreator> path, float trackWidth) {
  // The arches must not block the camera behind the athletes, neither at the start nor when they
  // have stopped after the finish line.
  constexpr float StartArchAt = -13, FinishArchBeyond = 11;
  constexpr float BeforeEnd = 1;  // from the finish to the track's end
  engine::Scenery& scenery = Require<engine::Scenery>();
  // A copy of the path that the function below shares, so it stays valid while the build is
  // suspended, even if the PathCreator drops its own.
  const auto line = std::make_shared<const VertexPath>(path->GetPath());
  const float length = line->GetLength();
  scenery.width = trackWidth;
  co_await scenery.Build([line](float distance) { return GetTrackPoint(*line, distance); }, length);
  // A round track has a single arch for start and finish.
  constexpr float RoundArchAt = -18;
  if (!scenery.IsRound()) scenery.PlaceAcross("StartArch", StartArchAt);
  // On a straight track of 400 m, the arch stands at 411 m and the line below at 399 m.
  scenery.PlaceAcross("FinishArch", scenery.IsRound() ? RoundArchAt : length + FinishArchBeyond);
  scenery.PlaceAcross("Def_Decal_Finish_Line_1", length - BeforeEnd);
}

void MapModelEntity::HideFinishArch() {
  if (Require<engine::Scenery>().IsRound()) return;  // its arch stands before the finish
  if (SceneObject* const arch = GetObject().Find("FinishArch")) arch->SetActive(false);
}

// What both parts of one load share. The entity is filled here, out of sight of GetMapEntity,
// until the build is done.
struct MapLoader::Arrivals {
  std::shared_ptr<race::MapEntity> entity;
  std::function<void(bool)> complete;
  int missing = 2;
  bool hasFailed = false;

  void End(bool isThere) const {
    if (complete) complete(isThere);
  }
};

void MapLoader::LoadMap(const net::MapData& mapData, std::function<void(bool)> complete) {
  UnloadMap();
  MapData = std::make_shared<net::MapData>(mapData);
  SceneObject& root = SceneObject::Create("MapEntity_" + mapData.MapId);
  mapRoot = &root.GetTransform();
  auto arrivals = std::make_shared<Arrivals>();
  arrivals->entity = std::make_shared<race::MapEntity>();
  arrivals->entity->MapId = mapData.MapId;
  arrivals->entity->MapRoot = mapRoot;
  arrivals->complete = std::move(complete);
  // Taken after UnloadMap has raised the counter, so that the ticket carries the number of this
  // load.
  const engine::LoadTicket ticket(*this, loads);
  LoadPart(mapData.ModelResId, ticket, &race::MapEntity::ModelEntity, arrivals);
  LoadPart(mapData.PathResId, ticket, &race::MapEntity::PathEntity, arrivals);
}

template <class Part>
void MapLoader::LoadPart(const std::string& resId, engine::LoadTicket ticket,
                         engine::Ref<Part> race::MapEntity::*part,
                         std::shared_ptr<Arrivals> arrivals) {
  ui::LoadingSystem::System().Instantiate(
      GetAddress(resId), std::move(ticket), [this, part, arrivals](ui::LoadingBase* instance) {
        Part* found = instance ? instance->GetComponent<Part>() : nullptr;
        if (found) {
          (*arrivals->entity).*part = found;
          ResetEntityTransform(*found->baseTransform, &mapRoot->GetObject());
        } else {
          // Does not report yet. The other part is still counted, so `complete` runs once even if
          // both are missing.
          arrivals->hasFailed = true;
        }
        // The parts may arrive in either order. The first lowers the count from 2 to 1 and stops
        // here, the second goes on.
        if (--arrivals->missing > 0) return;
        if (arrivals->hasFailed) return arrivals->End(false);
        // The task belongs to the scenery, which lies below the root and goes away with it.
        engine::StartTask(*arrivals->entity->ModelEntity, Build(arrivals));
      });
}

// Canceled when another map is loaded.
engine::Task<> MapLoader::Build(std::shared_ptr<Arrivals> arrivals) {
  const race::MapEntity& entity = *arrivals->entity;
  try {
    co_await entity.ModelEntity->Build(entity.PathEntity->pathCreator,
                                       static_cast<float>(net::BootConfigManager::Map->TrackWidth));
    MapEntity = arrivals->entity;
  } catch (...) {
    // MapEntity stays null then, so that the line below reports false.
    engine::ReportFailure("race map");
  }
  arrivals->End(LoadComplete());
}

void MapLoader::UnloadMap() {
  ++loads;
  if (mapRoot) engine::Destroy(&mapRoot->GetObject());
  MapData.reset();
  MapEntity.reset();
}

// The scale keeps its value. The rotation is written with w first, so this one turns nothing.
void MapLoader::ResetEntityTransform(Transform& transform, SceneObject* parent) {
  transform.GetObject().SetParent(parent, false);
  transform.SetLocalPosition(engine::Vector3(0));
  transform.SetLocalRotation({1, 0, 0, 0});
}

namespace {

// The finish line is a child of the scenery, two levels below the root.
const SceneObject* FindFinishLine(const SceneObject& mapRoot) {
  for (const SceneObject* part : mapRoot.GetChildren()) {
    for (const SceneObject* object : part->GetChildren()) {
      if (object->GetName().find("Def_Decal_Finish_Line_") != std::string::npos) return object;
    }
  }
  return nullptr;
}

}  // namespace

void MapEffect::MapCompleteEffect(Transform& mapRoot) {
  const SceneObject* line = FindFinishLine(mapRoot.GetObject());
  // The flowers need a child of the line as their parent. Without one, no effect is shown.
  if (!line || line->GetChildren().empty()) return;
  SceneObject* place = line->GetChildren().front();
  // Moves the flowers to the middle, because one type of finish line has its origin at the side.
  const bool isAside = place->GetName().find("_2") != std::string::npos;
  GameEffectManager::Instance().ShowEffect("Def_Decal_Finish_Line_Flowers",
                                           {isAside ? -10.43f : 0, 0, 0}, place);
}

}  // namespace racer::race
