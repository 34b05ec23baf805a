/*
 * Exercises the models of race athletes: how they are created, dressed, animated, turned by the
 * player's operations, and returned for reuse. The fixture requests a model and runs frames until
 * it can be handed over, and the tests then change its state and run further frames before they
 * look at the result. What they look at is the animator's current state, the effects found by
 * name, the rotation of the model's root and the objects hanging from its bones. State changes
 * come in pairs, skill type first and run type second, and the skill may override the run type.
 */
#include "race/athlete/athlete_runner.h"

#include "engine/data/assets.h"
#include "engine/input/input.h"
#include "proto/battle_response.pb.h"
#include "race/athlete/effect_color_handler.h"
#include "race/athlete/effect_handler.h"
#include "race/athlete/high_five_anim.h"
#include "race/athlete/operate_handler.h"
#include "roster/model/anim_hero_anim.h"
#include "support/engine_test.h"

namespace racer::race {
namespace {

using engine::SceneObject;

constexpr int LandoId = 102, HatCap = 3320, HatCrown = 3420;

class AthleteRunnerTest : public test::EngineTest {
 protected:
  // The model arrives through a callback, so the pointer is captured by reference and two frames
  // are run before it is read. `asked` only grows, and `loads` has eight counters, so one test can
  // request at most eight models. A model that doesn't arrive throws, since a null reference could
  // not be returned.
  AthleteRunner& Create(const response::AthleteInfo& info) {
    AthleteRunner* made = nullptr;
    AthleteRunner::Create(info, engine::LoadTicket(stage, loads[asked++]),
                          [&](AthleteRunner& model) { made = &model; });
    RunFrames(2);
    if (!made) throw std::runtime_error("no model was created");
    return *made;
  }
  AthleteRunner& Create(int modelId, int skinId = 0) {
    response::AthleteInfo info;
    info.set_athletemodelid(modelId);
    info.set_skinid(skinId);
    return Create(info);
  }
  // Applies a state as the frame engine does in each frame.
  static void Apply(AthleteRunner& model, SkillFlagType skill, RunType run = RunType::Normal) {
    model.ChangeSkillType(skill, 0);
    model.ChangeRunType(run);
  }
  // An animator that has no state yet gives an empty name, so a comparison fails with a readable
  // message instead of a crash.
  static std::string GetState(const AthleteRunner& model) {
    const auto* state = model.anim->GetAnimator().GetState();
    return state ? state->name : "";
  }

