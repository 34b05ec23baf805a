/*
 * Starts tweens, moves the time on with Run or RunFrames, and compares the changed values and the
 * recorded callbacks with what the timeline demands. Count animates the number of the fixture,
 * Note makes callbacks that write to the journal, and Journal hands the entries over and empties
 * it, so each check sees what happened since the last one. A Tween is a handle that turns false
 * once its tween has ended or was killed. The tests go from single tweens to sequences, loops,
 * targets and waiting tasks, and end with the eases and curves that shape the values.
 */
#include "engine/tween/tween.h"

#include "engine/data/text_form.h"
#include "engine/math/random.h"
#include "engine/scene/rect_transform.h"
#include "engine/tween/curve.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

using Lines = std::vector<std::string>;

class TweenTest : public test::EngineTest {
 protected:
  SceneObject& object = SceneObject::Create("object");
  Transform& transform = object.GetTransform();
  float number = 0;

  // The transform is the target, so the tween ends with the object and can be found by KillAll.
  // The start value is read through the first function, which is why tests set number back to 0
  // between tweens.
  Tween Count(float to, float seconds) {
    return Tween::To(
        transform, [this] { return number; }, [this](float value) { number = value; }, to, seconds);
  }
  std::function<void()> Note(std::string text) {
    return [this, text] { journal.push_back(text); };
  }
  // Leaves an empty journal behind, so two checks in a row do not see the same entry.
  Lines Journal() { return std::exchange(journal, {}); }
  Lines journal;
};

TEST_F(TweenTest, EndsAtExactValueAndIsRemoved) {
  transform.SetLocalPosition({1, 1, 1});
  Tween tween = Tween::LocalMove(object, {0.1f, 0.7f, 0.3f}, 0.5f);
  tween.OnComplete(Note("complete")).OnKill(Note("kill")).SetDelay(0.1f);
  Run(0.1);
  // The delay has just passed, so the position is still the start.
  EXPECT_EQ(transform.GetLocalPosition(), Vector3(1));
  EXPECT_TRUE(tween.IsPlaying());
  Run(0.25);
  // Half of the 0.5 s have passed: 1 - 0.5 * 0.5 = 0.75 of the way, so x is 1 - 0.675 = 0.325. The
  // elapsed time leaves the delay out.
  EXPECT_NEAR(transform.GetLocalPosition().x, 1 - 0.9f * 0.75f, 1e-4);  // quadratic out
  EXPECT_NEAR(tween.GetElapsed(), 0.25f, 1e-4);
  EXPECT_EQ(Journal(), Lines{});
  Run(0.25);
  // Compares without tolerance, because the end value must be set as given and not computed up to
  // rounding.
  EXPECT_EQ(transform.GetLocalPosition(), Vector3(0.1f, 0.7f, 0.3f));
  EXPECT_FALSE(tween);
  EXPECT_EQ(Journal(), (Lines{"complete", "kill"}));
  // The handle is empty by now, and calls on it must do nothing.
  tween.Kill(true);
  tween.Restart();
  EXPECT_EQ(Journal(), Lines{});
}

TEST_F(TweenTest, CanBeStoppedInSeveralWays) {
  struct Case {
    const char* name;
    std::function<void(Tween&)> stop;
    float value;
    Lines calls;
    bool isThere;
  };
  // Each way is applied at 1 s, when 0.5 s of delay and half of the tween have passed and number
  // is 0.5. Jumping to the end calls complete before kill. Rewinding one tween keeps it, while
  // RewindAll also kills. The row named destroy kills the tweens of another object, so this one
  // stays as it is.
  for (const Case& c : std::vector<Case>{
           {"kill", [](Tween& t) { t.Kill(); }, 0.5f, {"kill"}, false},
           {"kill completed", [](Tween& t) { t.Kill(true); }, 1, {"complete", "kill"}, false},
           {"complete", [](Tween& t) { t.Complete(); }, 1, {"complete", "kill"}, false},
           {"rewind", [](Tween& t) { t.Rewind(); }, 0, {}, true},
           {"restart", [](Tween& t) { t.Restart(); }, 0, {}, true},
           {"pause", [](Tween& t) { t.Pause(); }, 0.5f, {}, true},
           {"kill all", [this](Tween&) { Tween::KillAll(object); }, 0.5f, {"kill"}, false},
           {"kill all of the component",
            [this](Tween&) { Tween::KillAll(transform); },
            0.5f,
            {"kill"},
            false},
           {"rewind all", [this](Tween&) { Tween::RewindAll(object); }, 0, {"kill"}, false},
           {"destroy",
            [](Tween&) { Tween::KillAll(SceneObject::Create("other")); },
            0.5f,
            {},
            true},
       }) {
    number = 0;
    Tween tween = Count(1, 1).SetEase(Ease::Linear).SetDelay(0.5f);
    tween.OnComplete(Note("complete")).OnKill(Note("kill"));
    Run(1);
    c.stop(tween);
    EXPECT_NEAR(number, c.value, 1e-4) << c.name;
    EXPECT_EQ(static_cast<bool>(tween), c.isThere) << c.name;
    EXPECT_EQ(Journal(), c.calls) << c.name;
    if (std::string_view(c.name) == "restart") {
      // Half of this second is spent on the delay, the other half leads to 0.5.
      Run(1);
      EXPECT_NEAR(number, 0.5f, 1e-4) << "must wait for the delay again";
    }
    // Ends the tweens that survived their case and drops their entry, so that nothing reaches the
    // next case.
    tween.Kill();
    Journal();
  }
}

