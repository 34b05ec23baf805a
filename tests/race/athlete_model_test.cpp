/*
 * Creates athlete models and checks their animation, effects, clothes and reuse. SoldierUtil
 * delivers a model through a callback some frames after the request, so the fixture runs frames
 * before it hands the model out. The tests then change skill, run type or clothes and read the
 * result from the animator and the bones. ResetSoldier gives a model back, and a later request can
 * receive the same object, which therefore must not keep anything from its former use.
 */
#include "engine/animation/animator.h"
#include "engine/data/assets.h"
#include "engine/input/input.h"
#include "engine/task/load_ticket.h"
#include "proto/battle_response.pb.h"
#include "race/athlete/anim_hero_anim.h"
#include "race/athlete/dress_up_handler.h"
#include "race/athlete/effect_color_handler.h"
#include "race/athlete/effect_handler.h"
#include "race/athlete/high_five_anim.h"
#include "race/athlete/operate_handler.h"
#include "race/athlete/soldier_util.h"
#include "race/effects/game_effect_manager.h"
#include "support/engine_test.h"

namespace racer::race {
namespace {

using engine::SceneObject;

constexpr int LandoId = 102, MarmotId = 302, WolfgangId = 502, HatCap = 3320, HatCrown = 3420;

class AthleteModelTest : public test::EngineTest {
 protected:
  SoldierRunBase& Create(const BigAnimalData& data) {
    SoldierRunBase* made = nullptr;
    SoldierUtil::CreateAnimal(data, {1, 2, 3}, &stage, true,
                              engine::LoadTicket(stage, loads[asked++]),
                              [&](SoldierRunBase& model) { made = &model; });
    RunFrames(2);
    // The function returns a reference, so a model that did not arrive can only be reported by an
    // exception.
    if (!made) throw std::runtime_error("no model came");
    return *made;
  }
  SoldierRunBase& Create(int modelId) { return Create({.ModelId = modelId}); }
  // As the frame engine does with each frame.
  static void Apply(SoldierRunBase& model, SkillFlagType skill, RunType run = RunType::Normal) {
    // The skill comes first, so that the run type meets the new skill state: Normal is ignored
    // after SkillEnter, but leads back to Run after SkillNormal.
    model.ChangeSkillType(skill, 0);
    model.ChangeRunType(run);
  }
  static std::string GetState(const SoldierRunBase& model) {
    const auto* state = model.anim->GetAnimator().GetState();
    return state ? state->name : "";
  }

