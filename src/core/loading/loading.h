#pragma once

#include "engine/scene/scene_object.h"

namespace racer::core {

enum class LoadingUiType { LightDot, DarkDot };
BOOST_DESCRIBE_ENUM(LoadingUiType, LightDot, DarkDot)

// A loading indicator: dots that jump one after the other. Light dots are for dark backgrounds.
class Loading : public engine::Component {
 public:
  void SetLoadingUiType(LoadingUiType value);
  void OnCreated() override { SetLoadingUiType(type); }
  void OnUpdate() override;

 private:
  LoadingUiType type = LoadingUiType::LightDot;
  engine::Ref<engine::SceneObject> dots;  // the parent of the dots, each with a Shape

  BOOST_DESCRIBE_CLASS(Loading, (Component), (), (), (type, dots))
};

}  // namespace racer::core
