#pragma once

#include <string>

#include "race/preview/map_preview.h"

namespace racer::race {

// Notifies the MapPreview when a mark or a marked segment is tapped.
class EnergyClickCheck : public engine::Component {
 public:
  engine::Ref<engine::Camera> viewCamera;
  engine::Ref<MapPreview> mapPreview;
  std::string meshName = "Mesh Holder";  // name of the objects that show segments

  void OnUpdate() override;

 private:
  bool isPressed = false;  // the last touch began on the track's view

  BOOST_DESCRIBE_CLASS(EnergyClickCheck, (Component), (viewCamera, mapPreview, meshName), (), ())
};

}  // namespace racer::race
