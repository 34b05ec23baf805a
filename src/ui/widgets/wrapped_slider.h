#pragma once

#include "engine/text/text.h"
#include "engine/ui/image.h"

namespace racer::ui {

enum class SliderType { Horizontal, Vertical };
BOOST_DESCRIBE_ENUM(SliderType, Horizontal, Vertical)

// A progress bar. `boundTransform` is the whole way; `rectMask` inside it covers the part that the
// value tells, from the left or the bottom. The kit has it ready: kit/bar.
class WrappedSlider : public engine::Component {
 public:
  engine::Ref<engine::Graphic> fillImage;  // for the users of the bar,
  engine::Ref<engine::Text> progressText;  // which leaves both alone

  // 0 to 1; more goes beyond the end.
  float GetValue() const { return value; }
  void SetValue(float newValue);
  // The length of the whole way.
  float GetMaxSize() const;
  void SetMaxSize(float length);

  void OnCreated() override;

 private:
  void Show();
  int GetAxis() const { return sliderType == SliderType::Horizontal ? 0 : 1; }

  engine::Ref<engine::RectTransform> boundTransform, bgRectTransform, rectMask;
  bool autoAdaption = true;  // the way is as large as the background
  SliderType sliderType = SliderType::Horizontal;
  float value = 0;

  BOOST_DESCRIBE_CLASS(WrappedSlider, (engine::Component), (fillImage, progressText), (),
                       (boundTransform, bgRectTransform, rectMask, autoAdaption, sliderType, value))
};

// The seconds that a filling from `start` to `to` takes, of `maxProgress` that fill the bar: a bar
// of 400 units fills in one second.
float CalculateProgressDuration(float start, float to, float maxProgress, float sliderMaxSize);
inline float CalculateProgressDuration(const WrappedSlider& slider, float start, float to,
                                       float maxProgress) {
  return CalculateProgressDuration(start, to, maxProgress, slider.GetMaxSize());
}

}  // namespace racer::ui