TEST_F(TweenTest, SequencesRunTheirPartsInOrder) {
  float joined = 0, inserted = 0;
  const auto set = [](float& value) { return [&value](float v) { value = v; }; };
  // This sequence lasts 0.1 s and becomes a part of the outer one below.
  Tween inner = Sequence().AppendInterval(0.1f).AppendCallback(Note("inner"));
  // The timeline: number runs from 0 to 0.2 s, joined starts with it and lasts until 0.4, the
  // callback after both comes at 0.4, the interval ends at 0.5 and the inner sequence at 0.6.
  // Insert and InsertCallback use fixed times and do not move the end.
  Tween sequence =
      Sequence()
          .Append(Count(1, 0.2f).SetEase(Ease::Linear).OnComplete(Note("counted")))
          .Join(Tween::Run(transform, 0.0f, 1.0f, 0.4f, set(joined)).SetEase(Ease::Linear))
          .AppendCallback(Note("after both"))
          .AppendInterval(0.1f)
          .Append(inner)
          .Insert(0.1f, Tween::Run(transform, 5.0f, 6.0f, 0.1f, set(inserted)))
          .InsertCallback(0.3f, Note("at 0.3"))
          .OnComplete(Note("complete"));
  EXPECT_NEAR(sequence.GetDuration(), 0.6f, 1e-5);
  Run(0.1);
  EXPECT_NEAR(number, 0.5f, 1e-4);
  EXPECT_NEAR(joined, 0.25f, 1e-4);
  Run(0.1);
  EXPECT_EQ(number, 1);
  EXPECT_EQ(inserted, 6);
  EXPECT_EQ(Journal(), Lines{"counted"});
  Run(0.3);
  EXPECT_EQ(joined, 1);
  // The order follows the time and not the calls: the callback at 0.3 was added last but runs
  // before the one at 0.4.
  EXPECT_EQ(Journal(), (Lines{"at 0.3", "after both"}));
  // Added while the sequence plays, at its end of 0.6 s, where the inner callback also falls; of
  // two callbacks at the same time the earlier added runs first.
  sequence.AppendCallback(Note("late"));
  Run(0.1);
  EXPECT_EQ(Journal(), (Lines{"inner", "late", "complete"}));
}

TEST_F(TweenTest, EmptyTweensCompleteInNextFrame) {
  Sequence().OnComplete(Note("empty"));
  Count(3, 0).OnComplete(Note("no time"));
  // Nothing may happen inside the call that creates the tween, as OnComplete is attached after it.
  EXPECT_EQ(Journal(), Lines{});
  EXPECT_EQ(number, 0);
  RunFrames(1);
  EXPECT_EQ(number, 3);
  EXPECT_EQ(Journal(), (Lines{"empty", "no time"}));
  RunFrames(1);
  EXPECT_EQ(Journal(), Lines{});
}

