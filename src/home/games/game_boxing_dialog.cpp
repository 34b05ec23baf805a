/*
 * Plays the boxing game on three timers that UpdateGame counts down. A tap starts a punch, and a
 * fist that meets the bag leads to OnHit, which scores at most once per punch and pushes the bag.
 * The callbacks set in Show also take in the bag's height and let Checkcollider decide whether the
 * bag hits the athlete. After such a hit he cannot punch until downStayTime has run out.
 */
#include "home/games/game_boxing_dialog.h"

#include "engine/effects/particle_system.h"
#include "engine/loop/time.h"
#include "home/games/hub_game_base_panel.h"
#include "home/games/sand_bag.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"

namespace racer::home {

RACER_COMPONENT(BoxingScene);
RACER_COMPONENT(GameBoxingDialog);

using engine::Time;
using roster::AnimHeroAnim;

namespace {

constexpr float SwingDrag = 0.4f, SlowDrag = 2;

}  // namespace

void BoxingScene::StartBoxingPose() {
  Animate(&AnimHeroAnim::BoxingIdle);
  for (const auto& hand : RunBase->hands) {
    fists.push_back(&engine::Instantiate(*fistPreb, hand.Get()));
  }
}

// Removes the fists, because the athlete's model is reused.
void BoxingScene::OnDestroyed() {
  for (const auto& fist : fists) engine::Destroy(fist);
  GameBaseScene::OnDestroyed();
}

void GameBoxingDialog::Show() {
  HubGameDialog::Show();
  boxingScene = MakeStage<BoxingScene>(*boxingScenePreb);
  boxingScene->sandBagCollider->trigger = [this](engine::Vector3 fist) { OnHit(fist); };
  boxingScene->sandBag->Checkcollider = [this] { return Checkcollider(); };
  boxingScene->sandBag->UpdateForceIndex = [this](float height) { UpdateForceIndex(height); };
  // StartBoxingPose needs the hands of RunBase, so it waits for the callback.
  boxingScene->CreateAnimal(dialogContext.AthId, [this] { boxingScene->StartBoxingPose(); });
  Ready();
}

void GameBoxingDialog::UpdateGame() {
  if (downStayTime > 0) {
    downStayTime -= Time::Delta();
    // While the athlete is knocked back, the other two timers stand still and taps are ignored.
    if (downStayTime > 0) return;
    boxingScene->Animate(&AnimHeroAnim::KnockOutRecover);
    forceIndex = scoreForceIndex = 0;
    return;
  }
  addForceInterval -= Time::Delta();
  boxingStayTime -= Time::Delta();
  if (IsTapped()) Punch();
}

void GameBoxingDialog::Punch() {
  if (boxingStayTime > 0) return;
  boxingScene->Animate(&AnimHeroAnim::RandomPunch);
  boxingScoreFlag = true;
  boxingStayTime = BoxingStayTime;
}

void GameBoxingDialog::OnHit(engine::Vector3 fist) {
  // A touch outside a punch does not count, such as the bag swinging against an idle fist.
  if (boxingStayTime <= 0 || downStayTime > 0) return;
  boxingScene->sandBag->SetDrag(SwingDrag);
  // Further touches in the same punch still set the drag, but score nothing.
  if (!boxingScoreFlag) return;
  engine::Transform& star = boxingScene->effect->GetTransform();
  star.SetPosition({fist.x, fist.y, star.GetPosition().z});
  boxingScene->effect->Restart();
  const float distance = glm::distance(boxingScene->RunBase->GetTransform().GetPosition(),
                                       boxingScene->sandBag->GetTransform().GetPosition());
  Score(distance >= GreenDisStart && distance <= GreenDisEnd);
  // Gives the bag half a second to swing away before it can hit the athlete.
  addForceInterval = BoxingStayTime;
}

void GameBoxingDialog::Score(bool perfect) {
  // Each perfect hit goes one force up and each other hit one down: from 0, a perfect one pushes
  // with 900, and a good one stays at 600.
  scoreForceIndex = ClampForceIndex(scoreForceIndex + (perfect ? 1 : -1));
  boxingScene->sandBag->Push(Forces[scoreForceIndex], SwingDrag);
  boxingScoreFlag = false;
  panel->AddScore(perfect);
}

void GameBoxingDialog::UpdateForceIndex(float height) {
  constexpr float Step = 0.00025f;
  // A height of 0.0011 gives 4.4 and so index 4. Anything below one step gives 0, with which the
  // bag cannot hit.
  forceIndex = ClampForceIndex(static_cast<int>(height / Step));
}

bool GameBoxingDialog::Checkcollider() {
  if (downStayTime > 0 || addForceInterval > 0 || boxingStayTime > 0 || forceIndex == 0) {
    return false;
  }
  // The bag bounces off with half the force of its swing: index 4 gives 900.
  boxingScene->sandBag->Push(Forces[forceIndex] * 0.5f, SlowDrag);
  const bool isKnockedDown = forceIndex >= KnockDownForceIndex;
  boxingScene->Animate(isKnockedDown ? &AnimHeroAnim::KnockOut : &AnimHeroAnim::Impact);
  // Index 4 and above knocks the athlete down for 2 seconds, while 1 to 3 only jolts him for 1
  // second.
  downStayTime = isKnockedDown ? DownStayTime : ImpactStayTime;
  forceIndex = 0;
  return true;
}

int GameBoxingDialog::ClampForceIndex(int index) {
  return std::clamp(index, 0, static_cast<int>(Forces.size()) - 1);
}

}  // namespace racer::home
