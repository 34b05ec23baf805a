#pragma once

#include "engine/tween/tween.h"
#include "net/config/player_records.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {
class StageDisplayItem;
struct StagePromoVm;
}  // namespace racer::progression
namespace racer::modes {

// The badge of an arena stage, with the way to the next one where the screen has room for it.
class ArenaStageItem : public engine::Component {
 public:
  // The stage of a score. Hidden when no stage has it.
  void Setup(std::int32_t score, bool isShowSlider);
  void UpdateInfo(std::int32_t score) { Setup(score, true); }
  // The stage before a promotion, and how far it had come.
  void Setup(const progression::StagePromoVm& promoVm, bool isShowSlider);
  void SetStageIcon(const net::ArenaStageCfg& cfg);
  void UpdateProgress(std::int32_t amount, const net::ArenaStageCfg& cfg);
  // Runs on to the new score in the new stage.
  engine::Tween SliderAnimSeq(const progression::StagePromoVm& promoVm);

  // For animations.
  progression::StageDisplayItem& GetStageIcon() const { return *stageIcon; }
  ui::WrappedSlider& GetWrappedSlider() const { return *wrappedSlider; }
  void SetProgressText(const std::string& text);

 private:
  engine::Ref<progression::StageDisplayItem> stageIcon;
  engine::Ref<ui::WrappedSlider> wrappedSlider;  // may be missing
  engine::Ref<engine::Text> progressText;        // the slider's, or one that stands alone

  BOOST_DESCRIBE_CLASS(ArenaStageItem, (Component), (), (),
                       (stageIcon, wrappedSlider, progressText))
};

}  // namespace racer::modes