TEST_F(TweenTest, Loops) {
  struct Case {
    LoopType type;
    std::vector<float> values;  // every 0.25 s, from 0.25 s on
  };
  for (const Case& c : std::vector<Case>{
           {LoopType::Restart, {0.5f, 0, 0.5f, 0, 0.5f, 1}},
           {LoopType::BackAndForth, {0.5f, 1, 0.5f, 0, 0.5f, 1}},
           {LoopType::Incremental, {0.5f, 1, 1.5f, 2, 2.5f, 3}},
       }) {
    number = 0;
    Tween tween = Count(1, 0.5f).SetEase(Ease::Linear).SetLoops(3, c.type);
    EXPECT_EQ(tween.GetDuration(), 1.5f);
    for (std::size_t i = 0; i < c.values.size(); ++i) {
      Run(0.25);
      EXPECT_NEAR(number, c.values[i], 1e-4) << static_cast<int>(c.type) << " " << i;
      // Rounds end at each second step: 0, 1, 1, 2, 2, 3. The last count is read from a tween that
      // has already ended.
      EXPECT_EQ(tween.GetCompletedLoops(), (static_cast<int>(i) + 1) / 2);
    }
    EXPECT_FALSE(tween);
  }
}

TEST_F(TweenTest, SequencesLoop) {
  Tween sequence = Sequence()
                       .Append(Count(1, 0.2f).SetEase(Ease::Linear))
                       .AppendCallback(Note("top"))
                       .Append(Count(0.5f, 0.2f).SetEase(Ease::Linear));
  sequence.SetLoops(Endless);
  Run(0.3);
  EXPECT_NEAR(number, 0.75f, 1e-4);
  Run(0.2);
  // The second round starts from 0 again, so half of its first part gives 0.5. Starting from the
  // 0.5 where the first round ended would give 0.75.
  EXPECT_NEAR(number, 0.5f, 1e-4);
  Run(0.2);
  EXPECT_EQ(Journal(), (Lines{"top", "top"}));
  EXPECT_EQ(sequence.GetCompletedLoops(), 1);
  sequence.Kill(true);  // an endless sequence has no end to jump to
  EXPECT_NEAR(number, 0.75f, 1e-4);

  // The sequence below must start from 0 and not from where the endless one stopped.
  number = 0;
  sequence = Sequence()
                 .Append(Count(1, 0.2f).SetEase(Ease::Linear))
                 .Append(Count(3, 0.2f).SetEase(Ease::Linear))
                 .SetLoops(2, LoopType::BackAndForth);
  // The way back plays the parts in reverse, each with its own speed: 3 to 1 in 0.2 s, then 1 to 0
  // in 0.2 s.
  for (const float expected : {0.5f, 1.0f, 2.0f, 3.0f, 2.0f, 1.0f, 0.5f, 0.0f}) {
    Run(0.1);
    EXPECT_NEAR(number, expected, 1e-4);
  }
  EXPECT_FALSE(sequence);
}

TEST_F(TweenTest, CallbacksMayControlTheirTween) {
  // A sequence that is completed by its last callback runs that callback only once.
  Tween sequence;
  sequence = Sequence().AppendInterval(0.1f).AppendCallback([&] {
    journal.push_back("shown");
    sequence.Complete(true);
  });
  sequence.OnComplete(Note("complete"));
  Run(0.2);
  EXPECT_EQ(Journal(), (Lines{"shown", "complete"}));

  int rounds = 3;
  Tween again = Sequence().AppendInterval(0.1f).AppendCallback([&] {
    journal.push_back(fmt::format("round {}", rounds));
    // Restarting from the last callback must keep the tween alive; once rounds reaches 0 it ends
    // as usual.
    if (--rounds > 0) again.Restart();
  });
  Run(0.5);
  EXPECT_EQ(Journal(), (Lines{"round 3", "round 2", "round 1"}));
  EXPECT_FALSE(again);

  Tween replaced = Count(1, 0.1f);
  replaced.OnComplete([&] {
    journal.push_back("first");
    // The callback replaces itself and restarts, so the second round must call the new one and
    // then end.
    replaced.OnComplete(Note("second")).Restart();
  });
  Run(0.3);
  EXPECT_EQ(Journal(), (Lines{"first", "second"}));
}

