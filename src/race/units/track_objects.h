#pragma once

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/tween/tween.h"
#include "race/units/interact_unit.h"
#include "race/units/knock_away_anim.h"

// The behaviors of track objects.
namespace racer::race {

// Runs along the track and flies away when it is hit. Used for cows and other animals.
class InteractCow : public InteractUnit {
 public:
  bool moos = true;  // when one of the player's athletes hits it

  void UpdateItemInternal() override;
  void TriggerToAttack(const response::EventTrigger& trigger) override;
  void TriggerToBeHit(const response::EventTrigger&) override {}
  void TriggerToDie(const response::EventTrigger& trigger) override;
  void OnDestroyed() override { engine::Tween::KillAll(GetObject()); }

 private:
  void DoExistAnim();

  engine::Ref<engine::Animator> animator;
  engine::Ref<InteractCowAnim> cowAnim;
  int playingStatus = response::Idle;

  BOOST_DESCRIBE_CLASS(InteractCow, (InteractUnit), (moos), (), (animator, cowAnim))
};

// Stands in the way and flies away when it is hit.
class InteractBarrier : public InteractUnit {
 public:
  void UpdateItemInternal() override;
  void TriggerToAttack(const response::EventTrigger&) override {}
  void TriggerToBeHit(const response::EventTrigger&) override {}
  void TriggerToDie(const response::EventTrigger& trigger) override;

 private:
  engine::Ref<InteractBarrierAnim> barrierAnim;
  int playingStatus = response::Idle;

  BOOST_DESCRIBE_CLASS(InteractBarrier, (InteractUnit), (), (), (barrierAnim))
};

// Spins in the air until an athlete eats it.
class InteractDonut_Chocolate : public InteractUnit {
 public:
  float rotationTime = 2.4f;  // seconds per turn

  void UpdateItemInternal() override;
  void TriggerToAttack(const response::EventTrigger&) override {}
  void TriggerToBeHit(const response::EventTrigger&) override {}
  void TriggerToDie(const response::EventTrigger& trigger) override;
  void OnDestroyed() override { rotationAnim.Kill(); }

 private:
  void DoIdle();
  void DoDie();

  engine::Ref<engine::Transform> body;
  engine::Tween rotationAnim;
  int playingStatus = -1;

  BOOST_DESCRIBE_CLASS(InteractDonut_Chocolate, (InteractUnit), (rotationTime), (), (body))
};

// Has no behavior except its sound.
class InteractSandstorm : public InteractUnit {
 public:
  void UpdateItemInternal() override {}
  void TriggerToAttack(const response::EventTrigger&) override {}
  void TriggerToBeHit(const response::EventTrigger&) override {}
  void TriggerToDie(const response::EventTrigger&) override {}
  void OnCreated() override;

 private:
  engine::Ref<engine::AudioSource> audioSource;

  BOOST_DESCRIBE_CLASS(InteractSandstorm, (InteractUnit), (), (), (audioSource))
};

// Visible until it is used up.
class InteractBomb : public InteractUnit {
 public:
  void UpdateItemInternal() override { GetObject().SetActive(Data.status() != response::Die); }
  void TriggerToAttack(const response::EventTrigger&) override {}
  void TriggerToBeHit(const response::EventTrigger&) override {}
  void TriggerToDie(const response::EventTrigger&) override {}

 private:
  BOOST_DESCRIBE_CLASS(InteractBomb, (InteractUnit), (), (), ())
};

}  // namespace racer::race
