#pragma once

#include <span>
#include <vector>

#include "engine/render/mesh.h"

namespace racer::engine {
class Collider;
class Transform;
}  // namespace racer::engine

// What things in the living room can do, as the finger sees them. Each is a component on the object
// that has the collider.
namespace racer::ui {

// Answers to taps.
class IHubInteract {
 public:
  virtual ~IHubInteract() = default;
  virtual void OnClickInteract() = 0;
};

// A part that stands for the thing above it, such as a sign.
class IHubInteractSub {
 public:
  virtual ~IHubInteractSub() = default;
};

// Is chosen by a first tap, and answers from the second one on.
class IHubInteractSelect {
 public:
  virtual ~IHubInteractSelect() = default;
  virtual void EnterSelect() = 0;
  virtual void ExitSelect() = 0;
};

// Can be carried about once it is chosen.
class IHubInteractDrag : public IHubInteractSelect {
 public:
  virtual void OnDragStart() = 0;
  virtual void OnDragging() = 0;
  virtual void OnDragEnd() = 0;
  virtual engine::Bounds CalBounds() const = 0;
  // What it stands in now; good until the next call.
  virtual std::span<engine::Collider* const> OverlappingObjects() = 0;
};

// What a feature puts on a piece of furniture, such as the gift boxes: it answers when the player
// uses that furniture at home.
class IHubControl {
 public:
  virtual ~IHubControl() = default;
  virtual void OnClick() = 0;
};

}  // namespace racer::ui