TEST_F(TweenTest, CompletingRunsInnerCallbacksOnRequest) {
  for (const bool withInner : {false, true}) {
    // At 0.5 s the sequence is still in its interval, so both the callback and the count lie
    // ahead. Completing always brings number to 2, but the inner callback runs only if asked for.
    Tween sequence = Sequence().AppendInterval(1).AppendCallback(Note("inner")).Append(Count(2, 1));
    sequence.OnComplete(Note("complete"));
    Run(0.5);
    sequence.Complete(withInner);
    EXPECT_EQ(number, 2);
    EXPECT_EQ(Journal(), withInner ? (Lines{"inner", "complete"}) : Lines{"complete"});
    number = 0;
  }
}

TEST_F(TweenTest, EndsSilentlyWithItsTarget) {
  SceneObject& other = SceneObject::Create("other");
  object.SetActive(false);
  // An inactive object does not stop its tweens; only its destruction does.
  Count(1, 0.5f).OnComplete(Note("inactive targets go on"));
  Run(0.5);
  EXPECT_EQ(Journal(), Lines{"inactive targets go on"});

  // OnKill is not called when the target is destroyed, unlike after Kill.
  Tween single = Count(2, 0.5f).OnKill(Note("never"));
  Tween all = Sequence().Append(Count(2, 0.5f)).AppendCallback(Note("never"));
  // The sequence itself belongs to object, so it ends with it even though the part inside scales
  // another object. That scale must therefore not reach 2.
  Tween owned = Sequence(object).Append(Tween::Scale(other, 2, 0.5f)).OnComplete(Note("never"));
  Tween paused = Count(2, 0.5f).Pause();
  // This sequence has no target of its own, so it loses the part of the destroyed object, plays
  // the other one to 3 and completes.
  Tween some = Sequence().Append(Count(2, 0.5f)).Join(Tween::Scale(other, 3, 0.5f));
  some.OnComplete(Note("the rest went on"));
  Run(0.1);
  Destroy(&object);
  Run(0.6);
  EXPECT_EQ(Journal(), Lines{"the rest went on"});
  EXPECT_EQ(other.GetTransform().GetLocalScale(), Vector3(3));
  // The paused tween would not end by itself, so its empty handle shows that it was removed with
  // its target.
  EXPECT_FALSE(single || all || owned || paused || some);
}

TEST_F(TweenTest, FollowsScaledOrRealTime) {
  float scaled = 0, unscaled = 0, slow = 0;
  const auto run = [&](float& value) {
    return Tween::Run(transform, 0.0f, 1.0f, 1, [&value](float v) { value = v; })
        .SetEase(Ease::Linear);
  };
  run(scaled);
  run(unscaled).SetUnscaled();
  run(slow).SetTimeScale(0.5f);
  Run(0.5);
  EXPECT_NEAR(slow, 0.25f, 1e-4);
  // A scale of 0 stops the first value at 0.5, while the unscaled one goes on to 0.75 in the next
  // 0.25 s.
  Time::SetScale(0);
  Run(0.25);
  EXPECT_NEAR(scaled, 0.5f, 1e-4);
  EXPECT_NEAR(unscaled, 0.75f, 1e-4);
}

// Takes the handle by value, as the task outlives the call. The journal is a reference and must
// live until the task has ended, which the fixture ensures.
Task<> Await(Tween tween, Lines& journal) {
  co_await tween;
  journal.push_back("went on");
}

TEST_F(TweenTest, CanBeAwaited) {
  // Waiting for an empty handle must not block, so the entry is there without a frame.
  StartTask(Await({}, journal));
  EXPECT_EQ(Journal(), Lines{"went on"});
  StartTask(Await(Count(1, 0.1f), journal));
  Tween killed = Count(1, 100);
  StartTask(Await(killed, journal));
  Run(0.2);
  // Of the two waiting tasks one has gone on; the other still waits for its 100 s.
  EXPECT_EQ(Journal(), Lines{"went on"});
  // A killed tween lets its waiting task go on too, or the task would hang forever.
  killed.Kill();
  RunFrames(1);
  EXPECT_EQ(Journal(), Lines{"went on"});
}

