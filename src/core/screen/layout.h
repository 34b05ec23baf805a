#pragma once

#include "engine/ui/layout_element.h"

namespace racer::core {

// Lets a rectangle grow with its text or other content, up to a maximum size.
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
  // Set while the preferred sizes of the other components on the object are queried, so that this
  // component is left out.
  mutable bool ignoreOnGettingPreferredSize = false;

  BOOST_DESCRIBE_CLASS(AdvancedLayoutElement, (LayoutElement), (), (),
                       (maxWidth, maxHeight, useMaxWidth, useMaxHeight))
};

// Arranges its children on a circle or an arc. Angles are in degrees: 0 is right, 90 is up.
class CircleLayoutGroup : public engine::LayoutGroup {
 public:
  enum class LayoutMode { Hypodispersion, Sector };  // full circle, or arc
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
  // Only for arcs. The children are spread from end to end, with a gap at both ends if
  // sectorAlignCenter is set. With keepRadLen, the distance between children along the arc is
  // keepRadLenVal instead.
  float sectorAngle = 0;
  bool sectorAlignCenter = false;
  bool sectorClockwise = true;  // in spite of the name, true means counterclockwise
  bool keepRadLen = false;
  float keepRadLenVal = 0;

  BOOST_DESCRIBE_CLASS(CircleLayoutGroup, (LayoutGroup), (), (),
                       (mode, radius, initAngle, sectorAngle, sectorAlignCenter, sectorClockwise,
                        keepRadLen, keepRadLenVal))
};

}  // namespace racer::core