  // The stage and the load counters belong to the fixture, so they remain valid while a request
  // made in Create is pending.
  SceneObject& stage = SceneObject::Create("stage");
  std::uint32_t loads[8] = {};
  int asked = 0;
};

// Changes as much of a model as possible, gives it back and asks for the same athlete again with
// the default skin. Whatever the reset forgets would show up on the next athlete that gets this
// object.
TEST_F(AthleteRunnerTest, RecycledModelIsReset) {
  AthleteRunner& first = Create(LandoId, 1020232);
  Apply(first, SkillFlagType::SkillEnter);
  first.RunSpeed = 12;
  first.GoldTrail = first.CantClick = true;
  first.body->GetTransform().SetLocalScale(1.5f);
  first.EffectColorHandler->ChangeColor({0, 0, 0, 1}, 5);
  first.OperateHandler->OperateToSlide();
  // The slide needs some time to turn the root. Without it the rotation check further down would
  // pass even if the rotation were not reset.
  Run(0.1);
  first.ResetSoldier();
  // The repeated reset is deliberate: giving a model back twice must leave it usable for the next
  // request.
  first.ResetSoldier();
  RunFrames(1);

  AthleteRunner& second = Create(LandoId);
  // The rest has a meaning only if the object is reused. A newly made model would have the default
  // values anyway, so the test stops here if the addresses differ.
  ASSERT_EQ(&second, &first);
  EXPECT_EQ(second.RunType, RunType::None);
  EXPECT_EQ(second.SkillFlagType, SkillFlagType::None);
  EXPECT_FALSE(second.GoldTrail || second.CantClick);
  EXPECT_EQ(second.RunSpeed, 0);
  EXPECT_EQ(second.body->GetTransform().GetLocalScale(), engine::Vector3(1));
  EXPECT_EQ(second.modelRoot->GetTransform().GetLocalRotation(), engine::Quaternion(1, 0, 0, 0));
  EXPECT_EQ(second.EffectHandler->FindEffect("102_Lando_Skill_TrailEffect"), nullptr);
  const auto* plain = engine::FindAsset<engine::AthleteSkin>("Lando");
  // The first request had another skin, so the material is compared with the one in the default
  // skin's own asset.
  EXPECT_EQ(second.GetSkinMeshes()[0]->materials[0], plain->materials[0]);
  EXPECT_EQ(second.FindBone("Hat_root")->GetChildren().size(), 0u);  // no golden lion's crown
}

// Walks one model through running, a skill, a hit and the finish, comparing the animator's state
// with the run type after each change. The two can differ: during a hit the state is Impact while
// the run type remains Skill.
TEST_F(AthleteRunnerTest, AnimationFollowsServerExceptDuringSkill) {
  AthleteRunner& model = Create(LandoId);
  const auto expect = [&](const char* state, RunType type) {
    RunFrames(1);
    EXPECT_EQ(GetState(model), state);
    EXPECT_EQ(model.RunType, type);
  };
  Apply(model, SkillFlagType::SkillNormal, RunType::Sprint);
  expect("Sprint", RunType::Sprint);
  EXPECT_NE(model.EffectHandler->FindEffect("Run_Trailing"), nullptr);
  Apply(model, SkillFlagType::SkillNormal, RunType::SlowRun);
  expect("ExhaustedRun", RunType::SlowRun);
  EXPECT_EQ(model.EffectHandler->FindEffect("Run_Trailing"), nullptr);
  // The server's run type is Normal here, but entering a skill wins, so the model reports Skill
  // until the skill type goes back to SkillNormal.
  Apply(model, SkillFlagType::SkillEnter, RunType::Normal);
  expect("Skill", RunType::Skill);
  // A hit interrupts the skill's pose, not the skill.
  model.anim->Impact();
  expect("Impact", RunType::Skill);
  model.AnimEventHandler("impact_end");
  expect("Skill", RunType::Skill);
  Apply(model, SkillFlagType::SkillNormal, RunType::Normal);
  expect("Run", RunType::Normal);
  model.Complete();
  expect("Idle", RunType::None);
}

TEST_F(AthleteRunnerTest, HighFiveWaitsForTap) {
  AthleteRunner& model = Create(LandoId);
  auto& highFive = model.GetObject().AddComponent<HighFiveAnim>();
  int done = 0, ignored = 0;
  highFive.PlayHighFiveEnter([&] { ++done; });
  // A second request during a running high five is dropped along with its callback. At the end
  // `done` is 1 and `ignored` is still 0.
  highFive.PlayHighFiveEnter([&] { ++ignored; });
  // Began and Ended get a frame each, so the game sees a press followed by a release.
  const auto tap = [&](engine::Vector2 point) {
    engine::Input::FeedTouch(0, engine::TouchPhase::Began, point);
    RunFrames(1);
    engine::Input::FeedTouch(0, engine::TouchPhase::Ended, point);
    RunFrames(1);
  };
  Run(1);
  EXPECT_EQ(GetState(model), "HighFiveA");
  // This tap misses the hand. The sequence therefore goes on waiting and reaches HighFiveC, where
  // an accepted tap would have led to HighFiveD.
  tap({500, 500});
  Run(3);
  EXPECT_EQ(GetState(model), "HighFiveC");  // invites the player again
  tap({10, 10});                            // without a camera, the hand is in the corner
  EXPECT_EQ(GetState(model), "HighFiveD");
  Run(3);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(ignored, 0);
}

// Two turns overlap: an endless slide and an attack of limited length. Ending the slide must not
// cut off the attack, and the attack must leave the root without any rotation when it is over.
TEST_F(AthleteRunnerTest, LastSpinStraightensTheModel) {
  AthleteRunner& model = Create(LandoId);
  const auto isStraight = [&] {
    // The quaternion's first number is w, so 1, 0, 0, 0 means no rotation.
    return model.modelRoot->GetTransform().GetLocalRotation() == engine::Quaternion(1, 0, 0, 0);
  };
  model.OperateHandler->OperateToSlide();
  Run(0.1);
  EXPECT_FALSE(isStraight());
  model.OperateHandler->OperateToAttack();  // 0.8 s
  Run(0.4);
  // The slide ends 0.4 s into the attack's 0.8 s, so the model is still turned although the
  // slide's effect is already gone. After another 0.5 s, 0.9 s in all, the attack is over as well.
  model.OperateHandler->OperateToSlideEnd();
  EXPECT_FALSE(isStraight());
  EXPECT_EQ(model.EffectHandler->FindEffect("operate_slide"), nullptr);
  Run(0.5);
  EXPECT_TRUE(isStraight());
}

// Clothes are taken in the order of the list. The cap comes first and keeps the place on the head,
// the crown finds it occupied, and the unknown id is passed over without spoiling the rest.
TEST_F(AthleteRunnerTest, AthletesWearTheirClothesInRace) {
  response::AthleteInfo info;
  info.set_athletemodelid(LandoId);
  info.add_clothes(HatCap);
  info.add_clothes(HatCrown);  // only one hat
  info.add_clothes(1);         // not an item
  auto& trait = *info.add_traitmap();
  trait.set_key(1526);
  trait.set_value(2);
  const AthleteRunner& model = Create(info);
  RunFrames(1);
  EXPECT_EQ(model.BigAnimalData.TraitDict.find(1526)->second, 2);
  const auto& hats = model.FindBone("Hat_root")->GetChildren();
  // Stops the test if the count is wrong, because the next line reads the first element.
  ASSERT_EQ(hats.size(), 1u);
  EXPECT_EQ(hats[0]->GetName(), "HatCap");
}

}  // namespace
}  // namespace racer::race
