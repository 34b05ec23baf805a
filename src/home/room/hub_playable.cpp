/*
 * Starts and ends what an athlete does on a piece of furniture. A table maps the furniture's type
 * to a play function. Apply calls it at once, while Enter builds a sequence that moves the athlete
 * to its place and then lets play or prepare take over. Tweens go to the athlete's PlayData.
 * Callbacks run after the function that made them has returned, so those that need the furniture
 * hold it in a Ref and test it first.
 */
#include "home/room/hub_playable.h"

#include "core/kits/dizoz_ivi.h"
#include "engine/animation/animator.h"
#include "engine/base/find_value.h"
#include "engine/math/random.h"
#include "home/room/hub_interact_athlete.h"
#include "home/room/mono_anim.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"

namespace racer::home {

using engine::Ease;
using engine::SceneObject;
using engine::Tween;
using engine::Vector3;
using Athlete = HubInteractAthlete;
using Element = HubElementPlayable;

RACER_COMPONENT(HubElementPlayable);

void HubElementPlayable::Show(bool show) {
  core::DizozIvi::SetActiveVirtual(resting, show);
  core::DizozIvi::SetActiveVirtual(shadow, show);
}

void HubElementPlayable::Animate(std::string_view state) {
  auto* const animator = GetComponentInChildren<engine::Animator>();
  if (!animator) return;
  animator->keepsState = true;  // while another screen hides the room
  if (state.empty()) {
    animator->Rebind();
  } else {
    animator->SetTrigger(state);
  }
}

// Undoes both things that a play function may have done to the furniture: starting its animation
// and hiding the toy that lies on it.
void HubElementPlayable::Rest() {
  Animate({});
  Show(true);
}

namespace {

roster::AnimHeroAnim& GetAnim(Athlete& athlete) { return *athlete.GetRunBase().anim; }

// Returns the transform for animations. The athlete's own transform stays in its place.
engine::Transform& GetModel(Athlete& athlete) { return athlete.GetRunBase().GetTransform(); }

void Loop(Athlete& athlete, Tween sequence) {
  athlete.PlayData.SetPlayableAnim(sequence.SetLoops(engine::Endless));
}

// Returns a random angle of `half` to twice `half` degrees, to either side.
float GetRandomAngle(int half) {
  // With a half of 90, a turn of 30 gives 120 and one of -30 gives -120. A turn of 0 counts as
  // negative and gives -90, so the result stays at least half away from zero.
  const int turn = engine::Random::Shared().Range(-half, half);
  return static_cast<float>(turn > 0 ? turn + half : turn - half);
}

void Run(Athlete& athlete, Element& element) {
  GetAnim(athlete).Run();
  GetAnim(athlete).UpdateAnimSpeed(1);
  element.Animate("Run");
}

void Sit(Athlete& athlete, Element&) { GetAnim(athlete).Sit(); }

void PlayGames(Athlete& athlete, Element& element) {
  athlete.SetExObj(element.GetToy(), *athlete.GetRunBase().gameConsole);
  GetAnim(athlete).PlayingGames();
}

void Punch(Athlete& athlete, Element& element) {
  GetAnim(athlete).BoxingIdle();
  // The bag swings in the same callback as the punch, so the two stay in step. If the bag is gone,
  // the athlete goes on punching.
  Loop(athlete, engine::Sequence(athlete).AppendInterval(0.8f).AppendCallback(
                    [&athlete, bag = engine::Ref(&element)] {
                      GetAnim(athlete).RandomPunch();
                      if (bag) bag->Animate("Hit");
                    }));
}

void Bounce(Athlete& athlete, Element& element) {
  engine::Transform& model = GetModel(athlete);
  element.Animate("Bounce");
  // A round lasts 1.7 seconds: 0.4 of waiting, 1 in the air and 0.3 to squash and recover. The
  // turn is a tween of its own, made in the callback, so that every round gets a new random angle.
  // It starts at 0.4 and takes 1.3, so it ends together with the round.
  Loop(athlete, engine::Sequence(athlete)
                    .AppendInterval(0.4f)
                    .AppendCallback([&athlete, &model] {
                      const Vector3 turned(0, model.GetLocalEuler().y + GetRandomAngle(180), 0);
                      athlete.PlayData.SetPlayableAnim(
                          "turn", Tween::LocalRotateThrough(model, turned, 1.3f));
                    })
                    .Append(Tween::LocalMoveY(model, 1, 0.5f).SetEase(Ease::OutCubic))
                    .Append(Tween::LocalMoveY(model, 0, 0.5f).SetEase(Ease::InCubic))
                    .Append(Tween::Scale(model, {1.15f, 0.85f, 1}, 0.15f))
                    .Append(Tween::Scale(model, 1, 0.15f)));
}

// Bounces the ball on the athlete's head.
void LoopBall(Athlete& athlete, SceneObject& ball) {
  constexpr float High = 0.6f, Low = 0.28f;
  engine::Transform& model = GetModel(athlete);
  // The ball itself stays at the head while its first child moves up and down inside it, so the
  // toy needs a child.
  engine::Transform& content = ball.GetChildren().front()->GetTransform();
  // A round lasts 1.35 seconds: 0.15 to squash, 1 for the ball to rise and fall, and 0.2 of rest.
  // The spin starts with the rise and takes 1, so it ends when the ball lands.
  Loop(athlete, engine::Sequence(athlete)
                    .Append(Tween::Scale(model, {1.15f, 0.85f, 1}, 0.15f))
                    .AppendCallback([&athlete, &content] {
                      const Vector3 turned = content.GetLocalEuler() + GetRandomAngle(90);
                      athlete.PlayData.SetPlayableAnim(
                          "spin", Tween::LocalRotateThrough(content, turned, 1));
                    })
                    .Append(Tween::LocalMoveY(content, High, 0.5f).SetEase(Ease::OutCubic))
                    .Join(Tween::Scale(model, 1, 0.15f))
                    .Append(Tween::LocalMoveY(content, Low, 0.5f).SetEase(Ease::InCubic))
                    .AppendInterval(0.2f));
}

void BounceBall(Athlete& athlete, Element& element) {
  SceneObject& ball = athlete.SetExObj(element.GetToy(), athlete.GetRunBase().GetObject());
  ball.GetTransform().SetPosition(athlete.GetRunBase().headTop->GetTransform().GetPosition());
  element.Show(false);
  LoopBall(athlete, ball);
}

// The ball flies from the floor onto the athlete's head.
void FetchBall(Athlete& athlete, Element& element, Tween& sequence) {
  constexpr float Flight = 0.5f;
  SceneObject& ball = athlete.SetExObj(element.GetToy(), athlete.GetRunBase().GetObject());
  ball.SetActive(false);
  // The flight is a separate sequence that this one does not wait for. The interval of 1.2 seconds
  // therefore covers its 0.5 and leaves 0.7 before the ball starts to bounce.
  sequence
      .AppendCallback([&athlete, &ball, stand = engine::Ref(&element)] {
        if (!stand) return;
        // Read when the flight starts, because the athlete has not reached its place yet when the
        // sequence is built.
        const Vector3 head = athlete.GetRunBase().headTop->GetTransform().GetPosition();
        ball.GetTransform().SetPosition(stand->GetRestingToy().GetPosition());
        stand->Show(false);
        ball.SetActive(true);
        athlete.PlayData.SetPlayableAnim(
            engine::Sequence(athlete)
                .Append(Tween::MoveY(ball, head.y, Flight).SetEase(Ease::OutBack))
                .Join(Tween::MoveX(ball, head.x, Flight).SetEase(Ease::Linear))
                .Join(Tween::MoveZ(ball, head.z, Flight).SetEase(Ease::Linear)));
      })
      .AppendInterval(Flight + 0.7f)
      .OnComplete([&athlete, &ball] { LoopBall(athlete, ball); });
}

// Swaps the barbell on the floor for the one in the hands, so the two must coincide by now. A
// round lasts 3 seconds, and the way down, which starts at its end, plays during the first second
// of the next round.
void LoopBarbell(Athlete& athlete, Element& element, SceneObject& barbell) {
  element.Show(false);
  barbell.SetActive(true);
  Loop(athlete, engine::Sequence(athlete)
                    .AppendInterval(1)
                    .AppendCallback([&athlete] { GetAnim(athlete).WeightFromFloor(); })
                    .AppendInterval(2)
                    .AppendCallback([&athlete] { GetAnim(athlete).WeightDownToFloor(); }));
}

// The athlete bends down. The barbell in its hands stays hidden until it covers the one on the
// floor.
SceneObject& ReachForBarbell(Athlete& athlete, Element& element) {
  SceneObject& barbell = athlete.SetExObj(element.GetToy(), *athlete.GetRunBase().barbell);
  barbell.SetActive(false);
  GetAnim(athlete).WeightIdleDown();
  return barbell;
}

constexpr float BarbellStep = 0.2f;

Tween StepToBarbell(Athlete& athlete, Element& element, SceneObject& barbell) {
  // The athlete moves by the distance between the two barbells. With the one in its hands at x
  // 2.8, the one on the floor at 3 and the athlete at 2.5, it goes to 2.7. The distance depends on
  // the pose, so call this after the athlete has bent down.
  const Vector3 way = element.GetRestingToy().GetPosition() - barbell.GetTransform().GetPosition();
  return Tween::Move(athlete, athlete.GetTransform().GetPosition() + way, BarbellStep);
}

void LiftBarbell(Athlete& athlete, Element& element) {
  constexpr float BendTime = 0.4f;
  SceneObject& barbell = ReachForBarbell(athlete, element);
  const auto step = [&athlete, &barbell, mat = engine::Ref(&element)] {
    if (!mat) return;
    athlete.PlayData.SetPlayableAnim(
        StepToBarbell(athlete, *mat, barbell).OnComplete([&athlete, &barbell, mat] {
          if (mat) LoopBarbell(athlete, *mat, barbell);
        }));
  };
  // The athlete is already in its place here, so the wait of 0.4 seconds is what gives it time to
  // bend down before the step is measured.
  athlete.PlayData.SetPlayableAnim(engine::DelayedCall(athlete, BendTime, step).SetUnscaled());
}

// The athlete bends down while it is still moving to its place.
void FetchBarbell(Athlete& athlete, Element& element, Tween& sequence) {
  constexpr float Pause = 0.2f;
  SceneObject& barbell = ReachForBarbell(athlete, element);
  // The interval of 0.4 seconds covers the step, which takes 0.2, and a short pause. The barbells
  // are thus swapped 0.6 seconds after the move to the place has ended.
  sequence.AppendInterval(Pause)
      .AppendCallback([&athlete, &barbell, mat = engine::Ref(&element)] {
        if (mat) athlete.PlayData.SetPlayableAnim(StepToBarbell(athlete, *mat, barbell));
      })
      .AppendInterval(BarbellStep + Pause)
      .OnComplete([&athlete, &barbell, mat = engine::Ref(&element)] {
        if (mat) LoopBarbell(athlete, *mat, barbell);
      });
}

// Adds a jump to one end of the boards, over the middle point.
void AppendJump(Tween& sequence, Athlete& athlete, const Element& element, int end) {
  // A jump takes 2.4 seconds: 0.3 up, 0.3 down, 0.4 to turn and 1.4 of waiting. The times in
  // JumpBoards depend on this sum.
  constexpr float Half = 0.3f;
  constexpr int Apex = 2;
  const auto fly = [&](int point, Ease ease) {
    const Vector3 to = element.GetPlayablePoint(point).GetPosition();
    sequence.Append(Tween::MoveY(athlete, to.y, Half).SetEase(ease))
        .Join(Tween::MoveX(athlete, to.x, Half).SetEase(Ease::Linear))
        .Join(Tween::MoveZ(athlete, to.z, Half).SetEase(Ease::Linear));
  };
  fly(Apex, Ease::OutCubic);
  fly(end, Ease::InCubic);
  sequence.Append(Tween::Rotate(athlete, element.GetPlayablePoint(end).GetEuler(), 0.4f))
      .AppendInterval(1.4f);
}

// Needs three points: the ends 0 and 1, and the middle point 2. The second jump leads back to 0,
// where the next round starts.
void JumpBoards(Athlete& athlete, Element& element) {
  Tween jumps = engine::Sequence(athlete);
  AppendJump(jumps, athlete, element, 1);
  AppendJump(jumps, athlete, element, 0);
  // The second jump starts at 2.4, so 2.6 is again 0.2 seconds after takeoff. The athlete lands at
  // 0.6 and at 3, and the callbacks at 0.9 and 3.5 end the pose after that.
  for (const float time : {0.2f, 2.6f}) {
    jumps.InsertCallback(time, [&athlete] { GetAnim(athlete).Sit(); });
  }
  for (const float time : {0.9f, 3.5f}) {
    jumps.InsertCallback(time, [&athlete] { GetAnim(athlete).IdleA(); });
  }
  Loop(athlete, jumps);
}

}  // namespace

const HubPlayable* HubPlayable::Find(HubElementType type) {
  using Type = HubElementType;
  // Built on the first call and kept until the program ends, so the callback in Enter may refer to
  // an entry. JumpBoards is not quick, because its tweens move the athlete itself, which the move
  // to its place does too.
  static const std::map<Type, HubPlayable> kinds{
      {Type::Treadmill, {1, &Run, true, nullptr}},
      {Type::Trampoline, {1, &Bounce, false, nullptr}},
      {Type::Sandbag, {1, &Punch, false, nullptr}},
      {Type::Bench, {2, &Sit, true, nullptr}},
      {Type::Barbell, {1, &LiftBarbell, false, &FetchBarbell}},
      {Type::ParlourChairA, {1, &Sit, true, nullptr}},
      {Type::ParlourChairB, {1, &Sit, true, nullptr}},
      {Type::Sofa, {2, &PlayGames, true, nullptr}},
      {Type::BasketBall, {1, &BounceBall, false, &FetchBall}},
      {Type::PickBoard, {1, &JumpBoards, false, nullptr}}};
  return engine::FindValue(kinds, type);
}

// Expects a type that Find knows, as Enter does. The athlete is placed first, because play may
// depend on where it stands: BounceBall puts the ball at its head.
void HubPlayable::Apply(Athlete& athlete, Element& element, int index) {
  const engine::Transform& place = element.GetPlayablePoint(index);
  athlete.GetTransform().SetPosition(place.GetPosition());
  athlete.GetTransform().SetRotation(place.GetRotation());
  Find(element.GetElementType())->play(athlete, element);
}

void HubPlayable::Enter(Athlete& athlete, Element& element, int index) {
  constexpr float QuickStart = 0.2f;
  const HubPlayable& kind = *Find(element.GetElementType());
  Tween sequence = engine::Sequence(athlete);
  // The furniture is still enlarged, because the athlete was held over it. Gives it its normal size
  // for a moment, because its points would otherwise be in the wrong places.
  const Vector3 scale = element.GetContent().GetLocalScale();
  element.GetContent().SetLocalScale(1);
  MonoAnim::InteractionTransfer(sequence, element.GetPlayablePoint(index), athlete.GetTransform(),
                                athlete.GetContent());
  element.GetContent().SetLocalScale(scale);
  const auto begin = [&athlete, &kind, place = engine::Ref(&element)] {
    if (place) kind.play(athlete, *place);
  };
  // What prepare appends runs after the move, and it has to set OnComplete itself, because begin
  // is not used then. Otherwise a quick kind starts 0.2 seconds into the sequence, and the others
  // start when it is complete.
  if (kind.prepare) {
    kind.prepare(athlete, element, sequence);
  } else if (kind.isQuick) {
    sequence.InsertCallback(QuickStart, begin);
  } else {
    sequence.OnComplete(begin);
  }
  athlete.PlayData.SetPlayableAnim(sequence);
}

void HubPlayable::Exit(Athlete& athlete, Element& element) {
  athlete.ClearInteractPlay();
  element.Rest();
}

}  // namespace racer::home