TEST_F(TweenTest, Rotations) {
  const auto yaw = [this] { return transform.GetLocalEuler().y; };
  transform.SetLocalEuler({0, 350, 0});
  Tween::LocalRotate(object, {0, 20, 0}, 1).SetEase(Ease::Linear);
  Run(0.5);
  // LocalRotate takes the short way from 350 over 0 to 20, which is 30 degrees, so half of it ends
  // at 5.
  EXPECT_NEAR(yaw(), 5, 0.01);
  Run(0.5);
  Tween::LocalRotateThrough(object, {0, 740, 0}, 1).SetEase(Ease::Linear);
  Run(0.75);
  // LocalRotateThrough goes the full 720 degrees from 20 to 740: three quarters lead to 560, which
  // reads as 200.
  EXPECT_NEAR(yaw(), 200, 0.05);
  Run(0.25);
  transform.SetLocalEuler({90, 0, 0});
  Tween::RotateBy(object, {0, 90, 0}, 1).SetLoops(Endless, LoopType::Incremental);
  Run(2);
  // Two rounds turn by 180 degrees in total around the y axis of the parent, which flips the up
  // vector of the tilted object. A turn around its own y axis would leave that vector as it was.
  EXPECT_NEAR(glm::length(transform.GetUp() - Vector3(0, 0, -1)), 0, 1e-3);
}

TEST_F(TweenTest, PunchesAndShakesReturnToTheStart) {
  struct Case {
    const char* name;
    std::function<Tween()> start;
    float reach;
  };
  // Adds up how far position, scale and rotation are from their start, so one measure serves each
  // case; a case changes one of the three. The angle is in degrees, like the reach of 15.
  const auto distance = [this] {
    return glm::length(transform.GetLocalPosition() - Vector3(1)) +
           glm::length(transform.GetLocalScale() - Vector3(1)) +
           Angle(transform.GetLocalRotation(), Quaternion(1, 0, 0, 0));
  };
  transform.SetLocalPosition({1, 1, 1});
  // A fixed seed makes the shakes the same in each run.
  Random::Shared() = Random(1);
  for (const Case& c : std::vector<Case>{
           {"punch scale",
            [&] {
              return Tween::PunchScale(object, {0.1f, 0, 0}, 0.5f);
            },
            0.1f},
           {"punch position",
            [&] {
              return Tween::PunchPosition(object, {0, 2, 0}, 0.3f, 10, 0);
            },
            2},
           {"shake position",
            [&] {
              return Tween::ShakePosition(object, {1, 0, 0}, 1, 10, 90, false);
            },
            1},
           {"shake rotation",
            [&] {
              return Tween::ShakeRotation(object, {0, 0, 15}, 1);
            },
            15},
       }) {
    Tween tween = c.start();
    float farthest = 0;
    // Looks at each frame until the handle turns false, so the loop ends only if the tween does.
    while (tween) {
      RunFrames(1);
      farthest = std::max(farthest, distance());
    }
    // The tween must move visibly but may not go beyond its strength by more than a hundredth, and
    // it must end exactly at the start.
    EXPECT_GT(farthest, c.reach * 0.1f) << c.name;
    EXPECT_LT(farthest, c.reach * 1.01f) << c.name;
    EXPECT_EQ(distance(), 0) << c.name;
  }
}

TEST_F(TweenTest, FollowsPathsAtConstantSpeed) {
  // The first curve is ten times as long as the second.
  Tween::MoveAlong(
      object, {{3, 0, 0}, {7, 0, 0}, {10, 0, 0}, {10, 0.3f, 0}, {10, 0.7f, 0}, {10, 1, 0}}, 1.1f)
      .SetEase(Ease::Linear);
  Run(0.5);
  EXPECT_NEAR(transform.GetPosition().x, 5, 0.1);
  Run(0.5);
  EXPECT_NEAR(transform.GetPosition().x, 10, 0.1);
  EXPECT_NEAR(transform.GetPosition().y, 0, 0.1);
  Run(0.1);
  EXPECT_EQ(transform.GetPosition(), Vector3(10, 1, 0));
}

TEST_F(TweenTest, MovesAndResizesRectangles) {
  RectTransform& rect = *SceneObject::CreateRect("rect").GetRect();
  // Two tweens move the same position at once and end at different times, so each must write its
  // own axis and leave the other alone.
  Tween::AnchoredMoveX(rect, 50, 0.1f);
  Tween::AnchoredMoveY(rect, 20, 0.2f);
  Tween::Height(rect, 30, 0.1f);
  Run(0.2);
  EXPECT_EQ(rect.GetAnchoredPosition(), Vector2(50, 20));
  EXPECT_EQ(rect.GetSize(), Vector2(100, 30));
}

