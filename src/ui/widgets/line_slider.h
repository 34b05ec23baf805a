#pragma once

#include "engine/widgets/slider.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::ui {

// A separator on a LineSlider.
class LineItem : public engine::Component {
 private:
  BOOST_DESCRIBE_CLASS(LineItem, (engine::Component), (), (), ())
};

// A slider in whole steps, with a line between each two of them. `lineParent` has its pivot at the
// left.
class LineSlider : public engine::Component {
 public:
  engine::Ref<engine::Slider> slider;
  engine::Ref<LineItem> linePrefab;
  engine::Ref<engine::RectTransform> lineParent;

  // Nothing happens when there are no steps.
  void SetValue(int curValue, int max);

 private:
  InstantiatePool<LineItem> linePool;
  bool hasPool = false;

  BOOST_DESCRIBE_CLASS(LineSlider, (engine::Component), (slider, linePrefab, lineParent), (), ())
};

}  // namespace racer::ui
