/*
 * Turns changed sizes into new rectangles, once per frame or on request. Marks come from
 * MarkLayout and from rules whose HasChanged returns true. LayOutChanges climbs from the marks to
 * their outermost groups and runs a Rebuild for the roots that remain. A Rebuild measures from the
 * bottom up and applies rules from the top down, widths before heights. Remember then stores the
 * outcome for the next HasChanged.
 */
#include "engine/ui/layout.h"

#include "engine/base/cached_cast.h"
#include "engine/base/failure.h"
#include "engine/ui/fitters.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/layout_system.h"

namespace racer::engine {
namespace {

bool IgnoresLayout(const SceneObject& object) {
  for (Component* component : object.GetAllComponents()) {
    const auto* element = CachedCast<LayoutElement>(component);
    if (element && element->IsEnabled() && element->IgnoresLayout()) return true;
  }
  return false;
}

// HasChanged, Remember and GetLayoutChildren share this test. If they differed, a group could see
// a change in every frame.
bool IsLaidOut(const SceneObject& child) {
  return child.IsActive() && child.GetRect() && !IgnoresLayout(child);
}

LayoutGroup* FindGroup(const SceneObject& object) {
  for (Component* component : object.GetAllComponents()) {
    auto* group = CachedCast<LayoutGroup>(component);
    if (group && group->IsEnabled()) return group;
  }
  return nullptr;
}

// Lays out a rectangle and everything below it. Collects the size sources and layout rules, parents
// first.
class Rebuild {
 public:
  explicit Rebuild(RectTransform& root) { Collect(root.GetObject()); }

  // Widths are finished for the whole tree before heights are measured, so a source can derive its
  // height from its final width. Measuring walks the parents-first list backwards because a group
  // adds up its children's sizes. Applying walks forwards because a child's rule works within the
  // size its parent has just set.
  void Run() {
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
      for (auto source = sources.rbegin(); source != sources.rend(); ++source) {
        (*source)->Measure(axis);
      }
      for (LayoutRule* rule : rules) rule->Apply(axis);
    }
    // Waits for both axes, so that the stored sizes are final and HasChanged doesn't take the
    // layout's own work for a change.
    for (LayoutRule* rule : rules) rule->Remember();
  }

 private:
  void Collect(const SceneObject& object) {
    // Marks where this object's entries begin, so that the partitions below leave those of its
    // ancestors alone. These are indices because push_back can invalidate iterators.
    const auto firstSource = static_cast<std::ptrdiff_t>(sources.size());
    const auto firstRule = static_cast<std::ptrdiff_t>(rules.size());
    for (Component* component : object.GetAllComponents()) {
      if (!component->IsEnabled()) continue;
      if (auto* source = CachedCast<SizeSource>(component)) sources.push_back(source);
      if (auto* rule = CachedCast<LayoutRule>(component)) rules.push_back(rule);
    }
    // Puts SizeToContent first. It must be measured last, and sources are measured in reverse
    // order. Puts rules for the object's own size before groups, because groups place children
    // within that size.
    std::stable_partition(sources.begin() + firstSource, sources.end(),
                          [](SizeSource* source) { return CachedCast<SizeToContent>(source); });
    std::stable_partition(rules.begin() + firstRule, rules.end(),
                          [](LayoutRule* rule) { return !CachedCast<LayoutGroup>(rule); });
    for (const SceneObject* child : object.GetChildren()) {
      if (child->IsActive() && child->GetRect()) Collect(*child);
    }
  }

  std::vector<SizeSource*> sources;
  std::vector<LayoutRule*> rules;
};

// Returns the outermost group that the rectangle's size can affect, or the rectangle itself.
RectTransform& FindRoot(RectTransform& rect) {
  // Climbs only through an unbroken chain of groups. For a text in a row in a column, the root is
  // the column. A parent without an enabled group ends the climb, even if there is a group above
  // it.
  RectTransform* root = &rect;
  while (const SceneObject* parent = root->GetObject().GetParent()) {
    if (!parent->GetRect() || !FindGroup(*parent)) break;
    root = parent->GetRect();
  }
  return *root;
}

// Whether a LayoutRule on the object, or a group on its parent, depends on its preferred size.
bool AffectsLayout(const RectTransform& rect) {
  const SceneObject& object = rect.GetObject();
  if (object.GetParent() && FindGroup(*object.GetParent())) return true;
  const auto& components = object.GetAllComponents();
  return std::ranges::any_of(components, [](Component* component) {
    return component->IsEnabled() && CachedCast<LayoutRule>(component);
  });
}

// Returns the rectangles to lay out, so that each marked rectangle is updated exactly once.
std::vector<Ref<RectTransform>> FindRoots(const std::vector<Ref<RectTransform>>& marked) {
  std::unordered_set<RectTransform*> found;
  for (const auto& rect : marked) {
    if (rect && rect->GetObject().IsActiveInHierarchy()) found.insert(&FindRoot(*rect));
  }
  std::vector<Ref<RectTransform>> roots;
  for (RectTransform* root : found) {
    // Searches the ancestors for another root. One without a rectangle yields null, which the set
    // never holds, so the search goes on.
    const SceneObject* above = root->GetObject().GetParent();
    while (above && !found.contains(above->GetRect())) above = above->GetParent();
    if (!above) roots.push_back(root);
  }
  return roots;
}

// Chooses among the values of several sources. The highest priority wins, then the larger value.
struct Answer {
  float value = -1;
  int priority = -1;
  void Offer(float offered, int offeredPriority) {
    // An unset value never wins, whatever its priority. Offers of 50 and 80 at priority 0 give 80,
    // then 30 at priority 1 replaces it, and a later 200 at priority 0 is refused.
    if (offered < 0 || offeredPriority < priority) return;
    value = offeredPriority > priority ? offered : std::max(value, offered);
    priority = offeredPriority;
  }
};

}  // namespace

