// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/stage/map_loader.h"

namespace racer::race {

// LoadMap returns without running its action and leaves MapEntity null, so LoadComplete stays
// false; UnloadMap and the static helpers change nothing.
void MapLoader::LoadMap(const net::MapData& mapData, std::function<void(bool)> complete) {}
void MapLoader::UnloadMap() {}
void MapLoader::ResetEntityTransform(engine::Transform& transform, engine::SceneObject* parent) {}
void MapEffect::MapCompleteEffect(engine::Transform& mapRoot) {}

}  // namespace racer::race
