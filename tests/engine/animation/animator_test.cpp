/*
 * Drives an athlete's animator with triggers and checks the state, the reported events and the
 * pose of one arm. The fixture binds OnEvent to the animator, which collects event names in
 * `events` and can run one action from inside an event. Setting a trigger only asks for a state;
 * the tests call Run afterwards to let the change happen, and even Run(0) processes a frame. The
 * last test uses a box model with an animator of its own.
 */
#include "engine/animation/animator.h"

#include "engine/model/athlete.h"
#include "engine/model/model.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class AnimatorTest : public test::EngineTest {
 protected:
  AnimatorTest() {
    athlete = &SceneObject::Create("Vivi").AddComponent<Athlete>();
    athlete->Show("Vivi");
    animator = athlete->GetComponent<Animator>();
    animator->clipEvent += Bind<&AnimatorTest::OnEvent>(this);
  }

  void OnEvent(const std::string& name) {
    events.push_back(name);
    // Empties onNextEvent before calling it, so that the action runs for one event only.
    if (onNextEvent) std::exchange(onNextEvent, nullptr)();
  }
  std::string GetState() const { return animator->GetState() ? animator->GetState()->name : ""; }
  Quaternion GetArm() const { return athlete->FindJoint("right_Arm")->GetLocalRotation(); }

  Ref<Athlete> athlete;
  Ref<Animator> animator;
  std::vector<std::string> events;
  std::function<void()> onNextEvent;
};

TEST_F(AnimatorTest, TheLastTriggerOfAFrameWinsAndIsConsumed) {
  Run(0);
  EXPECT_EQ(GetState(), "Idle");
  animator->SetTrigger("Run");
  animator->SetTrigger("Sprint");
  EXPECT_FALSE(animator->IsTriggerSet("Run"));
  EXPECT_TRUE(animator->IsTriggerSet("Sprint"));
  Run(0);
  EXPECT_EQ(GetState(), "Sprint");
  EXPECT_FALSE(animator->IsTriggerSet("Sprint"));
  // A withdrawn trigger and one that names no state both leave Sprint running.
  animator->SetTrigger("Victory");
  animator->ResetTrigger("Victory");
  animator->SetTrigger("no such state");
  Run(0);
  EXPECT_EQ(GetState(), "Sprint");
}

TEST_F(AnimatorTest, StatesFollowEachOtherAndReportEvents) {
  animator->SetTrigger("KnockOutRecover");  // 1.3 s, an event at 1.26 s, then Idle
  Run(1);
  EXPECT_TRUE(events.empty());
  animator->SetTrigger("KnockOutRecover");  // restarts
  // 1.2 s after the restart is still before the event; without the restart the clip would have
  // passed 1.26 s long ago.
  Run(1.2);
  EXPECT_TRUE(events.empty());
  Run(0.2);
  EXPECT_EQ(events, std::vector<std::string>{"impact_end"});
  EXPECT_EQ(GetState(), "Idle");

  events.clear();
  athlete->Show("Hippo");  // its skill loops every 0.72 s, with two events each time
  animator->speed = 2;
  animator->SetTrigger("Skill");
  // At double speed, 1.08 s play 2.16 s of the clip: three loops with two events each.
  Run(0.72 * 1.5);
  EXPECT_EQ(events, std::vector<std::string>(6, "skill"));
}

TEST_F(AnimatorTest, HandlersMayDestroyTheirAnimator) {
  animator->SetTrigger("Impact");
  // The object goes away while its animator is still calling the handler; the Ref must then read
  // as false.
  onNextEvent = [this] { Destroy(&athlete->GetObject()); };
  Run(1);
  EXPECT_FALSE(animator);
  EXPECT_EQ(events.size(), 1u);
}

TEST_F(AnimatorTest, PosesChangeWithoutJumps) {
  animator->SetTrigger("Run");
  Run(0.3);
  float largest = 0;
  const auto step = [&] {
    const Quaternion before = GetArm();
    Run(0);
    largest = std::max(largest, Angle(before, GetArm()));
  };
  for (const char* state : {"Dance", "Sit", "Victory", "Run", "Sprint", "Idle"}) {
    animator->SetTrigger(state);
    for (int frame = 0; frame < 7; ++frame) step();  // the next state interrupts the transition
  }
  // The lower bound proves that the arm moved at all, the upper one that no single frame turned it
  // by 35 degrees or more.
  EXPECT_GT(largest, 1);
  EXPECT_LT(largest, 35);

  animator->CrossFade("Idle", 0.5f);  // 1.6 s
  Run(0.4);
  const Quaternion onTheWay = GetArm();
  animator->Play("Idle", 0.125f);
  // Play changes the pose at once: no frame runs between the two readings.
  EXPECT_GT(Angle(onTheWay, GetArm()), 1);
}

TEST_F(AnimatorTest, DisabledAnimatorsRestartUnlessTheyKeepState) {
  for (const bool keeps : {false, true}) {
    animator->keepsState = keeps;
    animator->SetTrigger("Sit");
    Run(0.5);
    const Quaternion sitting = GetArm();
    animator->SetEnabled(false);
    Run(0.5);
    EXPECT_LT(Angle(GetArm(), sitting), 0.1f);  // frozen
    animator->SetEnabled(true);
    Run(0);
    EXPECT_EQ(GetState(), keeps ? "Sit" : "Idle");
  }
  // keepsState is still true here, so Rebind must reset the state regardless of it.
  animator->Rebind();
  Run(0);
  EXPECT_EQ(GetState(), "Idle");
}

TEST_F(AnimatorTest, CodeCanMoveNodesThatAreNotAnimated) {
  Model& box = CreateModel("OfflineResBox");
  auto* states = box.GetComponent<Animator>();
  Transform& body = box.GetObject().Find("body")->GetTransform();
  Transform& lid = box.GetObject().Find("lid")->GetTransform();
  states->SetTrigger("Unpack");
  Run(0.3);
  EXPECT_NE(body.GetLocalScale(), Vector3(1));
  states->SetTrigger("UnpackEnd");  // moves the lid, not the body
  Run(0.3);
  EXPECT_EQ(body.GetLocalScale(), Vector3(1));
  // The current state does not animate the body, so later frames must leave this value alone.
  body.SetLocalScale(2);
  Run(0.3);
  EXPECT_EQ(body.GetLocalScale(), Vector3(2));
  EXPECT_NEAR(Angle(lid.GetLocalRotation(), {1, 0, 0, 0}), 112, 3);
}

}  // namespace
}  // namespace racer::engine
