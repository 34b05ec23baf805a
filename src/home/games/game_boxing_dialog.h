#pragma once

#include "home/games/hub_game_dialog.h"

namespace racer::engine {
class ParticleSystem;
}

namespace racer::home {

class SandBag;
class SandBagCollider;

// The ring, with an athlete before the bag.
class BoxingScene : public roster::GameBaseScene {
 public:
  engine::Ref<SandBag> sandBag;
  engine::Ref<SandBagCollider> sandBagCollider;
  engine::Ref<engine::ParticleSystem> effect;  // of a hit

  // The athlete raises his fists, which the bag feels from now on.
  void PutUpFists();
  void OnDestroyed() override;

 private:
  engine::Ref<engine::SceneObject> fistPreb;
  std::vector<engine::Ref<engine::SceneObject>> fists;

  BOOST_DESCRIBE_CLASS(BoxingScene, (GameBaseScene), (sandBag, sandBagCollider, effect), (),
                       (fistPreb))
};

// Punches drive the bag away, the better the farther. When it comes back and nobody punches it, it
// hits the athlete.
class GameBoxingDialog : public HubGameDialog {
 public:
  void Show() override;

 protected:
  void UpdateGame() override;

 private:
  static constexpr float GreenDisStart = 0.99f, GreenDisEnd = 1.145f;  // to the bag, for a perfect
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
  int forceIndex = 0;       // of the bag's last swing
  int scoreForceIndex = 0;  // of the next punch
  // Seconds that are left: a punch is under way; the athlete is hit; he has just hit the bag.
  float boxingStayTime = 0, downStayTime = 0, addForceInterval = 0;
  bool boxingScoreFlag = false;  // this punch may still score

  BOOST_DESCRIBE_CLASS(GameBoxingDialog, (HubGameDialog), (), (), (boxingScenePreb))
};

}  // namespace racer::home
