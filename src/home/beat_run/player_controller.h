#pragma once

#include "engine/scene/transform.h"

namespace racer::roster {
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::home {

// Moves the runner of the beat run: forward with the music, and to the sides with the player's
// finger. Attached to the athlete only during a run.
class PlayerController : public engine::Component {
 public:
  void Setup(roster::SoldierRunBase& runner);
  // Called when the runner touches a beat.
  void Hit();
  engine::Transform& GetHeadTop() const;

  void OnFixedUpdate() override;
  void OnUpdate() override;

 private:
  enum class PlayerState { Idle = 0, Run = 1, Hit = 2 };
  static constexpr float dragSensitivity = 0.03f;  // units per pixel

  float GetDistanceInStep() const;
  void Steer();
  void FollowMusic();
  void Move();
  void Animate();

  engine::Ref<roster::SoldierRunBase> runBase;
  engine::Vector3 targetPosition{0};
  float moveSpeed = 0;
  bool isDragging = false;
  int finger = -1;              // ID of the finger that steers
  float dragStartPosition = 0;  // pixels from the left
  PlayerState state = PlayerState::Idle;
  float changeAnimCd = 0;  // seconds since the last touched beat

  BOOST_DESCRIBE_CLASS(PlayerController, (Component), (), (), ())
};

}  // namespace racer::home
