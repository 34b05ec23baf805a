#pragma once

#include "engine/effects/sprite_renderer.h"
#include "race/effects/towards_camera.h"

namespace racer::race {

// All that floats over an athlete's head. It makes room for the labels before it.
class HeadLabel : public TowardsCamera {
 public:
  // Where it stands in the picture, in pixels and whether it shows now or not. Without size when it
  // has nothing to tell.
  engine::Rect GetArea(const engine::Camera& camera) const;
  bool HasRoom() const { return hasRoom; }
  void SetHasRoom(bool value) { hasRoom = value; }

  void OnLateUpdate() override;

 private:
  std::vector<engine::Ref<engine::SpriteRenderer>> plates;  // what its parts stand on
  bool hasRoom = true;
  float shown = 1;

  BOOST_DESCRIBE_CLASS(HeadLabel, (TowardsCamera), (), (), (plates))
};

// Of two labels that overlap the further one goes; that of the player's athlete always stays.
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
