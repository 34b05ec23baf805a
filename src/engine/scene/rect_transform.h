#pragma once

#include "engine/scene/transform.h"

namespace racer::engine {

// The place of an interface element: a rectangle held by its parent's. The anchors are points of
// the parent from 0 to 1; the size is the distance between the anchors plus sizeDelta;
// anchoredPosition is where the pivot stands, seen from the anchors. Units are those of the
// reference canvas, y up.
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
  // The distance of the lower left corner from anchorMin, and of the upper right one from
  // anchorMax.
  Vector2 GetOffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
  Vector2 GetOffsetMax() const { return anchoredPosition + sizeDelta * (Vector2(1) - pivot); }
  void SetOffsets(Vector2 min, Vector2 max);

  Vector2 GetSize() const;
  float GetWidth() const { return GetSize().x; }
  float GetHeight() const { return GetSize().y; }
  // Changes sizeDelta so that the size comes out, whatever the anchors.
  void SetSize(Vector2 value);
  void SetWidth(float value) { SetSize({value, GetHeight()}); }
  void SetHeight(float value) { SetSize({GetWidth(), value}); }
  // Seen from the pivot, in local units.
  Rect GetLocalRect() const;

  // Sets anchors, pivot, size and position from the short form of templates:
  //   "stretch"                      fills the parent
  //   "stretch 32"                   … with 32 free on each side; "stretch 8,16,8,0": left, top,
  //   right, bottom "center 880x180"               size, pivot and anchor in the middle; also x=
  //   and y= offsets "top 880x180 y=-420"           left, right, top, bottom, top-left, … : anchor
  //   and pivot at that edge "top-stretch 120 y=-80"        as wide as the parent, 120 high; also
  //   bottom-, left- and right-stretch
  // followed by "pivot=0.5,0" where another pivot is wanted. False when the text is no such form.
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
