#pragma once

#include "engine/widgets/slider.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::ui {

// A separator on a LineSlider.
class LineItem : public engine::Component {
 private:
  BOOST_DESCRIBE_CLASS(LineItem, (engine::Component), (), (), ())
};

// A progress bar with lines between its steps. The pivot of `lineParent` must be on its left.
class LineSlider : public engine::Component {
 public:
  engine::Ref<engine::Slider> slider;
  engine::Ref<LineItem> linePrefab;
  engine::Ref<engine::RectTransform> lineParent;

  // Does nothing if `max` is below 1.
  void SetValue(int curValue, int max);

 private:
  InstantiatePool<LineItem> linePool;
  bool hasPool = false;

  BOOST_DESCRIBE_CLASS(LineSlider, (engine::Component), (slider, linePrefab, lineParent), (), ())
};

}  // namespace racer::ui
