#pragma once

#include "engine/tween/tween.h"
#include "net/config/player_records.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {
class StageDisplayItem;
struct StagePromoVm;
}  // namespace racer::progression
namespace racer::modes {

// The badge of an arena stage, with the progress to the next one if the template has it.
class ArenaStageItem : public engine::Component {
 public:
  // Shows the stage for a score. Hides this object if no stage has that score.
  void Setup(std::int32_t score, bool isShowSlider);
  void UpdateInfo(std::int32_t score) { Setup(score, true); }
  // Shows the stage before a promotion, with its progress.
  void Setup(const progression::StagePromoVm& promoVm, bool isShowSlider);
  void SetStageIcon(const net::ArenaStageCfg& cfg);
  void UpdateProgress(std::int32_t amount, const net::ArenaStageCfg& cfg);
  // Animates the progress in the new stage.
  engine::Tween SliderAnimSeq(const progression::StagePromoVm& promoVm);

  // Parts that other classes animate.
  progression::StageDisplayItem& GetStageIcon() const { return *stageIcon; }
  ui::WrappedSlider& GetWrappedSlider() const { return *wrappedSlider; }
  void SetProgressText(const std::string& text);

 private:
  engine::Ref<progression::StageDisplayItem> stageIcon;
  engine::Ref<ui::WrappedSlider> wrappedSlider;  // may be missing
  engine::Ref<engine::Text> progressText;        // may be a part of wrappedSlider

  BOOST_DESCRIBE_CLASS(ArenaStageItem, (Component), (), (),
                       (stageIcon, wrappedSlider, progressText))
};

}  // namespace racer::modes
