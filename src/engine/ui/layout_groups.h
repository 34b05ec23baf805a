#pragma once

#include "engine/ui/layout.h"

namespace racer::engine {

enum class ChildAlignment {
  TopLeft,
  Top,
  TopRight,
  Left,
  Center,
  Right,
  BottomLeft,
  Bottom,
  BottomRight
};
BOOST_DESCRIBE_ENUM(ChildAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom,
                    BottomRight)

// Base class of the groups below, with padding and alignment.
class AlignedLayout : public LayoutGroup {
 public:
  void SetPadding(Vector4 value) { Change(padding, value); }
  ChildAlignment GetAlignment() const { return alignment; }
  void SetAlignment(ChildAlignment value) { Change(alignment, value); }

 protected:
  // Returns 0 for left or top, 0.5 for the middle, 1 for right or bottom.
  float GetAlignment(Axis axis) const;
  // Returns the padding on both sides together.
  float GetPaddingSum(Axis axis) const;
  // Returns the padding on the left or upper side.
  float GetPaddingStart(Axis axis) const;
  float GetLength(Axis axis) const { return GetRect().GetSize()[static_cast<int>(axis)]; }
  // Returns where content of that length starts.
  float GetStart(Axis axis, float contentLength) const;

  Vector4 padding{0};
  ChildAlignment alignment = ChildAlignment::TopLeft;

 private:
  BOOST_DESCRIBE_CLASS(AlignedLayout, (LayoutGroup), (), (padding, alignment), ())
};

// Places its children in a row or column. They keep their sizes unless the group controls their
// width or height. In that case, they get their preferred size, and flexible children share the
// remaining space.
class LinearLayout : public AlignedLayout {
 public:
  float GetSpacing() const { return spacing; }
  void SetSpacing(float value) { Change(spacing, value); }
  void SetControlsWidth(bool value) { Change(controlsWidth, value); }
  void SetControlsHeight(bool value) { Change(controlsHeight, value); }
  // Makes all children flexible: they fill the group or are evenly spread.
  void SetExpandsWidth(bool value) { Change(expandsWidth, value); }
  void SetExpandsHeight(bool value) { Change(expandsHeight, value); }
  // A row or column that is too long for its rectangle becomes smaller as a whole. Nothing else may
  // scale its object.
  void SetShrinks(bool value) { Change(shrinks, value); }

  void Measure(Axis axis) override;
  void Apply(Axis axis) override;

 protected:
  explicit LinearLayout(Axis direction) : direction(direction) {}

 private:
  bool Controls(Axis axis) const {
    return axis == Axis::Horizontal ? controlsWidth : controlsHeight;
  }
  WantedSize GetChildSize(const RectTransform& child, Axis axis) const;
  void PlaceAlong(const std::vector<RectTransform*>& children);
  void PlaceAcross(const std::vector<RectTransform*>& children, Axis axis);

  Axis direction;
  float spacing = 0;
  bool controlsWidth = false, controlsHeight = false;
  bool expandsWidth = false, expandsHeight = false;
  bool shrinks = false;

  BOOST_DESCRIBE_CLASS(LinearLayout, (AlignedLayout), (), (),
                       (spacing, controlsWidth, controlsHeight, expandsWidth, expandsHeight,
                        shrinks))
};

class HorizontalLayout : public LinearLayout {
 public:
  HorizontalLayout() : LinearLayout(Axis::Horizontal) {}

 private:
  BOOST_DESCRIBE_CLASS(HorizontalLayout, (LinearLayout), (), (), ())
};

class VerticalLayout : public LinearLayout {
 public:
  VerticalLayout() : LinearLayout(Axis::Vertical) {}

 private:
  BOOST_DESCRIBE_CLASS(VerticalLayout, (LinearLayout), (), (), ())
};

enum class GridConstraint { Flexible, FixedColumnCount, FixedRowCount };
BOOST_DESCRIBE_ENUM(GridConstraint, Flexible, FixedColumnCount, FixedRowCount)
enum class GridCorner { UpperLeft, UpperRight, LowerLeft, LowerRight };
BOOST_DESCRIBE_ENUM(GridCorner, UpperLeft, UpperRight, LowerLeft, LowerRight)
BOOST_DESCRIBE_ENUM(Axis, Horizontal, Vertical)

// Places its children in cells of equal size, line by line.
class GridLayout : public AlignedLayout {
 public:
  void SetCellSize(Vector2 value) { Change(cellSize, value); }
  Vector2 GetSpacing() const { return spacing; }
  void SetSpacing(Vector2 value) { Change(spacing, value); }
  // With Flexible, each line has as many cells as fit.
  void SetConstraint(GridConstraint value) { Change(constraint, value); }
  int GetConstraintCount() const { return constraintCount; }
  void SetConstraintCount(int value) { Change(constraintCount, std::max(value, 1)); }

  void Measure(Axis axis) override;
  void Apply(Axis axis) override;

 protected:
  struct Cells {
    int columns, rows;
  };
  // Columns and rows for the group's current size.
  Cells CountCells(int children) const;
  // Column and row of a child, counted from the upper left.
  Cells GetCell(int child, Cells all) const;

  Vector2 cellSize{100}, spacing{0};
  GridConstraint constraint = GridConstraint::Flexible;
  int constraintCount = 2;
  GridCorner startCorner = GridCorner::UpperLeft;
  Axis startAxis = Axis::Horizontal;  // direction of the lines

 private:
  BOOST_DESCRIBE_CLASS(GridLayout, (AlignedLayout), (),
                       (cellSize, spacing, constraint, constraintCount, startCorner, startAxis), ())
};

}  // namespace racer::engine
