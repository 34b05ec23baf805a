#pragma once

#include <span>
#include <vector>

#include "engine/render/mesh.h"

namespace racer::engine {
class Collider;
class Transform;
}  // namespace racer::engine

// Interfaces of touchable things in the living room. The component that implements them is on the
// object with the collider.
namespace racer::ui {

// Reacts to taps.
class IHubInteract {
 public:
  virtual ~IHubInteract() = default;
  virtual void OnClickInteract() = 0;
};

// A part, such as a sign, whose taps count for its parent object.
class IHubInteractSub {
 public:
  virtual ~IHubInteractSub() = default;
};

// Is selected by the first tap and reacts to further taps.
class IHubInteractSelect {
 public:
  virtual ~IHubInteractSelect() = default;
  virtual void EnterSelect() = 0;
  virtual void ExitSelect() = 0;
};

// Can be dragged after it has been selected.
class IHubInteractDrag : public IHubInteractSelect {
 public:
  virtual void OnDragStart() = 0;
  virtual void OnDragging() = 0;
  virtual void OnDragEnd() = 0;
  virtual engine::Bounds CalBounds() const = 0;
  // The colliders that it overlaps now. Valid until the next call.
  virtual std::span<engine::Collider* const> OverlappingObjects() = 0;
};

// An addition of a feature to a piece of furniture, such as the gift boxes. Called when the player
// uses that furniture at home.
class IHubControl {
 public:
  virtual ~IHubControl() = default;
  virtual void OnClick() = 0;
};

}  // namespace racer::ui
