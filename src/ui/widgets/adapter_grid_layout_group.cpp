/*
 * Places the children of a grid along one axis at a time. Apply() takes the distance between cells
 * from FindOverlapStep() if they must overlap, and otherwise from the cell size and spacing. It
 * then finds each child's cell and aligns the children of an incomplete last line as a shorter
 * line of their own.
 */
#include "ui/widgets/adapter_grid_layout_group.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(AdapterGridLayoutGroup);

std::optional<float> AdapterGridLayoutGroup::FindOverlapStep(Axis axis, Cells all) const {
  const Axis tight =
      constraint == GridConstraint::FixedRowCount ? Axis::Horizontal : Axis::Vertical;
  if (!austerity || axis != tight) return std::nullopt;
  const int i = static_cast<int>(axis);
  const int count = axis == Axis::Horizontal ? all.columns : all.rows;
  const float room = std::max(cellSize[i], GetLength(axis) - GetPaddingStart(axis));
  // Spreads the cells so that the last one ends at the edge. Five cells of 100 in a room of 420
  // get a step of (420 - 100) / 4 = 80, so neighbours overlap by 20. The room is at least one
  // cell, which keeps the step from going negative.
  const float step = count > 1 ? (room - cellSize[i]) / static_cast<float>(count - 1) : room;
  if (step >= cellSize[i] + spacing[i]) return std::nullopt;
  return step;
}

void AdapterGridLayoutGroup::Apply(Axis axis) {
  const std::vector<RectTransform*> children = GetLayoutChildren();
  const int count = static_cast<int>(children.size()), i = static_cast<int>(axis);
  const Cells all = CountCells(count);
  const int cells = axis == Axis::Horizontal ? all.columns : all.rows;
  const auto tightStep = FindOverlapStep(axis, all);
  const float step = tightStep.value_or(cellSize[i] + spacing[i]);
  const auto findStart = [&](int places) {
    if (tightStep) return GetPaddingStart(axis);
    return GetStart(axis, static_cast<float>(places) * step - spacing[i]);
  };
  const bool isFlipped = axis == Axis::Horizontal ? static_cast<int>(startCorner) % 2 == 1
                                                  : static_cast<int>(startCorner) / 2 == 1;
  // How many children an incomplete last line has. Stays 0 on the other axis, because only
  // positions along the line depend on it.
  const int rest = axis == startAxis && cells > 0 ? count % cells : 0;
  for (int child = 0; child < count; ++child) {
    const Cells cell = GetCell(child, all);
    int place = axis == Axis::Horizontal ? cell.columns : cell.rows;
    const bool isInRest = child >= count - rest;
    // Flipped cells are numbered from the far end of a full line. With 2 children left in a line
    // of 3, they have places 2 and 1, which become 1 and 0 in the shorter line.
    if (isInRest && isFlipped) place -= cells - rest;
    PlaceChild(*children[child], axis,
               findStart(isInRest ? rest : cells) + static_cast<float>(place) * step, cellSize[i]);
  }
}

}  // namespace racer::ui
