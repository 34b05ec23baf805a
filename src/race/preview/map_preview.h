#pragma once

#include <functional>

#include "net/config/race_records.h"
#include "race/preview/model_screen_fitter.h"
#include "race/preview/path_3d_decorator.h"
#include "race/preview/preview_events.h"

namespace racer::race {

class MapPathEntity;

// The small model of a race's track that is shown while players choose athletes, with marks where
// the athletes will use their skills. Template: Race/preview/map_preview.
//
//   preview->Setup(map, [this] {
//     preview->SetMarkSegment(chosen);
//     preview->PlayPathShowAnim();
//   });
class MapPreview : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> mapPathRoot;
  engine::Ref<Path3DRender> path3DRender;
  engine::Ref<Path3DDecorator> pathDirector;
  engine::Ref<race::ModelScreenFitter> modelScreenFitter;

  // `allComplete` runs once the model is built, but not if the track is missing or invalid.
  void Setup(const net::MapData& mapData, std::function<void()> allComplete);
  // Call again whenever the chosen athletes change.
  void SetMarkSegment(const roster::AthleteUtils::List& athletes);
  void PlayPathShowAnim() { pathDirector->PlayPathShowAnim(); }

  net::MapData MapData;
  std::function<void()> OnPathClick;  // a mark or a marked segment was tapped

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnDestroyed() override;

 private:
  void OnPathArrived(engine::SceneObject* arrival);
  void PlacePath(MapPathEntity& entity);
  void RenderPath(PathExport& pathExport);
  void ReportMapError(const std::string& problem) const;
  void OnPreviewDepth(const EventPreviewDepth& event);

  std::function<void()> onAllComplete;
  engine::Ref<engine::SceneObject> mapPath;
  std::uint32_t loads = 0;
  bool isLoading = false;

  BOOST_DESCRIBE_CLASS(MapPreview, (Component),
                       (mapPathRoot, path3DRender, pathDirector, modelScreenFitter), (), ())
};

}  // namespace racer::race
