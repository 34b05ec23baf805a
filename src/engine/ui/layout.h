#pragma once

#include <vector>

#include "engine/scene/rect_transform.h"

// How rectangles get their sizes by themselves. Components that implement SizeSource tell how large
// they want to be; groups (layout_groups.h) place their children by it. What changed is laid out
// once a frame; RebuildLayout does it at once.
namespace racer::engine {

enum class Axis { Horizontal, Vertical };

// Wishes along one axis; below 0 there is none. A flexible size is a share of the room that is left
// over.
struct WantedSize {
  float min = -1, preferred = -1, flexible = -1;
};

// Interface of components that know how large their rectangle wants to be: texts, images, groups.
// Call MarkLayout when the answer has changed.
class SizeSource {
 public:
  virtual ~SizeSource() = default;
  // Before the answers of this axis are read, children first. Widths are laid out before heights
  // are asked for.
  virtual void Measure(Axis) {}
  virtual WantedSize GetWantedSize(Axis axis) const = 0;
  // Of several sources on one object the highest answers, below 0 none; equal ones give the larger
  // size.
  virtual int GetLayoutPriority() const { return 0; }
};

// What all sources on a rectangle want together; never below 0, and preferred never below min.
WantedSize GetLayoutSize(const RectTransform& rect, Axis axis);
inline float GetPreferredWidth(const RectTransform& rect) {
  return GetLayoutSize(rect, Axis::Horizontal).preferred;
}
inline float GetPreferredHeight(const RectTransform& rect) {
  return GetLayoutSize(rect, Axis::Vertical).preferred;
}

// Lays out everything in the rectangle now: sizes can be read in the next line.
void RebuildLayout(RectTransform& rect);
// The wishes of this rectangle changed: it is laid out anew in this frame, together with the groups
// that hold it.
void MarkLayout(const RectTransform& rect);

// Base of components that set the size of their own rectangle, or the places of its children.
class LayoutRule : public Component {
 public:
  // Parents first; widths before heights.
  virtual void Apply(Axis axis) = 0;
  // Asked once a frame: whether something has changed that nobody reported with MarkLayout.
  virtual bool HasChanged() const = 0;
  // After a layout: what HasChanged compares with.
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

// Base of groups that place their children. A subclass sums up what they want in Measure and places
// them in Apply.
class LayoutGroup : public LayoutRule, public SizeSource {
 public:
  WantedSize GetWantedSize(Axis axis) const override { return wanted[static_cast<int>(axis)]; }
  bool HasChanged() const override;
  void Remember() override;

 protected:
  // Active children that take part, in their order.
  std::vector<RectTransform*> GetLaidChildren() const;
  void SetWantedSize(Axis axis, WantedSize size) { wanted[static_cast<int>(axis)] = size; }
  // Puts the child that far from the group's left or upper edge.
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
