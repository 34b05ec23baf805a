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

// What the groups below share.
class AlignedLayout : public LayoutGroup {
 public:
  void SetPadding(Vector4 value) { Change(padding, value); }
  ChildAlignment GetAlignment() const { return alignment; }
  void SetAlignment(ChildAlignment value) { Change(alignment, value); }

 protected:
  // 0 is left or top, 0.5 the middle.
  float GetAlignment(Axis axis) const;
  // Of both sides together, and of the side from which offsets count.
  float GetPaddingSum(Axis axis) const;
  float GetPaddingStart(Axis axis) const;
  float GetLength(Axis axis) const { return GetRect().GetSize()[static_cast<int>(axis)]; }
  // Where contents of that length begin.
  float GetStart(Axis axis, float contentLength) const;

  Vector4 padding{0};
  ChildAlignment alignment = ChildAlignment::TopLeft;

 private:
  BOOST_DESCRIBE_CLASS(AlignedLayout, (LayoutGroup), (), (padding, alignment), ())
};

// Places its children in a row. They keep their sizes, unless the group controls them: then they
// get what they want, and flexible ones share the room that is left.
class LinearLayout : public AlignedLayout {
 public:
  float GetSpacing() const { return spacing; }
  void SetSpacing(float value) { Change(spacing, value); }
  void SetControlsWidth(bool value) { Change(controlsWidth, value); }
  void SetControlsHeight(bool value) { Change(controlsHeight, value); }
  // All children count as flexible: they fill the group, or stand evenly in it.
  void SetExpandsWidth(bool value) { Change(expandsWidth, value); }
  void SetExpandsHeight(bool value) { Change(expandsHeight, value); }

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

  BOOST_DESCRIBE_CLASS(LinearLayout, (AlignedLayout), (), (),
                       (spacing, controlsWidth, controlsHeight, expandsWidth, expandsHeight))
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

// Places its children in cells of one size, line after line.
class GridLayout : public AlignedLayout {
 public:
  void SetCellSize(Vector2 value) { Change(cellSize, value); }
  Vector2 GetSpacing() const { return spacing; }
  void SetSpacing(Vector2 value) { Change(spacing, value); }
  // Flexible: as many cells in a line as fit.
  void SetConstraint(GridConstraint value) { Change(constraint, value); }
  int GetConstraintCount() const { return constraintCount; }
  void SetConstraintCount(int value) { Change(constraintCount, std::max(value, 1)); }

  void Measure(Axis axis) override;
  void Apply(Axis axis) override;

 protected:
  struct Cells {
    int columns, rows;
  };
  // The size of the whole grid in cells, for the group's present size.
  Cells CountCells(int children) const;
  // In which column and row the child stands, counted from the upper left.
  Cells GetCell(int child, Cells all) const;

  Vector2 cellSize{100}, spacing{0};
  GridConstraint constraint = GridConstraint::Flexible;
  int constraintCount = 2;
  GridCorner startCorner = GridCorner::UpperLeft;
  Axis startAxis = Axis::Horizontal;  // of the lines

 private:
  BOOST_DESCRIBE_CLASS(GridLayout, (AlignedLayout), (),
                       (cellSize, spacing, constraint, constraintCount, startCorner, startAxis), ())
};

}  // namespace racer::engine
