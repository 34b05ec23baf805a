/*
 * Computes how much space rows, columns and grids want, and places their children. Measure stores
 * the wanted size of an axis, and Apply later places the children within the size the rectangle
 * really has. PlaceAlong reads the sums stored by Measure, so Measure must run first for the same
 * axis. GridLayout counts its cells anew in both steps, because the count can depend on the
 * group's current size.
 */
#include "engine/ui/layout_groups.h"

namespace racer::engine {

RACER_COMPONENT(HorizontalLayout);
RACER_COMPONENT(VerticalLayout);
RACER_COMPONENT(GridLayout);

namespace {

int Index(Axis axis) { return static_cast<int>(axis); }

}  // namespace

float AlignedLayout::GetAlignment(Axis axis) const {
  // Relies on the order of ChildAlignment, three values per row. BottomLeft is 6, so 6 % 3 = 0
  // gives 0 across and 6 / 3 = 2 gives 1 down.
  const int place = static_cast<int>(alignment);
  return static_cast<float>(axis == Axis::Horizontal ? place % 3 : place / 3) * 0.5f;
}

float AlignedLayout::GetPaddingSum(Axis axis) const {
  return axis == Axis::Horizontal ? padding.x + padding.z : padding.y + padding.w;
}

float AlignedLayout::GetPaddingStart(Axis axis) const {
  return axis == Axis::Horizontal ? padding.x : padding.y;
}

float AlignedLayout::GetStart(Axis axis, float contentLength) const {
  // With length 200, padding 10 on both sides and content 100, the rest is 80, so centered content
  // starts at 10 + 40 = 50. If the content is too long, the rest is negative and centered content
  // sticks out on both sides.
  const float rest = GetLength(axis) - GetPaddingSum(axis) - contentLength;
  return GetPaddingStart(axis) + rest * GetAlignment(axis);
}

WantedSize LinearLayout::GetChildSize(const RectTransform& child, Axis axis) const {
  WantedSize size;
  if (Controls(axis)) {
    size = GetLayoutSize(child, axis);
  } else {
    // Without control, the current length is both minimum and preferred size, so the child can't
    // be squeezed.
    const float length = child.GetSize()[Index(axis)];
    size = {length, length, 0};
  }
  const bool expands = axis == Axis::Horizontal ? expandsWidth : expandsHeight;
  if (expands) size.flexible = std::max(size.flexible, 1.0f);
  return size;
}

void LinearLayout::Measure(Axis axis) {
  WantedSize sum{0, 0, 0};
  int count = 0;
  for (const RectTransform* child : GetLayoutChildren()) {
    const WantedSize size = GetChildSize(*child, axis);
    if (axis == direction) {
      // Every child but the first adds a gap. Lengths 50, 30 and 20 with spacing 10 and padding 5
      // + 5 give 100 + 20 + 10 = 130.
      const float gap = count++ > 0 ? spacing : 0;
      sum.min += size.min + gap;
      sum.preferred += size.preferred + gap;
      sum.flexible += size.flexible;
    } else {
      sum.min = std::max(sum.min, size.min);
      sum.preferred = std::max(sum.preferred, size.preferred);
      sum.flexible = std::max(sum.flexible, size.flexible);
    }
  }
  const float edges = GetPaddingSum(axis);
  // A shrinking group reports no minimum along its direction, so the groups around it may make it
  // shorter than its content. PlaceAlong then scales it.
  const bool hasMin = !shrinks || axis != direction;
  SetWantedSize(axis, {hasMin ? sum.min + edges : 0, sum.preferred + edges, sum.flexible});
}

void LinearLayout::Apply(Axis axis) {
  const std::vector<RectTransform*> children = GetLayoutChildren();
  axis == direction ? PlaceAlong(children) : PlaceAcross(children, axis);
}

void LinearLayout::PlaceAcross(const std::vector<RectTransform*>& children, Axis axis) {
  const float room = GetLength(axis) - GetPaddingSum(axis);
  for (RectTransform* child : children) {
    const WantedSize size = GetChildSize(*child, axis);
    // A flexible child fills the room, others stop at their preferred size, and neither goes below
    // its minimum. The clamp needs a minimum no larger than the preferred size, which
    // GetLayoutSize ensures.
    const float length = !Controls(axis)     ? size.preferred
                         : size.flexible > 0 ? std::max(room, size.min)
                                             : std::clamp(room, size.min, size.preferred);
    PlaceChild(*child, axis, GetStart(axis, length), length);
  }
}

void LinearLayout::PlaceAlong(const std::vector<RectTransform*>& children) {
  const Axis axis = direction;
  const WantedSize sum = GetWantedSize(axis);
  const float room = GetLength(axis);
  // With room 300 and a preferred length of 400, the scale is 0.75 and the children are placed as
  // if there were 400. Once there is enough room, the scale returns to 1.
  const bool isScaled = shrinks && room < sum.preferred;
  if (shrinks) GetTransform().SetLocalScale(isScaled ? room / sum.preferred : 1);
  const float length = isScaled ? sum.preferred : room, surplus = length - sum.preferred;
  // If there is too little space, all children shrink in proportion. Extra space goes to flexible
  // children.
  const float fullness =
      sum.preferred > sum.min ? Clamp01((length - sum.min) / (sum.preferred - sum.min)) : 1;
  // With minimum 60, preferred 100 and length 80, fullness is 0.5 and there is no share. With
  // length 160 and flexible values 1 and 2, the share is 60 / 3 = 20, so the children gain 20 and
  // 40.
  const float share = surplus > 0 && sum.flexible > 0 ? surplus / sum.flexible : 0;
  // Flexible children use up the surplus, so they start right at the padding. Otherwise the
  // content is aligned. The sums include the padding, which GetStart expects to be left out.
  float offset = share > 0 ? GetPaddingStart(axis)
                           : GetStart(axis, std::min(sum.preferred, std::max(length, sum.min)) -
                                                GetPaddingSum(axis));
  if (isScaled) {
    // Objects are scaled around their pivot.
    const Vector2 pivot = GetRect().GetPivot();
    // The part of the length before the pivot. With room 300, length 400 and pivot 0.5, the
    // content starts 50 before the edge, and scaling by 0.75 around the pivot brings it back to
    // the edge.
    const float before = axis == Axis::Horizontal ? pivot.x : 1 - pivot.y;
    offset = GetPaddingStart(axis) + (room - length) * before;
  }
  for (RectTransform* child : children) {
    const WantedSize size = GetChildSize(*child, axis);
    const float cell = Lerp(size.min, size.preferred, fullness) + size.flexible * share;
    if (Controls(axis)) {
      PlaceChild(*child, axis, offset, cell);
    } else {
      // An uncontrolled child keeps its length and is aligned within its cell, which is larger if
      // the child expands.
      const float own = child->GetSize()[Index(axis)];
      PlaceChild(*child, axis, offset + (cell - own) * GetAlignment(axis), own);
    }
    offset += cell + spacing;
  }
}

void GridLayout::Measure(Axis axis) {
  const int count = static_cast<int>(GetLayoutChildren().size());
  const int i = Index(axis);
  // There is one gap fewer than cells: 3 cells of 100 with spacing 10 take 330 - 10 = 320. An
  // empty grid takes only its padding.
  const auto measure = [&](int cells) {
    return GetPaddingSum(axis) + static_cast<float>(cells) * (cellSize[i] + spacing[i]) -
           (cells > 0 ? spacing[i] : 0);
  };
  const Cells cells = CountCells(count);
  if (axis == Axis::Vertical) {
    SetWantedSize(axis, {measure(cells.rows), measure(cells.rows), 0});
  } else if (constraint != GridConstraint::Flexible) {
    SetWantedSize(axis, {measure(cells.columns), measure(cells.columns), 0});
  } else {
    // The minimum is a single column, but the preferred width makes the grid a square.
    const int square = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count))));
    // 5 children make a square of 3 columns.
    SetWantedSize(axis, {measure(std::min(count, 1)), measure(square), 0});
  }
}

