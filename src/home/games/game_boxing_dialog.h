#pragma once

#include "home/games/hub_game_dialog.h"

namespace racer::engine {
class ParticleSystem;
}

namespace racer::home {

class SandBag;
class SandBagCollider;

// The boxing ring, with the athlete in front of the bag.
class BoxingScene : public roster::GameBaseScene {
 public:
  engine::Ref<SandBag> sandBag;
  engine::Ref<SandBagCollider> sandBagCollider;
  engine::Ref<engine::ParticleSystem> effect;  // shown for a hit

  // Starts the athlete's boxing pose and attaches the fists that can hit the bag.
  void StartBoxingPose();
  void OnDestroyed() override;

 private:
  engine::Ref<engine::SceneObject> fistPreb;
  std::vector<engine::Ref<engine::SceneObject>> fists;

  BOOST_DESCRIBE_CLASS(BoxingScene, (GameBaseScene), (sandBag, sandBagCollider, effect), (),
                       (fistPreb))
};

// The boxing game. Good punches drive the bag farther away. If it comes back and the player does
// not punch it, it hits the athlete.
class GameBoxingDialog : public HubGameDialog {
 public:
  void Show() override;

 protected:
  void UpdateGame() override;

 private:
  static constexpr float GreenDisStart = 0.99f, GreenDisEnd = 1.145f;  // range for a perfect hit
  static constexpr float BoxingStayTime = 0.5f, DownStayTime = 2, ImpactStayTime = 1;  // seconds
  static constexpr int KnockDownForceIndex = 4;
  static constexpr std::array<float, 9> Forces{600, 900, 1200, 1500, 1800, 2100, 2400, 3000, 3600};

  void Punch();
  void OnHit(engine::Vector3 fist);
  void Score(bool perfect);
  void UpdateForceIndex(float height);
  bool Checkcollider();
  static int ClampForceIndex(int index);

  engine::Ref<engine::SceneObject> boxingScenePreb;
  engine::Ref<BoxingScene> boxingScene;
  int forceIndex = 0;       // how high the bag has swung, as an index into Forces
  int scoreForceIndex = 0;  // the force of the last punch, as an index into Forces
  // Remaining seconds of a punch, of being knocked back, and of the time after a hit in which the
  // bag cannot hit the athlete.
  float boxingStayTime = 0, downStayTime = 0, addForceInterval = 0;
  bool boxingScoreFlag = false;  // whether this punch can still score

  BOOST_DESCRIBE_CLASS(GameBoxingDialog, (HubGameDialog), (), (), (boxingScenePreb))
};

}  // namespace racer::home
