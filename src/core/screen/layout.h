#pragma once

#include "engine/ui/layout_element.h"

namespace racer::core {

// Lets a rectangle grow with its text or other contents up to a limit.
class AdvancedLayoutElement : public engine::LayoutElement {
 public:
  float GetMaxWidth() const { return maxWidth; }
  void SetMaxWidth(float value) { Change(maxWidth, value); }
  float GetMaxHeight() const { return maxHeight; }
  bool UseMaxWidth() const { return useMaxWidth; }
  bool UseMaxHeight() const { return useMaxHeight; }

  engine::WantedSize GetWantedSize(engine::Axis axis) const override;
  int GetLayoutPriority() const override {
    return ignoreOnGettingPreferredSize ? -1 : LayoutElement::GetLayoutPriority();
  }

 private:
  float maxWidth = 0, maxHeight = 0;
  bool useMaxWidth = false, useMaxHeight = false;
  // While it asks what the others on its object want.
  mutable bool ignoreOnGettingPreferredSize = false;

  BOOST_DESCRIBE_CLASS(AdvancedLayoutElement, (LayoutElement), (), (),
                       (maxWidth, maxHeight, useMaxWidth, useMaxHeight))
};

// Places its children on a circle, or on a part of it. Angles are degrees: 0 is to the right, 90 at
// the top.
class CircleLayoutGroup : public engine::LayoutGroup {
 public:
  enum class LayoutMode { Hypodispersion, Sector };  // all around, or on an arc
  BOOST_DESCRIBE_NESTED_ENUM(LayoutMode, Hypodispersion, Sector)

  void Measure(engine::Axis axis) override;
  void Apply(engine::Axis axis) override;

 private:
  struct Arc {
    float start = 0, step = 0;  // radians
  };
  Arc GetArc(int count) const;

  LayoutMode mode = LayoutMode::Hypodispersion;
  float radius = 100, initAngle = 0;
  // On an arc: between its ends, which stay free when the children are centred, or at a fixed
  // distance from each other along the circle.
  float sectorAngle = 0;
  bool sectorAlignCenter = false;
  bool sectorClockwise = true;  // the angles grow, else they shrink
  bool keepRadLen = false;
  float keepRadLenVal = 0;

  BOOST_DESCRIBE_CLASS(CircleLayoutGroup, (LayoutGroup), (), (),
                       (mode, radius, initAngle, sectorAngle, sectorAlignCenter, sectorClockwise,
                        keepRadLen, keepRadLenVal))
};

}  // namespace racer::core