GridLayout::Cells GridLayout::CountCells(int children) const {
  // Rounds up, so 7 children in lines of 3 need (7 + 2) / 3 = 3 lines.
  const auto fill = [&](int lines) { return (children + lines - 1) / std::max(lines, 1); };
  if (constraint == GridConstraint::FixedColumnCount) {
    return {std::min(constraintCount, children), fill(constraintCount)};
  }
  if (constraint == GridConstraint::FixedRowCount) {
    return {fill(constraintCount), std::min(constraintCount, children)};
  }
  const auto fit = [&](Axis axis) {
    const int i = Index(axis);
    const float step = cellSize[i] + spacing[i];
    // Adds one spacing because the last cell needs no gap after it: room 320 becomes 330, which
    // holds 3 steps of 110. The small extra keeps rounding errors from costing a cell.
    const float room = GetLength(axis) - GetPaddingSum(axis) + spacing[i] + 0.001f;
    // Without a positive step, any number would fit, so all children share one line.
    return step > 0 ? std::max(static_cast<int>(room / step), 1) : std::max(children, 1);
  };
  if (startAxis == Axis::Horizontal) {
    const int columns = std::min(fit(Axis::Horizontal), std::max(children, 1));
    return {columns, fill(columns)};
  }
  const int rows = std::min(fit(Axis::Vertical), std::max(children, 1));
  return {fill(rows), rows};
}

GridLayout::Cells GridLayout::GetCell(int child, Cells all) const {
  const bool runsAcross = startAxis == Axis::Horizontal;
  const int line = std::max(runsAcross ? all.columns : all.rows, 1);
  Cells cell = runsAcross ? Cells{child % line, child / line} : Cells{child / line, child % line};
  // Relies on the order of GridCorner: odd values are on the right, the last two at the bottom.
  // With 3 columns and 2 rows filled across, child 4 is in column 1, row 1. From LowerRight, it
  // moves to column 1, row 0.
  if (static_cast<int>(startCorner) % 2 == 1) cell.columns = all.columns - 1 - cell.columns;
  if (static_cast<int>(startCorner) / 2 == 1) cell.rows = all.rows - 1 - cell.rows;
  return cell;
}

void GridLayout::Apply(Axis axis) {
  const std::vector<RectTransform*> children = GetLayoutChildren();
  const Cells all = CountCells(static_cast<int>(children.size()));
  const int i = Index(axis), lines = axis == Axis::Horizontal ? all.columns : all.rows;
  const float step = cellSize[i] + spacing[i];
  const float start = GetStart(axis, static_cast<float>(lines) * step - spacing[i]);
  for (std::size_t child = 0; child < children.size(); ++child) {
    const Cells cell = GetCell(static_cast<int>(child), all);
    const int place = axis == Axis::Horizontal ? cell.columns : cell.rows;
    PlaceChild(*children[child], axis, start + static_cast<float>(place) * step, cellSize[i]);
  }
}

}  // namespace racer::engine
