#pragma once

#include "economy/resources/currency_manager.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {
class Text;
}
namespace racer::modes {
class StageDisplayItem;
}
namespace racer::ui {
class WrappedSlider;
}

namespace racer::home {

// The player's trophies in the lobby, and how far the next stage is.
class HomeStage : public engine::Component {
 public:
  void OnCreated() override;

 private:
  void ShowStage();
  void OnResChange(const economy::EventResChange&) { ShowStage(); }

  engine::Ref<modes::StageDisplayItem> stageDisplayItem;
  engine::Ref<engine::Text> stageNameText, currencyText;
  engine::Ref<ui::WrappedSlider> wrappedSlider;

  BOOST_DESCRIBE_CLASS(HomeStage, (Component), (), (),
                       (stageDisplayItem, stageNameText, currencyText, wrappedSlider))
};

}  // namespace racer::home
