#pragma once

#include <memory>
#include <vector>

#include "engine/render/camera.h"
#include "engine/ui/graphic_batch.h"

namespace racer::engine {

class Canvas;
class CanvasGroup;
class Graphic;
class Mask;

// The graphics of a canvas in drawing order, with the groups and masks that affect them, for
// drawing and for touches. Kept between frames; only changes are updated.
class CanvasContent {
 public:
  explicit CanvasContent(Canvas& canvas) : canvas(canvas) {}

  // Updates the batch. Paint calls it first.
  void Refresh();
  void Paint(const Camera& camera);
  // Appends the objects whose graphics catch a touch along the ray, uppermost first.
  void FindTouched(const Ray& ray, std::vector<SceneObject*>& found);
  const GraphicBatch& GetBatch() const { return batch; }

  // Called when a graphic, group, mask or canvas is enabled, disabled or reordered.
  static void MarkStructureChanged() { ++changes; }
  // Grows with each MarkStructureChanged and each move in the hierarchy.
  static std::uint64_t GetVersion() { return changes + SceneObject::GetRectOrderVersion(); }

 private:
  struct Group {
    const CanvasGroup* group;
    int parent;
    float alpha = 1;
  };
  struct MaskNode {
    const Mask* mask;
    int parent;
  };
  // How material and groups change the look of a graphic.
  struct Look {
    Color tint;
    float greyscale = 0, whiteness = 0;
    bool isAdditive = false;
    friend bool operator==(const Look&, const Look&) = default;
  };
  struct Item {
    Graphic* graphic;
    int group, mask;
    std::uint32_t transformVersion = 0;
    Look look;
    GraphicBatch::Slice slice;
  };

  void Collect();
  void CollectAbove(const SceneObject* object, int& group, int& mask);
  void CollectBelow(const SceneObject& object, int group, int mask);
  int AddGroups(const SceneObject& object, int parent);
  int AddMasks(const SceneObject& object, int parent);

  void RefreshGroups();
  void RefreshMasks();
  bool RefreshItem(Item& item);
  static bool RedrawIfStale(Graphic& graphic);
  Look GetLook(const Item& item) const;
  GraphicBatch::Placing GetPlacing(const Item& item) const;
  void Assemble();
  bool IsTouchable(const Item& item, const Ray& ray) const;

  static inline std::uint64_t changes = 0;

  Canvas& canvas;
  std::uint64_t version = ~std::uint64_t{0};
  bool isAssembled = false;
  Matrix4 toCanvas{1};
  std::vector<Item> items;
  std::vector<Group> groups;
  std::vector<MaskNode> masks;
  std::vector<GraphicBatch::Mask> maskForms;
  GraphicBatch batch;
};

}  // namespace racer::engine
