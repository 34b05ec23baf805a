#pragma once

#include "engine/effects/sprite_renderer.h"
#include "race/effects/towards_camera.h"

namespace racer::race {

// Everything that floats over an athlete's head. Shrinks to nothing while it has no room.
class HeadLabel : public TowardsCamera {
 public:
  // The area that the label covers on the screen in pixels, even while it is hidden. Empty if there
  // is nothing to show.
  engine::Rect GetArea(const engine::Camera& camera) const;
  bool HasRoom() const { return hasRoom; }
  void SetHasRoom(bool value) { hasRoom = value; }
  // Hides the label at once, until it has room.
  void Hide() { shown = 0, hasRoom = false; }

  void OnLateUpdate() override;

 private:
  std::vector<engine::Ref<engine::SpriteRenderer>> plates;  // the backgrounds of the label's parts
  bool hasRoom = true;
  float shown = 1;

  BOOST_DESCRIBE_CLASS(HeadLabel, (TowardsCamera), (), (), (plates))
};

// Hides the farther of two overlapping labels. Never hides the label of the tracked athlete. An
// athlete that falls onto the track gets its label back when it lands.
class HeadLabels : public engine::Component {
 public:
  static constexpr int executionOrder = TowardsCamera::executionOrder + 1;
  void OnLateUpdate() override;

 private:
  struct Entry {
    HeadLabel* label;
    engine::Rect area;
    float distance;  // to the camera
  };
  std::vector<Entry> entries;  // of this frame, the nearest first

  BOOST_DESCRIBE_CLASS(HeadLabels, (Component), (), (), ())
};

}  // namespace racer::race
