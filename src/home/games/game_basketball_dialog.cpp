/*
 * Runs a game of throwing balls at a sliding hoop. Show builds the scene, CreateBall puts a ball
 * in hand, and UpdateGame moves the hoop and throws on a press. The ball then flies by physics and
 * reports its result once, through OnBasket or OnDrop. Both change scoreCount, from which
 * SetBoardSpeed derives the hoop's speed.
 */
#include "home/games/game_basketball_dialog.h"

#include "engine/effects/particle_system.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "home/games/hub_game_base_panel.h"
#include "roster/model/soldier_run_base.h"

namespace racer::home {

RACER_COMPONENT(BasketballScene);
RACER_COMPONENT(Basketball);
RACER_COMPONENT(GameBasketballDialog);

using engine::Tween;

void Basketball::Throw(float force) {
  static constexpr engine::Vector3 Direction{0, 0.9219821f, -0.3872325f};
  constexpr float Life = 5;
  rigidbodyCom->SetIsKinematic(false);
  rigidbodyCom->AddImpulse(force * FlightSpeed * Direction);
  PullDown();
  // The ball goes 5 seconds after the throw, whatever it has hit by then.
  engine::DelayedCall(*this, Life, [this] { engine::Destroy(&GetObject()); });
}

void Basketball::OnFixedUpdate() {
  // A ball in hand is kinematic and must not be pulled down.
  if (!rigidbodyCom->IsKinematic()) PullDown();
}

void Basketball::PullDown() {
  constexpr engine::Vector3 Weight{0, -9.81f, 0};
  // A ball thrown 1.7 times as fast needs 1.7 * 1.7 = 2.89 times the gravity to keep its arc.
  // Normal gravity is one part of that, so only 1.89 is added here.
  rigidbodyCom->AddForce((FlightSpeed * FlightSpeed - 1) * Weight);
}

void Basketball::OnCollisionEnter(const engine::Contact& contact) {
  if (contact.GetOtherObject().GetName() == "Basketball") ++collNum;
}

void Basketball::OnTriggerEnter(const engine::Contact& contact) {
  const std::string& name = contact.GetOtherObject().GetName();
  // Only the first trigger counts, so a ball that falls through the basket and then reaches the
  // drop trigger does not end the row.
  if (isCollision || !dialog || (name != "basket" && name != "drop")) return;
  isCollision = true;
  if (name == "drop") return dialog->OnDrop();
  dialog->OnBasket(GetTransform().GetPosition(), collNum < perfectMinCollNum);
}

void GameBasketballDialog::Show() {
  HubGameDialog::Show();
  basketballScene = MakeStage<BasketballScene>(*basketballScenePreb);
  // The ball hangs on the athlete's content, so it is made in the callback. Until then ball is
  // null and a press throws nothing.
  basketballScene->CreateAnimal(dialogContext.AthId, [this] { CreateBall(); });
  Ready();
}

void GameBasketballDialog::CreateBall() {
  static constexpr engine::Vector3 OverHead{0, 1.796f, 0};
  ball = engine::Instantiate(*BasketballPreb, &basketballScene->GetAnimalContent())
             .GetComponent<Basketball>();
  ball->GetTransform().SetLocalPosition(OverHead);
  ball->dialog = this;
}

void GameBasketballDialog::UpdateGame() {
  MoveBoard();
  if (engine::Input::WasPressed()) Throw();
}

void GameBasketballDialog::MoveBoard() {
  engine::Transform& board = basketballScene->basketball->GetTransform();
  engine::Vector3 place = board.GetLocalPosition();
  place.x += boardSpeed * engine::Time::Delta();
  if (std::abs(place.x) > maxAbsDis) {
    // Back to the edge before turning; if it stayed outside, the next frame could turn it round
    // again.
    place.x = std::copysign(maxAbsDis, place.x);
    boardSpeed = -boardSpeed;
  }
  board.SetLocalPosition(place);
}

void GameBasketballDialog::Throw() {
  if (const auto athlete = basketballScene->RunBase) {
    engine::Sequence(*athlete)
        .Append(Tween::Scale(*athlete, 1.1f, 0.1f))
        .Append(Tween::Scale(*athlete, 1, 0.1f));
  }
  if (!ball) return;
  ball->Throw(normForce);
  // Empties the hand, so further presses do nothing until CreateBall runs 1.5 seconds later.
  ball = nullptr;
  genBall = engine::DelayedCall(*this, ballCreateInterval, [this] { CreateBall(); });
}

void GameBasketballDialog::OnBasket(engine::Vector3 place, bool perfect) {
  static constexpr engine::Vector3 BeforeTheHoop{0, 0, 0.6f};
  basketballScene->effect->GetTransform().SetPosition(place + BeforeTheHoop);
  basketballScene->effect->Restart();
  panel->AddScore(perfect);
  ++scoreCount;
  SetBoardSpeed();
}

void GameBasketballDialog::OnDrop() {
  scoreCount = 0;
  SetBoardSpeed();
}

void GameBasketballDialog::SetBoardSpeed() {
  // Gives 0.5, 0.75, 1 and 1.25 for 0 to 3 baskets in a row, and 1.5 from the fourth on.
  const float speed =
      std::min(boardMaxSpeed, boardInitSpeed + boardAddSpeed * static_cast<float>(scoreCount));
  // Keeps the direction in which the hoop is moving.
  boardSpeed = std::copysign(speed, boardSpeed);
}

void GameBasketballDialog::OnDestroyed() {
  genBall.Kill();
  HubGameDialog::OnDestroyed();
}

}  // namespace racer::home
