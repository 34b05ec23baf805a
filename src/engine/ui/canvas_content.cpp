/*
 * Turns the object tree of a canvas into flat lists and keeps a vertex batch in step with them.
 * Collect rebuilds the lists when the shared version has changed; items refer to groups and masks
 * by index, and these refer to their parents in the same way, with -1 for none. Before painting,
 * Refresh updates group alphas and mask forms and rewrites changed graphics in place, and Assemble
 * rebuilds the batch if one of them no longer fits. Touches use the same lists but do not need the
 * batch.
 */
#include "engine/ui/canvas_content.h"

#include "engine/base/cached_cast.h"
#include "engine/base/failure.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/mask.h"
#include "engine/ui/screen_points.h"

namespace racer::engine {
namespace {

// Whether the object has a disabled canvas, which hides everything on it, or a canvas that is drawn
// separately.
bool IsHiddenOrDrawnSeparately(const SceneObject& object) {
  for (Component* component : object.GetAllComponents()) {
    const auto* canvas = CachedCast<Canvas>(component);
    if (canvas) return !canvas->IsEnabled() || canvas->OverridesOrder();
  }
  return false;
}

// Whether the matrix scales to zero, as for windows that start to pop up.
bool IsFlat(const Matrix4& matrix) {
  // The first two columns show where the x and y axes go; if one of them is zero, the graphic has
  // no area.
  return Vector3(matrix[0]) == Vector3(0) || Vector3(matrix[1]) == Vector3(0);
}

}  // namespace

void CanvasContent::Collect() {
  if (version == GetVersion()) return;
  version = GetVersion();
  // The new items have no slices yet, so nothing can be replaced in the old batch.
  isAssembled = false;
  items.clear();
  groups.clear();
  masks.clear();
  int group = -1, mask = -1;
  CollectAbove(canvas.GetObject().GetParent(), group, mask);
  CollectBelow(canvas.GetObject(), group, mask);
}

// Adds the groups and masks above the canvas, because they also apply to its content.
void CanvasContent::CollectAbove(const SceneObject* object, int& group, int& mask) {
  if (!object) return;
  // Goes to the outermost ancestor first, so that parents come before their children in the lists.
  CollectAbove(object->GetParent(), group, mask);
  group = AddGroups(*object, group);
  mask = AddMasks(*object, mask);
}

// Takes the indices by value, so what one branch adds does not reach its siblings. The object's
// own groups are added before its graphics and therefore apply to them.
void CanvasContent::CollectBelow(const SceneObject& object, int group, int mask) {
  group = AddGroups(object, group);
  for (Component* component : object.GetAllComponents()) {
    auto* graphic = component->IsActiveAndEnabled() ? CachedCast<Graphic>(component) : nullptr;
    if (graphic) items.push_back({.graphic = graphic, .group = group, .mask = mask});
  }
  // A mask does not clip the graphics on its own object.
  mask = AddMasks(object, mask);
  for (const SceneObject* child : object.GetChildren()) {
    if (child->IsActive() && !IsHiddenOrDrawnSeparately(*child)) CollectBelow(*child, group, mask);
  }
}

int CanvasContent::AddGroups(const SceneObject& object, int parent) {
  for (Component* component : object.GetAllComponents()) {
    const auto* group = CachedCast<CanvasGroup>(component);
    if (!group || !group->IsEnabled()) continue;
    groups.push_back({group, parent});
    // The next group on the same object becomes a child of this one, so their effects combine.
    parent = static_cast<int>(groups.size() - 1);
  }
  return parent;
}

int CanvasContent::AddMasks(const SceneObject& object, int parent) {
  for (Component* component : object.GetAllComponents()) {
    const auto* mask = CachedCast<Mask>(component);
    if (!mask || !mask->IsEnabled()) continue;
    masks.push_back({mask, parent});
    parent = static_cast<int>(masks.size() - 1);
  }
  return parent;
}

void CanvasContent::RefreshGroups() {
  for (Group& group : groups) {
    // A parent has a lower index than its children, so its product is already complete here. Two
    // nested groups of 0.5 give 0.25.
    group.alpha =
        Clamp01(group.group->GetAlpha()) * (group.parent < 0 ? 1 : groups[group.parent].alpha);
  }
}

void CanvasContent::RefreshMasks() {
  maskForms.clear();
  for (const MaskNode& node : masks) {
    const RectTransform& rect = node.mask->GetRect();
    // Leads from canvas units to the mask's local units. The rows below keep the factors of x and
    // y and the offset from the mask's center: for an unscaled mask centered 100 to the right, the
    // x row is 1, 0, -100, and a point at 150 lands at 50.
    const Matrix4 m = glm::inverse(rect.GetMatrix()) * canvas.GetTransform().GetMatrix();
    const Vector2 center = rect.GetLocalRect().Center();
    maskForms.push_back({node.parent,
                         {m[0].x, m[1].x, m[3].x - center.x},
                         {m[0].y, m[1].y, m[3].y - center.y},
                         rect.GetSize() / 2.0f,
                         node.mask->GetRoundness()});
  }
}

CanvasContent::Look CanvasContent::GetLook(const Item& item) const {
  Look look;
  if (const Material* material = item.graphic->GetMaterial().Get()) {
    look = {material->color, material->greyscale, material->whiteness,
            material->blend == Blend::Additive};
  }
  if (item.group >= 0) look.tint.a *= groups[item.group].alpha;
  // With an alpha of zero, a flat graphic is treated like a transparent one and stays out of the
  // batch.
  if (IsFlat(item.graphic->GetTransform().GetMatrix())) look.tint.a = 0;
  return look;
}

GraphicBatch::Placing CanvasContent::GetPlacing(const Item& item) const {
  return {toCanvas * item.graphic->GetTransform().GetMatrix(),
          item.look.tint,
          item.look.greyscale,
          item.look.whiteness,
          item.look.isAdditive,
          item.mask};
}

bool CanvasContent::RedrawIfStale(Graphic& graphic) {
  const Rect area = graphic.GetRect().GetLocalRect();
  if (!graphic.isStale && area == graphic.drawnArea) return false;
  graphic.drawnArea = area;
  // Cleared before drawing, so that a Redraw from inside Draw is kept for the next refresh.
  graphic.isStale = false;
  graphic.mesh.Clear();
  Guard("drawing a graphic", [&] { graphic.Draw(graphic.mesh); });
  return true;
}

// Updates a graphic in the batch. Returns false if the batch must be assembled again.
bool CanvasContent::RefreshItem(Item& item) {
  const Look look = GetLook(item);
  // A graphic that appears or vanishes changes which vertices the batch holds, so replacing a
  // slice is not enough.
  const bool isShown = look.tint.a > 0, fits = isAssembled && isShown == item.look.tint.a > 0;
  if (!isShown) {
    // Leaves the mesh unchanged until the graphic becomes visible.
    item.look = look;
    return fits;
  }
  const std::uint32_t moved = item.graphic->GetTransform().GetVersion();
  const bool hasMoved = moved != item.transformVersion;
  // The area is compared only after a move or a Redraw, which spares resting graphics the work.
  const bool isRedrawn = (hasMoved || item.graphic->isStale) && RedrawIfStale(*item.graphic);
  if (!isRedrawn && !hasMoved && look == item.look) return true;
  item.transformVersion = moved;
  item.look = look;
  // If fits is false, the slice may belong to an earlier batch and must not be written.
  return fits && batch.Replace(item.slice, item.graphic->mesh, GetPlacing(item));
}

void CanvasContent::Refresh() {
  Collect();
  if (batch.HasLostTexture()) {
    // Drawing again lets the graphics enter their current textures in place of the lost ones.
    for (const Item& item : items) item.graphic->isStale = true;
    isAssembled = false;
  }
  RefreshGroups();
  RefreshMasks();
  // Must be set before the items are refreshed, since GetPlacing uses it.
  toCanvas = glm::inverse(canvas.GetTransform().GetMatrix());
  bool fits = isAssembled;
  for (Item& item : items) {
    // Goes on after a misfit, because Assemble relies on up-to-date meshes and looks of the
    // visible items.
    if (!RefreshItem(item)) fits = false;
  }
  if (!fits) Assemble();
}

// Adds the visible items in list order, which is the drawing order. A skipped item keeps its old
// slice, but RefreshItem asks for a new assembly when the item is shown again.
void CanvasContent::Assemble() {
  batch.Clear();
  for (Item& item : items) {
    // Skips graphics that are completely transparent.
    if (item.look.tint.a <= 0) continue;
    item.slice = batch.Add(item.graphic->mesh, GetPlacing(item), maskForms);
  }
  isAssembled = true;
}

void CanvasContent::Paint(const Camera& camera) {
  Refresh();
  batch.Draw(camera.GetProjection() * camera.GetView() * canvas.GetTransform().GetMatrix(),
             maskForms);
}

bool CanvasContent::IsTouchable(const Item& item, const Ray& ray) const {
  const Graphic& graphic = *item.graphic;
  if (!graphic.catchesTouches) return false;
  const std::optional<Vector2> point = IntersectRect(graphic.GetRect(), ray);
  if (!point || !graphic.GetRect().GetLocalRect().Contains(*point) || !graphic.IsHit(*point)) {
    return false;
  }
  // One group that lets touches through is enough, even if the groups around or inside it block
  // them.
  for (int i = item.group; i >= 0; i = groups[i].parent) {
    if (!groups[i].group->blocksTouches) return false;
  }
  for (int i = item.mask; i >= 0; i = masks[i].parent) {
    // Intersects the ray again, since a mask can lie in another plane than the graphic.
    const std::optional<Vector2> place = IntersectRect(masks[i].mask->GetRect(), ray);
    if (!place || !masks[i].mask->Contains(*place)) return false;
  }
  return true;
}

void CanvasContent::FindTouched(const Ray& ray, std::vector<SceneObject*>& found) {
  Collect();
  // What is drawn last lies on top. An object with two graphics can be appended twice.
  for (auto item = items.rbegin(); item != items.rend(); ++item) {
    if (IsTouchable(*item, ray)) found.push_back(&item->graphic->GetObject());
  }
}

}  // namespace racer::engine
