#pragma once

#include "engine/text/text.h"
#include "engine/ui/image.h"

namespace racer::ui {

enum class SliderType { Horizontal, Vertical };
BOOST_DESCRIBE_ENUM(SliderType, Horizontal, Vertical)

// A progress bar. `boundTransform` is the full bar, and `rectMask` within it is the filled part,
// from the left or the bottom. Ready to use as kit/bar.
class WrappedSlider : public engine::Component {
 public:
  engine::Ref<engine::Graphic> fillImage;  // not used by the bar itself
  engine::Ref<engine::Text> progressText;  // not used by the bar itself

  // 0 to 1. Larger values extend beyond the end.
  float GetValue() const { return value; }
  void SetValue(float newValue);
  // The length of the full bar.
  float GetMaxSize() const;
  void SetMaxSize(float length);

  void OnCreated() override;

 private:
  void Show();
  int GetAxis() const { return sliderType == SliderType::Horizontal ? 0 : 1; }

  engine::Ref<engine::RectTransform> boundTransform, bgRectTransform, rectMask;
  bool autoAdaption = true;  // the full bar gets the size of the background
  SliderType sliderType = SliderType::Horizontal;
  float value = 0;

  BOOST_DESCRIBE_CLASS(WrappedSlider, (engine::Component), (fillImage, progressText), (),
                       (boundTransform, bgRectTransform, rectMask, autoAdaption, sliderType, value))
};

// Returns the seconds in which the bar should fill from `start` to `to`, if `maxProgress` is a full
// bar. A bar of 400 units fills in one second.
float CalculateProgressDuration(float start, float to, float maxProgress, float sliderMaxSize);
inline float CalculateProgressDuration(const WrappedSlider& slider, float start, float to,
                                       float maxProgress) {
  return CalculateProgressDuration(start, to, maxProgress, slider.GetMaxSize());
}

}  // namespace racer::ui
