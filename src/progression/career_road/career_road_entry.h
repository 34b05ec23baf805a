#pragma once

#include "economy/collect/resource_ui_updater.h"
#include "progression/stages/stage_display_item.h"
#include "ui/home/home_layout.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {

// The career road in the lobby: the player's stage, trophies, and progress to the next row. Turns
// golden if there is something to claim. Template: home/career_entry.
class CareerRoadEntry : public economy::ResourceUIUpdater, public ui::HomeLayoutBase {
 public:
  void Refresh() override;
  void OnClick();

  void OnCreated() override;

 protected:
  void OnOnUpdateTween(std::int64_t value) override;
  void OnUpdateTweenFinish() override;

 private:
  void OnRoadChanged();
  void UpdateStageIcon();
  void UpdateSlider(std::int32_t amount);
  void UpdateClaimable();

  engine::Ref<engine::Text> stageNameText;
  engine::Ref<StageDisplayItem> stageDisplayItem;
  engine::Ref<ui::WrappedSlider> wrappedSlider;
  engine::Ref<engine::SceneObject> claimableStatus;
  std::vector<std::string> sliderColors;  // faces: [1] if a reward can be claimed, otherwise [0]
  std::int32_t stage = -1;

  BOOST_DESCRIBE_CLASS(CareerRoadEntry, (ResourceUIUpdater), (OnClick), (),
                       (stageNameText, stageDisplayItem, wrappedSlider, claimableStatus,
                        sliderColors))
};

}  // namespace racer::progression