TEST_F(TweenTest, ChangesColorsAndOpacity) {
  SceneObject& shown = SceneObject::CreateRect("shown");
  Image& image = shown.AddComponent<Image>();
  CanvasGroup& group = shown.AddComponent<CanvasGroup>();
  Material& material = Material::Create();
  Tween::Fade(image, 0.5f, 0.2f).SetEase(Ease::Linear);
  // Red goes from 1 to 2, so values above 1 must not be clamped on the way.
  Tween::Tint(material, {2, 0, 0, 1}, 0.2f).SetEase(Ease::Linear);
  Tween::Fade(group, 0, 0.2f);
  Tween::FillAmount(image, 0, 0.2f);
  Run(0.1);
  EXPECT_NEAR(image.GetAlpha(), 0.75f, 1e-4);
  EXPECT_NEAR(material.color.r, 1.5f, 1e-4);
  // Ends the tweens of the group alone. The image is on the same object, but its fade and fill
  // must still reach their ends.
  Tween::KillAll(group);
  const float stopped = group.GetAlpha();
  Run(0.1);
  EXPECT_EQ(image.GetColor(), (Color{1, 1, 1, 0.5f}));
  EXPECT_EQ(material.color, (Color{2, 0, 0, 1}));
  EXPECT_EQ(image.GetFillAmount(), 0);
  EXPECT_EQ(group.GetAlpha(), stopped);
  Destroy(&material);
}

TEST(EaseTest, StartsAndEndsExactlyAndOvershootsIfIntended) {
  // Relies on InOutBounce being the last value of Ease; one added after it would not be covered.
  for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); ++i) {
    const Ease ease = static_cast<Ease>(i);
    EXPECT_EQ(Evaluate(ease, 0), 0);
    EXPECT_EQ(Evaluate(ease, 1), 1);
    float least = 0, most = 0, widestStep = 0, last = 0;
    for (int step = 1; step <= 1000; ++step) {
      const float value = Evaluate(ease, static_cast<float>(step) / 1000);
      least = std::min(least, value);
      most = std::max(most, value);
      widestStep = std::max(widestStep, std::abs(value - last));
      last = value;
    }
    // A thousandth of the time may change the value by less than 0.05, which reveals jumps between
    // the pieces of an ease.
    EXPECT_LT(widestStep, 0.05f) << i;
    // Relies on the order of Ease too: the elastic and back eases stand together and leave the
    // range from 0 to 1, the others must stay inside it.
    const bool swings = ease >= Ease::InElastic && ease <= Ease::InOutBack;
    EXPECT_EQ(least < -0.01f || most > 1.01f, swings) << i;
  }
  // 0.5 cubed is 0.125; the first half of InOutQuad is 2 * t * t, which gives 0.125 at 0.25.
  EXPECT_NEAR(Evaluate(Ease::InCubic, 0.5f), 0.125f, 1e-6);
  EXPECT_NEAR(Evaluate(Ease::InOutQuad, 0.25f), 0.125f, 1e-6);
  EXPECT_GT(Evaluate(Ease::OutBack, 0.5f, 5), Evaluate(Ease::OutBack, 0.5f));
}

TEST_F(TweenTest, ParsesAndEvaluatesCurves) {
  Curve curve;
  // A curve without keys acts as a straight line.
  EXPECT_NEAR(curve.Evaluate(0.3f), 0.3f, 1e-6);
  ASSERT_TRUE(ParseText("0,0,0 0.5,1.2 1,1", curve));
  EXPECT_NEAR(curve.Evaluate(0.5f), 1.2f, 1e-6);
  // Beyond the last key the curve keeps its value.
  EXPECT_EQ(curve.Evaluate(2), 1);
  Curve again;
  ASSERT_TRUE(ParseText(PrintText(curve), again));
  EXPECT_EQ(curve, again);
  // Too few keys or numbers, two keys at the same time, a letter and a fourth number in a key must
  // each be refused.
  for (const char* bad : {"", "1", "0,0 0,1", "0,0 a,1", "0,0,0,0"}) {
    EXPECT_FALSE(ParseText(bad, curve)) << bad;
  }
  // The curve still has its keys after the failed calls above, so a bad text must not change it.
  // At half time it gives 1.2, which takes number beyond its goal, to 12.
  Count(10, 1).SetEase(curve);
  Run(0.5);
  EXPECT_NEAR(number, 12, 1e-3);
}

}  // namespace
}  // namespace racer::engine
