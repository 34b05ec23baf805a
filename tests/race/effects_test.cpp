/*
 * Exercises the effects shown during a race: pooling and reuse, attachment to a parent, delayed
 * endings, the dice and the afterimages. Most tests obtain an effect from GameEffectManager by the
 * name of its template, let time pass, and look at whether the object is active, destroyed or
 * handed out again. Small templates are written as temporary assets, so that scale, duration and
 * recycling are known numbers. The afterimages need no template, as their component is added
 * directly to an object.
 */
#include "engine/effects/particle_system.h"
#include "race/effects/afterimage_control.h"
#include "race/effects/dice_effect.h"
#include "race/effects/game_effect_manager.h"
#include "race/effects/simulate_effect.h"
#include "race/effects/trail_effect.h"
#include "support/engine_test.h"
#include "support/temporary_asset.h"

namespace racer::race {
namespace {

using engine::ParticleSystem;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

class EffectsTest : public test::EngineTest {
 protected:
  // The position is fixed at (1, 2, 3). With a parent it is taken as local to that parent,
  // otherwise as a place in the world.
  static BaseEffect* Show(const std::string& name, SceneObject* parent = nullptr, float scale = 1) {
    return GameEffectManager::Instance().ShowEffect(name, {1, 2, 3}, parent, scale);
  }

