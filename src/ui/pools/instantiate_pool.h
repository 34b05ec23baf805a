#pragma once

#include "ui/pools/object_pool.h"

namespace racer::ui {

// The cells of a list in their order, made from one of them as they are needed and used again when
// the list is filled anew. T is the component that a cell is known by. A pattern that stands in the
// list itself is hidden.
//
//   rows = InstantiatePool<RewardItem>(rowTemplate);                        // once
//   for (RewardItem* row : rows.InstantiateAll(rewards.size(), content)) …  // at each refresh
template <class T>
class InstantiatePool {
 public:
  explicit InstantiatePool(engine::Ref<const T> cellTemplate = {})
      : spareCells(std::move(cellTemplate)) {}

  // The first cells, shown below the container; all others are hidden.
  std::vector<T*> InstantiateAll(int count, engine::SceneObject& container) {
    spareCells.HidePattern(container);
    for (int i = 0; i < count; ++i) Instantiate(i, container);
    HideExcessCells(count);
    return GetAllActivationItem();
  }
  // One more than before.
  T& InstantiateOne(engine::SceneObject& container) {
    return Instantiate(static_cast<int>(cells.size()), container);
  }
  // The cell of that number, with which all before it count as used too.
  T& Instantiate(int index, engine::SceneObject& container) {
    while (std::ssize(cells) <= index) cells.push_back(spareCells.GetObject(&container));
    engine::Ref<T>& cell = cells[index];
    // Somebody may have destroyed it, together with an earlier container.
    if (!cell) cell = spareCells.GetObject(&container);
    cell->GetObject().SetParent(&container, false);
    if (index > 0 && cells[index - 1]) PutBehind(cells[index - 1]->GetObject(), *cell);
    return *cell;
  }
  // The cells in use, in their order.
  std::vector<T*> GetAllActivationItem() const {
    std::vector<T*> inUse;
    for (const engine::Ref<T>& cell : cells) {
      if (cell) inUse.push_back(cell.Get());
    }
    return inUse;
  }

  // Takes one cell out of use; those behind it move up.
  void Hide(T& cell) {
    std::erase(cells, &cell);
    spareCells.ReturnObjectToPool(cell);
  }
  void HideAll() { HideExcessCells(0); }
  void HideExcessCells(int count) {
    for (; std::ssize(cells) > count; cells.pop_back()) {
      if (cells.back()) spareCells.ReturnObjectToPool(*cells.back());
    }
  }
  void Destroy(T& cell) {
    std::erase(cells, &cell);
    engine::Destroy(&cell.GetObject());
  }
  void Destroy() {
    HideAll();
    spareCells.Clear();
  }

 private:
  // Cells that were hidden or replaced stand elsewhere than their number says.
  static void PutBehind(const engine::SceneObject& previous, T& cell) {
    if (previous.GetParent() != cell.GetObject().GetParent()) return;
    const int index = previous.GetSiblingIndex();
    if (cell.GetObject().GetSiblingIndex() < index) cell.GetObject().SetSiblingIndex(index);
  }

  std::vector<engine::Ref<T>> cells;  // in use
  ObjectPool<T> spareCells;
};

}  // namespace racer::ui
