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

// What a canvas draws and what touches can reach on it: its graphics in their order, with the
// groups and masks above them. Kept from frame to frame; only what changed is made anew.
class CanvasContent {
 public:
  explicit CanvasContent(Canvas& canvas) : canvas(canvas) {}

  // Brings the batch up to date; Paint does it first.
  void Refresh();
  void Paint(const Camera& camera);
  // Appends the objects whose graphics catch a touch along the ray, the uppermost first.
  void FindTouched(const Ray& ray, std::vector<SceneObject*>& found);
  const GraphicBatch& GetBatch() const { return batch; }

  // Graphics, groups, masks or canvases came or left; each of them reports itself.
  static void NoteChange() { ++changes; }
  // Grows with those reports and with each move in the tree.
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
  // What the material and the groups lay over a graphic's own picture.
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
