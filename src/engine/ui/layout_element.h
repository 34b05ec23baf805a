/*
 * Lets templates and code set an object's layout sizes, or take the object out of its group.
 * GetLayoutSize reads it like any other SizeSource and weighs its values by priority. Setters mark
 * the rectangle only if the value differs, so repeating a call costs no layout.
 */
#pragma once

#include "engine/ui/layout.h"

namespace racer::engine {

// Sizes from the template, which override the sizes of the text or image on the same object. Below
// 0: not overridden.
class LayoutElement : public Component, public SizeSource {
 public:
  void SetMinWidth(float value) { Change(minWidth, value); }
  void SetMinHeight(float value) { Change(minHeight, value); }
  float GetPreferredWidth() const { return preferredWidth; }
  void SetPreferredWidth(float value) { Change(preferredWidth, value); }
  float GetPreferredHeight() const { return preferredHeight; }
  void SetPreferredHeight(float value) { Change(preferredHeight, value); }
  float GetFlexibleWidth() const { return flexibleWidth; }
  void SetFlexibleWidth(float value) { Change(flexibleWidth, value); }
  // Whether groups leave this child where it is.
  bool IgnoresLayout() const { return ignoresLayout; }
  void SetIgnoresLayout(bool value) { Change(ignoresLayout, value); }

  WantedSize GetWantedSize(Axis axis) const override;
  int GetLayoutPriority() const override { return priority; }
  // Marks in both cases, because the overrides start or cease to count.
  void OnEnabled() override { MarkLayout(GetRect()); }
  void OnDisabled() override { MarkLayout(GetRect()); }

 protected:
  template <class T>
  void Change(T& setting, T value) {
    if (setting == value) return;
    setting = value;
    MarkLayout(GetRect());
  }

  float minWidth = -1, minHeight = -1;
  float preferredWidth = -1, preferredHeight = -1;
  float flexibleWidth = -1, flexibleHeight = -1;
  bool ignoresLayout = false;
  // One above the default of SizeSource, so values set here beat those of sources that keep the
  // default. Below 0, the sizes are ignored, but ignoresLayout still works.
  int priority = 1;

  BOOST_DESCRIBE_CLASS(LayoutElement, (Component), (),
                       (minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth,
                        flexibleHeight, ignoresLayout, priority),
                       ())
};

}  // namespace racer::engine
