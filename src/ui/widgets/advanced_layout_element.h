#pragma once

#include "engine/ui/layout_element.h"

namespace racer::ui {

// Lets a text or group grow with its content, but not beyond a limit.
class AdvancedLayoutElement : public engine::LayoutElement {
 public:
  float GetMaxWidth() const { return maxWidth; }
  void SetMaxWidth(float value) { Change(maxWidth, value); }
  float GetMaxHeight() const { return maxHeight; }
  bool UsesMaxWidth() const { return useMaxWidth; }
  bool UsesMaxHeight() const { return useMaxHeight; }

  engine::WantedSize GetWantedSize(engine::Axis axis) const override;
  int GetLayoutPriority() const override;

 private:
  float maxWidth = 0, maxHeight = 0;
  bool useMaxWidth = false, useMaxHeight = false;
  mutable bool ignoreOnGettingPreferredSize = false;  // while the others are asked

  BOOST_DESCRIBE_CLASS(AdvancedLayoutElement, (engine::LayoutElement), (), (),
                       (maxWidth, maxHeight, useMaxWidth, useMaxHeight))
};

}  // namespace racer::ui
