#pragma once

#include <functional>

#include "core/screen/sub_scene.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::engine {
class Canvas;
}
namespace racer::race {
class MapPreview;
}

namespace racer::modes {

// The model of a race's track, on screens where athletes are selected. Marks show where the
// athletes will use their skills.
class TrackView : public engine::Component {
 public:
  // Returns the recommended species, the best first, or none if the map has no track to show.
  std::vector<std::int32_t> Setup(std::int32_t mapId, core::SubSceneType stage,
                                  std::function<void()> onClick = {});
  void SetMarkSegment(roster::AthleteUtils::List athletes);
  // Call with false while another screen covers this one.
  void SetActive(bool value);
  void Clear();

  void OnDestroyed() override { Clear(); }

 private:
  engine::Ref<race::MapPreview> mapPreviewPanelPer;
  engine::Ref<engine::Canvas> fieldPer;  // drawn between the stage and the track

  engine::Ref<race::MapPreview> mapPreviewPanel;
  engine::Ref<engine::Canvas> field;
  roster::AthleteUtils::List marked;
  bool mapLoaded = false;

  BOOST_DESCRIBE_CLASS(TrackView, (Component), (), (), (mapPreviewPanelPer, fieldPer))
};

}  // namespace racer::modes
