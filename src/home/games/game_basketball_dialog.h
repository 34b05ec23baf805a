#pragma once

#include "engine/physics/contacts.h"
#include "engine/physics/rigid_body.h"
#include "home/games/hub_game_dialog.h"

namespace racer::engine {
class ParticleSystem;
}

namespace racer::home {

class GameBasketballDialog;

// The basketball court. The hoop slides along the wall.
class BasketballScene : public roster::GameBaseScene {
 public:
  engine::Ref<engine::SceneObject> basketball;  // the board with its hoop
  engine::Ref<engine::ParticleSystem> effect;   // shown for a basket

 private:
  BOOST_DESCRIBE_CLASS(BasketballScene, (GameBaseScene), (basketball, effect), (), ())
};

// A ball, first in hand and then in flight. It identifies what it touches by name: the hoop is
// "Basketball", the trigger below it "basket", and the one for missed balls "drop".
class Basketball : public engine::Component, public engine::ContactListener {
 public:
  engine::Ref<GameBasketballDialog> dialog;

  void Throw(float force);
  void OnFixedUpdate() override;
  void OnCollisionEnter(const engine::Contact& contact) override;
  void OnTriggerEnter(const engine::Contact& contact) override;

 private:
  static constexpr int perfectMinCollNum = 1;  // with fewer touches, a basket is perfect
  // Speeds up the ball without changing its arc. A slower ball would be in the air for so long that
  // players could not predict where the hoop will be.
  static constexpr float FlightSpeed = 1.7f;
  void PullDown();

  engine::Ref<engine::RigidBody> rigidbodyCom;
  bool isCollision = false;  // has scored or dropped
  int collNum = 0;           // touches of the hoop

  BOOST_DESCRIBE_CLASS(Basketball, (Component), (), (), (rigidbodyCom))
};

// The basketball game. The hoop gets faster with each basket in a row.
class GameBasketballDialog : public HubGameDialog {
 public:
  void Show() override;
  void OnDestroyed() override;

  void OnBasket(engine::Vector3 ball, bool perfect);
  void OnDrop();

 protected:
  void UpdateGame() override;

 private:
  static constexpr float boardInitSpeed = 0.5f, boardAddSpeed = 0.25f, boardMaxSpeed = 1.5f;
  static constexpr float ballCreateInterval = 1.5f, normForce = 7.7f, maxAbsDis = 1.2f;

  void CreateBall();
  void MoveBoard();
  void SetBoardSpeed();
  void Throw();

  engine::Ref<engine::SceneObject> basketballScenePreb, BasketballPreb;
  engine::Ref<BasketballScene> basketballScene;
  float boardSpeed = boardInitSpeed;  // to the right when positive
  int scoreCount = 0;                 // baskets in a row
  engine::Ref<Basketball> ball;       // in hand; null after a throw
  engine::Tween genBall;

  BOOST_DESCRIBE_CLASS(GameBasketballDialog, (HubGameDialog), (), (),
                       (basketballScenePreb, BasketballPreb))
};

}  // namespace racer::home
