/*
 * Shows the track preview of a map together with a canvas, and marks athletes on it. Setup creates
 * both objects on first use and reuses them for later maps until Clear destroys them. Marks may be
 * set at any time: they are stored in marked and reach the preview once its map has loaded.
 */
#include "modes/selection/track_view.h"

#include "core/services/context.h"
#include "engine/scene/copy.h"
#include "engine/ui/canvas.h"
#include "race/preview/map_preview.h"
#include "race/stage/game_maps.h"

namespace racer::modes {

RACER_COMPONENT(TrackView);

std::vector<std::int32_t> TrackView::Setup(std::int32_t mapId, core::SubSceneType stage,
                                           std::function<void()> onClick) {
  // Until the new map reports back, SetMarkSegment only stores the marks.
  mapLoaded = false;
  const auto* const maps = core::Context::FindService<race::GameMaps>();
  const race::MapData* const map = maps ? maps->GetMapData(mapId) : nullptr;
  // An unknown map or one without a path also removes the track shown before.
  if (!map || map->PathResId.empty()) {
    Clear();
    return {};
  }
  if (!mapPreviewPanel) {
    mapPreviewPanel = &engine::Instantiate(*mapPreviewPanelPer);
    field = &engine::Instantiate(*fieldPer);
    field->GetObject().SetActive(true);
  }
  if (const auto subScenes = core::SubSceneManager::Instance()) {
    field->camera = subScenes->GetCamera(stage);
  }
  mapPreviewPanel->OnPathClick = std::move(onClick);
  mapPreviewPanel->Setup(*map, [this] {
    mapLoaded = true;
    // Applies the marks that were set before or during loading.
    mapPreviewPanel->SetMarkSegment(marked);
    mapPreviewPanel->PlayPathShowAnim();
  });
  return maps->GetMapRecommendAnimals(*map);
}

void TrackView::SetMarkSegment(roster::AthleteUtils::List athletes) {
  marked = std::move(athletes);
  // Both checks are needed, because Clear() removes the preview without resetting mapLoaded.
  if (mapLoaded && mapPreviewPanel) mapPreviewPanel->SetMarkSegment(marked);
}

void TrackView::SetActive(bool value) {
  if (!mapPreviewPanel) return;
  mapPreviewPanel->GetObject().SetActive(value);
  field->GetObject().SetActive(value);
}

void TrackView::Clear() {
  for (engine::SceneObject* part : {mapPreviewPanel ? &mapPreviewPanel->GetObject() : nullptr,
                                    field ? &field->GetObject() : nullptr}) {
    engine::Destroy(part);
  }
  mapPreviewPanel = nullptr;
  field = nullptr;
}

}  // namespace racer::modes
