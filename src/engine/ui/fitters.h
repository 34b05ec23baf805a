#pragma once

#include "engine/ui/layout.h"

namespace racer::engine {

enum class Fit { Keep, Min, Preferred };
BOOST_DESCRIBE_ENUM(Fit, Keep, Min, Preferred)

// Gives its rectangle the minimum or preferred size of its text, image or layout group.
class SizeToContent : public Component, public SizeSource {
 public:
  Fit GetWidth() const { return width; }
  void SetWidth(Fit value);
  Fit GetHeight() const { return height; }
  void SetHeight(Fit value);

  // Sets the size. Children are measured first, so groups above them use the new sizes.
  void Measure(Axis axis) override;
  WantedSize GetWantedSize(Axis) const override { return {}; }
  void OnEnabled() override { MarkLayout(GetRect()); }

 private:
  Fit width = Fit::Keep, height = Fit::Keep;

  BOOST_DESCRIBE_CLASS(SizeToContent, (Component), (), (), (width, height))
};

enum class AspectMode { WidthFollowsHeight, HeightFollowsWidth, FitsInside, Covers };
BOOST_DESCRIBE_ENUM(AspectMode, WidthFollowsHeight, HeightFollowsWidth, FitsInside, Covers)

// Keeps the aspect ratio of its rectangle. FitsInside and Covers fit it to the parent's rectangle.
class KeepAspect : public LayoutRule {
 public:
  void SetMode(AspectMode value) { Change(mode, value); }
  float GetAspect() const { return aspect; }  // width / height
  void SetAspect(float value) { Change(aspect, std::max(value, 0.001f)); }

  void Apply(Axis axis) override;
  bool HasChanged() const override;
  void Remember() override;

 private:
  Vector2 GetParentSize() const;

  AspectMode mode = AspectMode::HeightFollowsWidth;
  float aspect = 1;
  Vector2 seenSize{0}, seenParentSize{0};

  BOOST_DESCRIBE_CLASS(KeepAspect, (LayoutRule), (), (), (mode, aspect))
};

}  // namespace racer::engine
