#pragma once

#include <vector>

#include "engine/scene/copy.h"

namespace racer::ui {

// The cells of a list, made from one of them as they are needed and used again when the list is
// filled anew. T is the component that a cell is known by.
//
//   rows = InstantiatePool<RewardItem>(rowTemplate);                        // once
//   for (RewardItem* row : rows.InstantiateAll(rewards.size(), content)) …  // at each refresh
template <class T>
class InstantiatePool {
 public:
  explicit InstantiatePool(engine::Ref<const T> cellTemplate = {})
      : cellTemplate(std::move(cellTemplate)) {}

  // The first cells, shown below the container; all others are hidden.
  std::vector<T*> InstantiateAll(int count, engine::SceneObject& container) {
    for (int i = 0; i < count; ++i) GetCellByIndex(i, container);
    HideExcessCells(count);
    return GetAllActivationItem();
  }
  // One more than before.
  T& InstantiateOne(engine::SceneObject& container) { return Instantiate(capacity, container); }
  // The cell of that number, with which all before it count as used too.
  T& Instantiate(int index, engine::SceneObject& container) {
    capacity = std::max(capacity, index + 1);
    return GetCellByIndex(index, container);
  }
  // The cells in use, in their order.
  std::vector<T*> GetAllActivationItem() const {
    std::vector<T*> cells;
    for (int i = 0; i < capacity; ++i) {
      if (loadedCells[i]) cells.push_back(loadedCells[i].Get());
    }
    return cells;
  }

  // Takes one cell out of use; those behind it move up.
  void Hide(T& cell) {
    cell.GetObject().SetActive(false);
    if (Remove(cell)) loadedCells.push_back(&cell);
  }
  void HideAll() { HideExcessCells(0); }
  void HideExcessCells(int count) {
    capacity = count;
    for (std::size_t i = count; i < loadedCells.size(); ++i) {
      if (loadedCells[i]) loadedCells[i]->GetObject().SetActive(false);
    }
  }
  void Destroy(T& cell) {
    if (Remove(cell)) engine::Destroy(&cell.GetObject());
  }
  void Destroy() {
    for (const engine::Ref<T>& cell : std::exchange(loadedCells, {})) {
      if (cell) engine::Destroy(&cell->GetObject());
    }
    capacity = 0;
  }

 private:
  T& GetCellByIndex(int index, engine::SceneObject& container) {
    while (std::ssize(loadedCells) <= index) loadedCells.push_back(Make(container));
    engine::Ref<T>& cell = loadedCells[index];
    // Somebody may have destroyed it, together with an earlier container.
    if (!cell) cell = Make(container);
    cell->GetObject().SetParent(&container, false);
    if (index > 0 && loadedCells[index - 1]) PutBehind(loadedCells[index - 1]->GetObject(), *cell);
    cell->GetObject().SetActive(true);
    return *cell;
  }
  // Cells that were hidden or replaced stand elsewhere than their number says.
  static void PutBehind(const engine::SceneObject& previous, T& cell) {
    if (previous.GetParent() != cell.GetObject().GetParent()) return;
    const int index = previous.GetSiblingIndex();
    if (cell.GetObject().GetSiblingIndex() < index) cell.GetObject().SetSiblingIndex(index);
  }
  T* Make(engine::SceneObject& container) const {
    return &engine::Instantiate(*cellTemplate, &container);
  }
  bool Remove(T& cell) {
    const auto found = std::find(loadedCells.begin(), loadedCells.end(), &cell);
    if (found == loadedCells.end()) return false;
    if (found - loadedCells.begin() < capacity) --capacity;
    loadedCells.erase(found);
    return true;
  }

  engine::Ref<const T> cellTemplate;
  std::vector<engine::Ref<T>> loadedCells;  // the first `capacity` are in use
  int capacity = 0;
};

}  // namespace racer::ui
