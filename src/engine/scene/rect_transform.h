#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

// The position and size of an interface element within its parent's rectangle. The anchors are
// points of the parent, from 0 to 1. The size is the distance between the anchors plus sizeDelta.
// anchoredPosition is the position of the pivot relative to the anchors. Units are those of the
// reference canvas, with y up.
class RectTransform : public Transform {
 public:
  Vector2 GetAnchorMin() const { return anchorMin; }
  Vector2 GetAnchorMax() const { return anchorMax; }
  void SetAnchors(Vector2 min, Vector2 max);
  Vector2 GetPivot() const { return pivot; }
  void SetPivot(Vector2 value);
  Vector2 GetAnchoredPosition() const { return anchoredPosition; }
  void SetAnchoredPosition(Vector2 value);
  void SetAnchoredX(float value) { SetAnchoredPosition({value, anchoredPosition.y}); }
  void SetAnchoredY(float value) { SetAnchoredPosition({anchoredPosition.x, value}); }
  Vector2 GetSizeDelta() const { return sizeDelta; }
  void SetSizeDelta(Vector2 value);
  // Distance from anchorMin to the lower-left corner, and from anchorMax to the upper-right one.
  Vector2 GetOffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
  Vector2 GetOffsetMax() const { return anchoredPosition + sizeDelta * (Vector2(1) - pivot); }
  void SetOffsets(Vector2 min, Vector2 max);

  Vector2 GetSize() const;
  float GetWidth() const { return GetSize().x; }
  float GetHeight() const { return GetSize().y; }
  // Changes sizeDelta so that the rectangle gets this size, whatever the anchors are.
  void SetSize(Vector2 value);
  void SetWidth(float value) { SetSize({value, GetHeight()}); }
  void SetHeight(float value) { SetSize({GetWidth(), value}); }
  // Returns the rectangle relative to the pivot, in local units.
  Rect GetLocalRect() const;

  // Sets anchors, pivot, size and position from the short form that templates use:
  //   "stretch"                 fills the parent
  //   "stretch 32"              leaves 32 free on each side
  //   "stretch 8,16,8,0"        leaves free: left, top, right, bottom
  //   "center 880x180"          size; anchor and pivot in the middle
  //   "top 880x180 y=-420"      anchor and pivot at that edge or corner: left, bottom-right, …
  //   "top-stretch 120 y=-80"   as wide as the parent; also bottom-, left- and right-stretch
  // All but "stretch" can have x=, y= and pivot=0.5,0. Returns false if the text is malformed.
  bool Place(std::string_view text);

 private:
  friend class SceneObject;
  friend class SceneCopy;

  Vector2 GetParentSize() const;
  Vector2 AnchorReference() const;
  void RefreshPlacement() const override;
  void AcceptLocalPosition(Vector3 value) override;

  Vector2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f};
  Vector2 anchoredPosition{0}, sizeDelta{100};

  BOOST_DESCRIBE_CLASS(RectTransform, (Transform), (), (),
                       (anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta))
};

}  // namespace racer::engine
