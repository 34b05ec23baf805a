#pragma once

#include <vector>

#include "engine/scene/rect_transform.h"

// Automatic layout. Components that implement SizeSource report their minimum and preferred size,
// which groups (layout_groups.h) use to place their children. Changes take effect once per frame,
// or at once with RebuildLayout.
namespace racer::engine {

enum class Axis { Horizontal, Vertical };

// The minimum and preferred size along one axis, and the element's share of the remaining space.
// Below 0: not set.
struct WantedSize {
  float min = -1, preferred = -1, flexible = -1;
};

// Implemented by components that have a preferred size: texts, images, groups. Call MarkLayout when
// it has changed.
class SizeSource {
 public:
  virtual ~SizeSource() = default;
  // Called before GetWantedSize for the same axis, children first. When heights are measured, the
  // widths are already laid out.
  virtual void Measure(Axis) {}
  virtual WantedSize GetWantedSize(Axis axis) const = 0;
  // If an object has several sources, the highest priority counts and, if priorities are equal, the
  // larger size. A source with a priority below 0 is ignored.
  virtual int GetLayoutPriority() const { return 0; }
};

// Combines the sizes of all sources on a rectangle. No size is below 0, and the preferred size is
// at least the minimum.
WantedSize GetLayoutSize(const RectTransform& rect, Axis axis);
inline float GetPreferredWidth(const RectTransform& rect) {
  return GetLayoutSize(rect, Axis::Horizontal).preferred;
}
inline float GetPreferredHeight(const RectTransform& rect) {
  return GetLayoutSize(rect, Axis::Vertical).preferred;
}

// Lays out everything in the rectangle at once, so that its sizes can be read.
void RebuildLayout(RectTransform& rect);
// Call it when the preferred size has changed. The rectangle is laid out again in this frame, with
// the groups around it.
void MarkLayout(const RectTransform& rect);

// Base class of components that set their rectangle's size or the positions of its children.
class LayoutRule : public Component {
 public:
  // Called for parents first, and for widths before heights.
  virtual void Apply(Axis axis) = 0;
  // Whether something has changed without a call to MarkLayout. Called once per frame.
  virtual bool HasChanged() const = 0;
  // Called after a layout. Stores what HasChanged compares with.
  virtual void Remember() = 0;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void MarkLayout() const { engine::MarkLayout(GetRect()); }
  template <class T>
  void Change(T& setting, const T& value) {
    if (setting == value) return;
    setting = value;
    MarkLayout();
  }

 private:
  BOOST_DESCRIBE_CLASS(LayoutRule, (Component), (), (), ())
};

// Base class of groups that place their children. A subclass adds up the children's sizes in
// Measure and places the children in Apply.
class LayoutGroup : public LayoutRule, public SizeSource {
 public:
  WantedSize GetWantedSize(Axis axis) const override { return wanted[static_cast<int>(axis)]; }
  bool HasChanged() const override;
  void Remember() override;

 protected:
  // Returns the active children in order, except children that ignore the layout.
  std::vector<RectTransform*> GetLayoutChildren() const;
  void SetWantedSize(Axis axis, WantedSize size) { wanted[static_cast<int>(axis)] = size; }
  // Places the child at that distance from the group's left or upper edge.
  static void PlaceChild(RectTransform& child, Axis axis, float offset, float size);

 private:
  struct Seen {
    const RectTransform* child;
    Vector2 size;
    friend bool operator==(const Seen&, const Seen&) = default;
  };

  WantedSize wanted[2];
  std::vector<Seen> seenChildren;
  Vector2 seenSize{0};

  BOOST_DESCRIBE_CLASS(LayoutGroup, (LayoutRule), (), (), ())
};

}  // namespace racer::engine