  SceneObject& stage = SceneObject::Create("stage");
  // Limits a test to 64 calls of Create; the test of all species needs 26.
  std::uint32_t loads[64] = {};
  int asked = 0;
};

TEST_F(AthleteModelTest, EverySpeciesAndEveryUnknownOneHasAModel) {
  for (const int id :
       {102,  202,  302,  402,  502,  602,  702,  802,  902,  1002, 1102, 1202, 1302,
        1402, 1502, 1602, 1702, 1802, 1902, 2102, 2202, 2302, 2402, 2502, 2602, 999902}) {
    SoldierRunBase& model = Create(id);
    // The unknown 999902 gets a model as well, and keeps its own id instead of taking that of the
    // model shown.
    EXPECT_EQ(model.BigAnimalData.ModelId, id);
    EXPECT_EQ(GetState(model), "Idle") << id;
    EXPECT_EQ(model.GetTransform().GetLocalPosition(), engine::Vector3(1, 2, 3));
    EXPECT_TRUE(model.body && model.boneBody && model.modelRoot && model.headTop) << id;
    model.ResetSoldier();
  }
}

TEST_F(AthleteModelTest, AModelThatWasGivenBackComesAgainAsNew) {
  // Everything from here to the reset leaves a trace, namely skin, skill, speed, flags, scale,
  // colour and a spin, which the second half expects to be gone.
  SoldierRunBase& first = Create({.ModelId = LandoId, .SkinId = 1020232});
  Apply(first, SkillFlagType::SkillEnter);
  first.RunSpeed = 12;
  first.GoldTrail = first.CantClick = true;
  first.body->GetTransform().SetLocalScale(1.5f);
  first.EffectColorHandler->ChangeColor({0, 0, 0, 1}, 5);
  first.OperateHandler->OperateToSlide();
  Run(0.1);
  first.ResetSoldier();
  // Giving a model back twice must have no further effect.
  first.ResetSoldier();
  RunFrames(1);

  SoldierRunBase& second = Create(LandoId);
  // Shows that the object really is reused. A new one would pass the checks below without proving
  // anything.
  ASSERT_EQ(&second, &first);
  EXPECT_EQ(second.RunType, RunType::None);
  EXPECT_EQ(second.SkillFlagType, SkillFlagType::None);
  EXPECT_FALSE(second.GoldTrail || second.CantClick);
  EXPECT_EQ(second.RunSpeed, 0);
  EXPECT_EQ(second.body->GetTransform().GetLocalScale(), engine::Vector3(1));
  EXPECT_EQ(second.modelRoot->GetTransform().GetLocalRotation(), engine::Quaternion(1, 0, 0, 0));
  EXPECT_EQ(second.EffectHandler->FindEffect("102_Lando_Skill_TrailEffect"), nullptr);
  const auto* plain = engine::FindAsset<engine::AthleteSkin>("Lando");
  // The first use had another skin and a changed colour, so the material has to be that of the
  // plain skin again.
  EXPECT_EQ(second.GetSkinMeshes()[0]->materials[0], plain->materials[0]);
  EXPECT_EQ(second.FindBone("Hat_root")->GetChildren().size(), 0u);  // the golden lion's crown
}

TEST_F(AthleteModelTest, NothingComesForSomebodyWhoNoLongerWaits) {
  int came = 0;
  const auto ask = [&] {
    SoldierUtil::CreateAnimal({.ModelId = LandoId}, {}, nullptr, false,
                              engine::LoadTicket(stage, loads[0]),
                              [&](SoldierRunBase&) { ++came; });
  };
  // Both requests share loads[0], so the second one overtakes the first and only one callback
  // comes.
  ask();
  ask();
  RunFrames(2);
  EXPECT_EQ(came, 1);
}

TEST_F(AthleteModelTest, RunFollowsTheServerExceptInASkill) {
  SoldierRunBase& model = Create(LandoId);
  const auto expect = [&](const char* state, RunType type) {
    // The state is read one frame later, when the animator has taken up the change.
    RunFrames(1);
    EXPECT_EQ(GetState(model), state);
    EXPECT_EQ(model.RunType, type);
  };
  Apply(model, SkillFlagType::SkillNormal, RunType::Sprint);
  expect("Sprint", RunType::Sprint);
  EXPECT_NE(model.EffectHandler->FindEffect("Run_Trailing"), nullptr);
  Apply(model, SkillFlagType::SkillNormal, RunType::SlowRun);
  expect("ExhaustedRun", RunType::SlowRun);
  // The trail belongs to the sprint and has to end with it.
  EXPECT_EQ(model.EffectHandler->FindEffect("Run_Trailing"), nullptr);
  Apply(model, SkillFlagType::SkillEnter, RunType::Normal);
  expect("Skill", RunType::Skill);
  // A hit interrupts the skill's pose, not the skill.
  model.anim->Impact();
  // Only the animation changes. RunType stays Skill, which is how the pose is found again after
  // the hit.
  expect("Impact", RunType::Skill);
  // Stands in for the event at the end of the hit animation.
  model.AnimEventHandler("impact_end");
  expect("Skill", RunType::Skill);
  Apply(model, SkillFlagType::SkillNormal, RunType::Normal);
  expect("Run", RunType::Normal);
  model.Complete();
  expect("Idle", RunType::None);
}

TEST_F(AthleteModelTest, StepsMatchTheSpeedOfTheRun) {
  SoldierRunBase& model = Create(LandoId);
  model.anim->Run();
  // The rate rises evenly from 0.6 at speed 3 to 2 at speed 20, that is 0.6 + (speed - 3) * 1.4 /
  // 17. For 6.4 this gives 0.6 + 3.4 * 1.4 / 17 = 0.88.
  const std::pair<float, float> speeds[] = {{3, 0.6f}, {6.4f, 0.88f}, {9.8f, 1.16f}, {20, 2}};
  for (const auto& [run, play] : speeds) {
    model.RunSpeed = run;
    model.anim->UpdateAnimatorSpeed();
    EXPECT_NEAR(model.anim->GetAnimator().speed, play, 1e-4) << run;
  }
  model.anim->Sprint();  // keeps it
  model.RunSpeed = 6;
  model.anim->UpdateAnimatorSpeed();
  // A run at speed 6 would play at about 0.85, but the sprint holds the 2 set before.
  EXPECT_EQ(model.anim->GetAnimator().speed, 2);
}

TEST_F(AthleteModelTest, ATappedAthleteWincesAndStandsIdleAgain) {
  SoldierRunBase& model = Create(LandoId);
  model.Click3D();
  Run(0.3);
  EXPECT_EQ(GetState(model), "Impact");
  model.Click3D();
  Run(0.3);
  EXPECT_EQ(GetState(model), "Impact");
  Run(0.2);
  // This is 0.8 s after the first tap and 0.5 s after the second; by then the pose has to be over,
  // although it was tapped again in between.
  EXPECT_EQ(GetState(model), "Idle");
  model.CantClick = true;
  model.Click3D();
  RunFrames(1);
  EXPECT_EQ(GetState(model), "Idle");
}

TEST_F(AthleteModelTest, AHighFiveWaitsForThePlayersHand) {
  SoldierRunBase& model = Create(LandoId);
  auto& highFive = model.GetObject().AddComponent<HighFiveAnim>();
  int done = 0, ignored = 0;
  highFive.PlayHighFiveEnter([&] { ++done; });
  // A second request during the first is dropped together with its callback, hence the 0 for
  // ignored at the end.
  highFive.PlayHighFiveEnter([&] { ++ignored; });
  const auto tap = [&](engine::Vector2 point) {
    engine::Input::FeedTouch(0, engine::TouchPhase::Began, point);
    // Press and release each get a frame, so that both are seen as separate steps.
    RunFrames(1);
    engine::Input::FeedTouch(0, engine::TouchPhase::Ended, point);
    RunFrames(1);
  };
  Run(1);
  EXPECT_EQ(GetState(model), "HighFiveA");
  // Misses the hand, so the athlete goes on waiting.
  tap({500, 500});
  Run(3);
  EXPECT_EQ(GetState(model), "HighFiveC");  // asks again
  tap({10, 10});                            // without a camera the hand is in the corner
  EXPECT_EQ(GetState(model), "HighFiveD");
  Run(3);
  // The callback comes once, after the answer to the tap has played.
  EXPECT_EQ(done, 1);
  EXPECT_EQ(ignored, 0);
}

TEST_F(AthleteModelTest, SpinsReplaceEachOtherAndTheLastOneStraightensTheModel) {
  SoldierRunBase& model = Create(LandoId);
  const auto isStraight = [&] {
    return model.modelRoot->GetTransform().GetLocalRotation() == engine::Quaternion(1, 0, 0, 0);
  };
  model.OperateHandler->OperateToSlide();
  Run(0.1);
  EXPECT_FALSE(isStraight());
  model.OperateHandler->OperateToAttack();  // 0.8 s
  Run(0.4);
  // Starts in the middle of the attack, so the attack must not turn the model any further.
  model.OperateHandler->OperateToSlideEnd();
  EXPECT_FALSE(isStraight());
  EXPECT_EQ(model.EffectHandler->FindEffect("operate_slide"), nullptr);
  Run(0.5);
  // Whatever angle the earlier spins had reached, the last one has to end at the identity
  // rotation, written here with w first.
  EXPECT_TRUE(isStraight());
}

TEST_F(AthleteModelTest, FashionTakesThePlaceOfWhatTheSkinBrings) {
  SoldierRunBase& model = Create({.ModelId = LandoId, .SkinId = 1020232});
  const SceneObject& head = *model.FindBone("Hat_root");
  // Lists the children of the hat bone, each followed by a space, so a second hat would show in
  // the comparison.
  const auto wears = [&] {
    std::string names;
    for (const SceneObject* item : head.GetChildren()) names += item->GetName() + " ";
    return names;
  };
  const auto put = [&](std::vector<std::pair<FashionPartType, int>> items) {
    // Replaces the whole outfit: a part that is not listed counts as taken off.
    model.BigAnimalData.FashionDict.clear();
    for (const auto& [part, item] : items) model.BigAnimalData.FashionDict[part] = item;
    model.DressUpHandler->RefreshDressUp();
  };
  EXPECT_EQ(wears(), "HatCrown ");
  put({{FashionPartType::Hat, HatCap}});
  RunFrames(2);
  EXPECT_EQ(wears(), "HatCap ");
  put({});
  // The skin's own hat returns at once, without a frame for loading, whereas the cap above needed
  // two.
  EXPECT_EQ(wears(), "HatCrown ");
  // Taken off before it came, and changed before it came.
  put({{FashionPartType::Hat, HatCap}});
  put({});
  RunFrames(2);
  // The cap finishes loading after it was taken off and must not be put on any more.
  EXPECT_EQ(wears(), "HatCrown ");
  put({{FashionPartType::Hat, HatCap}});
  put({{FashionPartType::Hat, HatCrown}});
  RunFrames(2);
  // The count shows that neither the late cap nor the crown of the skin is left beside the chosen
  // hat.
  EXPECT_EQ(head.GetChildren().size(), 1u);
  model.ResetSoldier();
  // The hat has to leave the bone within the call, so the next user of the model does not inherit
  // it.
  EXPECT_EQ(head.GetChildren().size(), 0u);
}

TEST_F(AthleteModelTest, AthletesOfARaceComeInTheirClothes) {
  response::AthleteInfo info;
  info.set_athletemodelid(LandoId);
  info.add_clothes(HatCap);
  // Both items are hats, and the first one listed wins.
  info.add_clothes(HatCrown);  // only one hat
  info.add_clothes(1);         // no item
  auto& trait = *info.add_traitmap();
  trait.set_key(1526);
  trait.set_value(2);
  SoldierRunBase* model = nullptr;
  SoldierUtil::CreateAnimal(info, engine::LoadTicket(stage, loads[0]),
                            [&](SoldierRunBase& made) { model = &made; });
  // Leaves time for the model and then for its hat, which is loaded as well.
  RunFrames(3);
  ASSERT_NE(model, nullptr);
  // The message carries its traits as a list of entries, which has to arrive as a dictionary: 1526
  // leads to 2.
  EXPECT_EQ(model->BigAnimalData.TraitDict.find(1526)->second, 2);
  const auto& hats = model->FindBone("Hat_root")->GetChildren();
  // Has to stop the test on failure, because the first hat is read next.
  ASSERT_EQ(hats.size(), 1u);
  EXPECT_EQ(hats[0]->GetName(), "HatCap");
}

}  // namespace
}  // namespace racer::race