  SceneObject& owner = SceneObject::Create("owner");
  // The template's own scale of 0.5 makes it visible whether the requested scale is multiplied
  // with it: a request for 2 must give 1.
  test::TemporaryAsset plain{"templates/Race/effects/plain.xml",
                             "<Object name='plain' scale='0.5'><BaseEffect/></Object>"};
  test::TemporaryAsset lasting{
      "templates/Race/effects/lasting.xml",
      "<Object name='lasting'><BaseEffect isAutoRecycle='false'/></Object>"};
};

TEST_F(EffectsTest, PlainEffectsAreReused) {
  SceneObject& rest = SceneObject::Create("rest");
  // Recycled effects are moved below the object with this component, which is how the test counts
  // them later.
  rest.AddComponent<NormalEffectStocker>();
  // The turned owner separates local from world coordinates, so a position that was applied in the
  // wrong space would not read (1, 2, 3) below.
  owner.GetTransform().SetEuler({0, 90, 0});
  BaseEffect* first = Show("plain", &owner, 2);
  BaseEffect* second = Show("plain");
  ASSERT_TRUE(first && second && first != second);
  EXPECT_EQ(first->GetTransform().GetLocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(first->GetTransform().GetLocalScale(), Vector3(1));
  EXPECT_EQ(second->GetTransform().GetPosition(), Vector3(1, 2, 3));
  // The automatic recycling is expected between 1.9 s and 2.1 s after the effects are shown.
  Run(1.9);
  EXPECT_TRUE(first->IsActiveAndEnabled());
  Run(0.2);
  EXPECT_FALSE(first->IsActiveAndEnabled());
  EXPECT_EQ(rest.GetChildren().size(), 2u);
  EXPECT_EQ(Show("plain", &owner, 3), second);  // the one that was recycled last
  // The scale is computed anew from the template on reuse: 0.5 * 3 = 1.5, whatever scale the
  // effect had before.
  EXPECT_EQ(second->GetTransform().GetLocalScale(), Vector3(1.5f));
  EXPECT_EQ(Show("no such effect"), nullptr);
}

// A handle refers to one showing of an effect, not to the object. After the object has been
// reused, the old handle must stay false, or its holder could end an effect that now belongs to
// somebody else.
TEST_F(EffectsTest, ReusedEffectIsDetachedFromOldOwner) {
  BaseEffect* effect = Show("lasting", &owner);
  const EffectHandle old(effect);
  EXPECT_TRUE(old);
  effect->Recycle();
  EXPECT_FALSE(old);
  ASSERT_EQ(Show("lasting"), effect);
  EXPECT_FALSE(old);
  effect->Recycle();
  effect->Recycle();  // harmless: it is not pooled twice
  // If the double recycling had put the object into the pool twice, both calls would return the
  // same effect.
  EXPECT_NE(Show("lasting"), Show("lasting"));
}

// A child of an inactive object would be inactive too, so the effect has to be shown without
// depending on the hidden owner, yet in the same place.
TEST_F(EffectsTest, EffectOnHiddenParentIsStillShown) {
  owner.SetActive(false);
  BaseEffect* effect = Show("lasting", &owner);
  EXPECT_TRUE(effect->IsActiveAndEnabled());
  EXPECT_EQ(effect->GetTransform().GetPosition(), Vector3(1, 2, 3));
}

TEST_F(EffectsTest, ParticlesFadeOutOnce) {
  const test::TemporaryAsset text(
      "templates/Race/effects/mist.xml",
      "<Object name='mist'><SimulateEffect duration='0.5' delayRecycle='true'"
      " changeRateDuration='0.4'/><ParticleSystem rate='50'/></Object>");
  // The references turn false once their object is destroyed, which the test relies on. A plain
  // pointer would dangle.
  const Ref<BaseEffect> effect = Show("mist");
  const Ref<ParticleSystem> mist = effect->GetComponent<ParticleSystem>();
  Run(0.7);
  ASSERT_TRUE(mist);
  EXPECT_LT(mist->rate, 25);
  // The fading starts at 0.5 s and lasts 0.4 s, so it should be over at 0.9 s. If this call
  // restarted it at 0.7 s, it would last until 1.1 s and the effect would still exist at the check
  // at 1.0 s.
  effect->Recycle();  // repeated, which does not restart the fading
  Run(0.3);
  EXPECT_FALSE(effect);
  // The faded rate must not leak into the next showing, which starts at the template's 50 again.
  EXPECT_EQ(Show("mist")->GetComponent<ParticleSystem>()->rate, 50);
}

TEST_F(EffectsTest, EndedTrailStaysInPlaceForAWhile) {
  const test::TemporaryAsset text("templates/Race/effects/band.xml",
                                  "<Object name='band'><TrailEffect isAutoRecycle='false'"
                                  " delayRecycle='true' delayDuration='0.5'/></Object>");
  const Ref<BaseEffect> effect = Show("band", &owner);
  effect->Recycle();
  // The owner moves after the trail has ended. The trail must already be detached, or it would
  // jump along with the owner during its remaining 0.5 s.
  owner.GetTransform().SetPosition({9, 9, 9});
  Run(0.4);
  ASSERT_TRUE(effect);
  EXPECT_EQ(effect->GetTransform().GetPosition(), Vector3(1, 2, 3));
  Run(0.2);
  EXPECT_FALSE(effect);
}

TEST_F(EffectsTest, DiceSpinUntilTheResultIsKnown) {
  auto* dice = dynamic_cast<DiceEffect*>(Show("wolfgang_skill_dice_effect"));
  ASSERT_NE(dice, nullptr);
  const engine::Transform& model = dice->GetObject().Find("diceFbx")->GetTransform();
  // Compares the rotation before and after one frame, so it also lets the dice turn a little
  // further.
  const auto isStill = [&] {
    const engine::Quaternion before = model.GetLocalRotation();
    RunFrames(1);
    return model.GetLocalRotation() == before;
  };
  EXPECT_FALSE(isStill());
  // The face with the number points forward.
  const Vector3 pips[] = {{0, 0, 1}, {0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, -1, 0}, {0, 0, -1}};
  for (int point = 1; point <= 6; ++point) {
    dice->StopRotation(point);
    const Vector3 seen = model.GetLocalRotation() * pips[point - 1];
    EXPECT_NEAR(seen.z, 1, 1e-5) << point;
  }
  EXPECT_TRUE(isStill());
  dice->StopRotation(9);  // counts as 6
  EXPECT_NEAR((model.GetLocalRotation() * pips[5]).z, 1, 1e-5);
}

TEST_F(EffectsTest, AfterimagesFollowEachOtherAndFade) {
  auto& box = owner.AddComponent<engine::MeshRenderer>();
  // A single triangle with all corners in one spot is enough, because only the number of copies
  // matters, not their look.
  box.mesh = &engine::Mesh::Create({.vertices = {{}, {}, {}}, .parts = {{0, 1, 2}}});
  auto& control = owner.AddComponent<Afterimage_control>();
  control.array_mesh_filter = {&box};
  control.play();
  Run(0.95);
  EXPECT_GE(control.GetCount(), 3);
  EXPECT_LE(control.GetCount(), 4);
  // Stopping prevents new images but doesn't remove the existing ones. They fade in their own time
  // and are gone 0.35 s later.
  control.stop();
  EXPECT_GE(control.GetCount(), 3);
  Run(0.35);
  EXPECT_EQ(control.GetCount(), 0);
  // With a lifetime of zero no image may remain, however long the effect plays.
  control.time_total_duration = 0;
  control.play();
  Run(0.2);
  EXPECT_EQ(control.GetCount(), 0);
}

}  // namespace
}  // namespace racer::race
