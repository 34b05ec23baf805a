#pragma once

#include "ui/pools/object_pool.h"

namespace racer::ui {

// The cells of a list, in order. They are created from a template as needed and reused when the
// list is refreshed. T is the component that represents a cell. If the template is itself in the
// list, it is hidden.
//
//   rows = InstantiatePool<RewardItem>(rowTemplate);                        // once
//   for (RewardItem* row : rows.InstantiateAll(rewards.size(), content)) …  // at each refresh
template <class T>
class InstantiatePool {
 public:
  explicit InstantiatePool(engine::Ref<const T> cellTemplate = {})
      : spareCells(std::move(cellTemplate)) {}

  // Shows and returns `count` cells below the container. All other cells are hidden.
  std::vector<T*> InstantiateAll(int count, engine::SceneObject& container) {
    spareCells.HideTemplate(container);
    for (int i = 0; i < count; ++i) Instantiate(i, container);
    HideExcessCells(count);
    return GetAllActivationItem();
  }
  // Adds one cell.
  T& InstantiateOne(engine::SceneObject& container) {
    return Instantiate(static_cast<int>(cells.size()), container);
  }
  // Returns the cell with that index. All cells before it are then in use, too.
  T& Instantiate(int index, engine::SceneObject& container) {
    while (std::ssize(cells) <= index) cells.push_back(spareCells.GetObject(&container));
    engine::Ref<T>& cell = cells[index];
    // Replaces a cell that was destroyed together with a previous container.
    if (!cell) cell = spareCells.GetObject(&container);
    cell->GetObject().SetParent(&container, false);
    if (index > 0 && cells[index - 1]) MoveAfter(cells[index - 1]->GetObject(), *cell);
    return *cell;
  }
  // Returns the cells in use, in order.
  std::vector<T*> GetAllActivationItem() const {
    std::vector<T*> inUse;
    for (const engine::Ref<T>& cell : cells) {
      if (cell) inUse.push_back(cell.Get());
    }
    return inUse;
  }

  // Hides one cell. The cells after it move up.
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
  // Corrects the order of the objects, which may change when cells are hidden or replaced.
  static void MoveAfter(const engine::SceneObject& previous, T& cell) {
    if (previous.GetParent() != cell.GetObject().GetParent()) return;
    const int index = previous.GetSiblingIndex();
    if (cell.GetObject().GetSiblingIndex() < index) cell.GetObject().SetSiblingIndex(index);
  }

  std::vector<engine::Ref<T>> cells;  // in use
  ObjectPool<T> spareCells;
};

}  // namespace racer::ui
