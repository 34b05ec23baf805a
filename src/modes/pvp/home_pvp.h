#pragma once

#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"

namespace racer::modes {

// The race button of the lobby, which pulses to attract attention. Template: home/pvp_button.
class HomePvp : public engine::Component {
 public:
  void OnClick();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Ref<engine::RectTransform> btn;
  engine::Ref<engine::SceneObject> btnUIShiny;  // shines once; may be missing
  engine::Tween btnAnim, shine;

  BOOST_DESCRIBE_CLASS(HomePvp, (Component), (OnClick), (), (btn, btnUIShiny))
};

}  // namespace racer::modes
