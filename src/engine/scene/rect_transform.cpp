/*
 * Works out the size and position of interface rectangles from anchors, pivot, sizeDelta and
 * anchoredPosition. Sizes are computed on demand, walking up the parents where anchors are
 * stretched, while the setters store values and call Invalidate. RefreshPlacement turns
 * anchoredPosition into the local position and AcceptLocalPosition does the reverse; both go
 * through AnchorReference, so they agree. Place parses a short text and applies it through the
 * same setters.
 */
#include "engine/scene/rect_transform.h"

#include <array>

#include "engine/data/split_words.h"

namespace racer::engine {

RACER_COMPONENT(RectTransform);

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  anchorMin = min;
  anchorMax = max;
  Invalidate();
}

void RectTransform::SetPivot(Vector2 value) {
  pivot = value;
  Invalidate();
}

void RectTransform::SetAnchoredPosition(Vector2 value) {
  if (value == anchoredPosition) return;
  anchoredPosition = value;
  Invalidate();
}

void RectTransform::SetSizeDelta(Vector2 value) {
  if (value == sizeDelta) return;
  sizeDelta = value;
  Invalidate();
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
  // The size goes first, because the position is computed from the new sizeDelta. With pivot 0.5,
  // offsets 10 and -30 give sizeDelta -40 and position 10 - 20 = -10.
  SetSizeDelta(max - min);
  SetAnchoredPosition(min + sizeDelta * pivot);
}

Vector2 RectTransform::GetParentSize() const {
  const SceneObject* parent = GetObject().GetParent();
  const RectTransform* parentRect = parent ? parent->GetRect() : nullptr;
  return parentRect ? parentRect->GetSize() : Vector2(0);
}

Vector2 RectTransform::GetSize() const {
  // Equal anchors need no walk up the parents. With anchors 0 and 1, a parent 1000 wide and
  // sizeDelta -40, the width is 960.
  return anchorMin == anchorMax ? sizeDelta : GetParentSize() * (anchorMax - anchorMin) + sizeDelta;
}

void RectTransform::SetSize(Vector2 value) {
  SetSizeDelta(anchorMin == anchorMax ? value : value - GetParentSize() * (anchorMax - anchorMin));
}

Rect RectTransform::GetLocalRect() const {
  const Vector2 size = GetSize();
  return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
}

// Position of the pivot in the parent's space when anchoredPosition is zero.
Vector2 RectTransform::AnchorReference() const {
  const SceneObject* parent = GetObject().GetParent();
  const RectTransform* parentRect = parent ? parent->GetRect() : nullptr;
  if (!parentRect) return Vector2(0);
  // On a stretched axis, the pivot picks the point between the anchors. With both anchors at 0, a
  // parent 1000 wide with pivot 0.5 gives 1000 * (0 - 0.5) = -500.
  const Vector2 anchor = anchorMin + (anchorMax - anchorMin) * pivot;
  return parentRect->GetSize() * (anchor - parentRect->pivot);
}

void RectTransform::RefreshPlacement() const {
  const Vector2 place = AnchorReference() + anchoredPosition;
  // Leaves z alone, since the anchors only determine x and y.
  localPosition.x = place.x;
  localPosition.y = place.y;
}

void RectTransform::AcceptLocalPosition(Vector3 value) {
  anchoredPosition = Vector2(value) - AnchorReference();
  localPosition = value;
}

namespace {

struct Edge {
  std::string_view name;
  Vector2 min, max;
};
constexpr float Half = 0.5f;
const std::array<Edge, 13> edges = {{
    {"center", {Half, Half}, {Half, Half}},
    {"left", {0, Half}, {0, Half}},
    {"right", {1, Half}, {1, Half}},
    {"top", {Half, 1}, {Half, 1}},
    {"bottom", {Half, 0}, {Half, 0}},
    {"top-left", {0, 1}, {0, 1}},
    {"top-right", {1, 1}, {1, 1}},
    {"bottom-left", {0, 0}, {0, 0}},
    {"bottom-right", {1, 0}, {1, 0}},
    {"top-stretch", {0, 1}, {1, 1}},
    {"bottom-stretch", {0, 0}, {1, 0}},
    {"left-stretch", {0, 0}, {0, 1}},
    {"right-stretch", {1, 0}, {1, 1}},
}};

// Parses "880x180". If the edge is stretched along one axis, also parses a single number, which is
// the size along the other axis.
bool ParseSize(std::string_view text, const Edge& edge, Vector2& size) {
  const std::size_t cross = text.find('x');
  if (cross != std::string_view::npos) {
    return ParseText(text.substr(0, cross), size.x) && ParseText(text.substr(cross + 1), size.y);
  }
  // The stretched axis keeps 0, which means as long as the parent: "top-stretch 120" gives (0,
  // 120).
  size = Vector2(0);
  if (edge.min.x != edge.max.x) return ParseText(text, size.y);
  if (edge.min.y != edge.max.y) return ParseText(text, size.x);
  return false;
}

}  // namespace

// Parses all words before calling the first setter, so malformed text leaves the rectangle
// unchanged.
bool RectTransform::Place(std::string_view text) {
  const std::vector<std::string_view> words = SplitWords(text);
  if (words.empty()) return false;
  if (words[0] == "stretch") {
    Vector4 margin(0);  // left, top, right, bottom
    if (words.size() > 2 || (words.size() == 2 && !ParseText(words[1], margin))) return false;
    SetAnchors(Vector2(0), Vector2(1));
    SetPivot(Vector2(0.5f));
    // Margins count inward, so right and top are negated: "stretch 8,16,8,0" gives the offsets (8,
    // 0) and (-8, -16).
    SetOffsets({margin.x, margin.w}, {-margin.z, -margin.y});
    return true;
  }
  const auto edge = std::ranges::find_if(
      edges, [&](const Edge& candidate) { return candidate.name == words[0]; });
  Vector2 size, position(0);
  if (edge == edges.end() || words.size() < 2 || !ParseSize(words[1], *edge, size)) return false;
  // The default pivot lies midway between the anchors, at (0.5, 1) for "top-stretch". A pivot=
  // word replaces it.
  Vector2 newPivot = (edge->min + edge->max) * 0.5f;
  for (std::size_t i = 2; i < words.size(); ++i) {
    const std::string_view word = words[i];
    const bool isGood = word.starts_with("x=") ? ParseText(word.substr(2), position.x)
                        : word.starts_with("y=")
                            ? ParseText(word.substr(2), position.y)
                            : word.starts_with("pivot=") && ParseText(word.substr(6), newPivot);
    if (!isGood) return false;
  }
  SetAnchors(edge->min, edge->max);
  SetPivot(newPivot);
  SetSizeDelta(size);
  SetAnchoredPosition(position);
  return true;
}

}  // namespace racer::engine