WantedSize GetLayoutSize(const RectTransform& rect, Axis axis) {
  // Decided separately, so the minimum may come from one component and the preferred size from
  // another.
  Answer min, preferred, flexible;
  for (Component* component : rect.GetObject().GetAllComponents()) {
    const auto* source = component->IsEnabled() ? CachedCast<SizeSource>(component) : nullptr;
    if (!source) continue;
    const int priority = source->GetLayoutPriority();
    if (priority < 0) continue;
    const WantedSize size = source->GetWantedSize(axis);
    min.Offer(size.min, priority);
    preferred.Offer(size.preferred, priority);
    flexible.Offer(size.flexible, priority);
  }
  // A minimum of 120 with a preferred size of 80 gives 120 for both.
  const float least = std::max(min.value, 0.0f);
  return {least, std::max(preferred.value, least), std::max(flexible.value, 0.0f)};
}

RACER_SYSTEM(LayoutSystem);

void LayoutSystem::Mark(const RectTransform& rect) {
  // Absorbs a series of setters on one rectangle. Other duplicates may stay, since FindRoots
  // merges them.
  if (marks.empty() || marks.back() != &rect) marks.push_back(const_cast<RectTransform*>(&rect));
}

void LayoutSystem::LayOutChanges() {
  for (const LayoutRule* rule : rules) {
    if (rule->HasChanged()) Mark(rule->GetRect());
  }
  std::erase_if(marks, [](const auto& rect) { return !rect || !AffectsLayout(*rect); });
  if (marks.empty()) return;
  // Empties the list first, so marks made during a layout are kept for the next call.
  for (const auto& root : FindRoots(std::exchange(marks, {}))) {
    if (root) Guard("layout", [&] { Rebuild(*root).Run(); });
  }
}

// Starts at the rectangle itself, not at FindRoot, so the groups around it aren't updated.
void RebuildLayout(RectTransform& rect) { Rebuild(rect).Run(); }

void MarkLayout(const RectTransform& rect) {
  if (LayoutSystem::Exists()) LayoutSystem::Instance().Mark(rect);
}

void LayoutRule::OnEnabled() {
  // The system keeps a plain pointer and calls HasChanged on it, so OnDisabled must remove what
  // was added here.
  LayoutSystem::Instance().Add(*this);
  MarkLayout();
}

void LayoutRule::OnDisabled() {
  LayoutSystem::Instance().Remove(*this);
  MarkLayout();
}

// Compares the current children with the remembered ones in step, which reveals added, removed,
// reordered and resized children. Positions aren't compared, so moving a child doesn't cause a
// layout.
bool LayoutGroup::HasChanged() const {
  if (GetRect().GetSize() != seenSize) return true;
  auto seen = seenChildren.begin();
  for (const SceneObject* child : GetObject().GetChildren()) {
    if (!IsLaidOut(*child)) continue;
    if (seen == seenChildren.end()) return true;
    if (*seen++ != Seen{child->GetRect(), child->GetRect()->GetSize()}) return true;
  }
  return seen != seenChildren.end();
}

void LayoutGroup::Remember() {
  // HasChanged only compares the stored pointers and doesn't follow them, so an entry may outlive
  // its child.
  seenSize = GetRect().GetSize();
  seenChildren.clear();
  for (const SceneObject* child : GetObject().GetChildren()) {
    if (IsLaidOut(*child)) seenChildren.push_back({child->GetRect(), child->GetRect()->GetSize()});
  }
}

std::vector<RectTransform*> LayoutGroup::GetLayoutChildren() const {
  std::vector<RectTransform*> children;
  for (const SceneObject* child : GetObject().GetChildren()) {
    if (IsLaidOut(*child)) children.push_back(child->GetRect());
  }
  return children;
}

void LayoutGroup::PlaceChild(RectTransform& child, Axis axis, float offset, float size) {
  const int i = static_cast<int>(axis);
  Vector2 anchorMin = child.GetAnchorMin(), anchorMax = child.GetAnchorMax();
  Vector2 extent = child.GetSizeDelta(), place = child.GetAnchoredPosition();
  const float pivot = child.GetPivot()[i];
  // Ties the child to the group's left or upper edge. Only this axis changes; the other keeps its
  // values.
  anchorMin[i] = anchorMax[i] = axis == Axis::Horizontal ? 0.0f : 1.0f;
  extent[i] = size;
  // Positions refer to the pivot, and y points up. With offset 10, size 40 and pivot 0.5, x
  // becomes 10 + 20 = 30 and y becomes -10 - 20 = -30.
  place[i] = axis == Axis::Horizontal ? offset + size * pivot : -offset - size * (1 - pivot);
  if (anchorMin != child.GetAnchorMin() || anchorMax != child.GetAnchorMax()) {
    child.SetAnchors(anchorMin, anchorMax);
  }
  child.SetSizeDelta(extent);
  child.SetAnchoredPosition(place);
}

}  // namespace racer::engine
