/*
 * Checks athlete models from their creation to their reset: body parts, animation and clothes.
 * Models and clothes arrive some frames after they are requested, so the tests run frames before
 * they look. Create hides that wait and hands over a finished model, while the test about canceled
 * loads makes its requests directly. The clothes test changes the model's data first and then asks
 * the handler to refresh, which is the order the handler relies on.
 */
#include "roster/model/anim_hero_anim.h"
#include "roster/model/dress_up_handler.h"
#include "roster/model/soldier_run_base.h"
#include "roster/model/soldier_util.h"
#include "support/engine_test.h"

namespace racer::roster {
namespace {

using engine::SceneObject;

constexpr int LandoId = 102, HatCap = 3320, HatCrown = 3420;

class AthleteModelTest : public test::EngineTest {
 protected:
  // Each model gets its own load counter, because a new ticket on the same counter cancels the
  // load before it. There are 64, and the longest test uses 26. A model that does not arrive
  // within two frames throws, so the returned reference is valid.
  SoldierRunBase& Create(const BigAnimalData& data) {
    SoldierRunBase* made = nullptr;
    SoldierUtil::CreateAnimal(data, {1, 2, 3}, &stage, true,
                              engine::LoadTicket(stage, loads[asked++]),
                              [&](SoldierRunBase& model) { made = &model; });
    RunFrames(2);
    if (!made) throw std::runtime_error("no model was created");
    return *made;
  }
  SoldierRunBase& Create(int modelId) { return Create({.ModelId = modelId}); }
  static std::string GetState(const SoldierRunBase& model) {
    const auto* state = model.anim->GetAnimator().GetState();
    return state ? state->name : "";
  }

  SceneObject& stage = SceneObject::Create("stage");
  std::uint32_t loads[64] = {};
  int asked = 0;
};

TEST_F(AthleteModelTest, EverySpeciesHasAModelEvenUnknownOnes) {
  for (const int id :
       {102,  202,  302,  402,  502,  602,  702,  802,  902,  1002, 1102, 1202, 1302,
        1402, 1502, 1602, 1702, 1802, 1902, 2102, 2202, 2302, 2402, 2502, 2602, 999902}) {
    SoldierRunBase& model = Create(id);
    // The unknown species 999902 also keeps the id it was asked for, although it has to show some
    // other model.
    EXPECT_EQ(model.BigAnimalData.ModelId, id);
    EXPECT_EQ(GetState(model), "Idle") << id;
    EXPECT_EQ(model.GetTransform().GetLocalPosition(), engine::Vector3(1, 2, 3));
    EXPECT_TRUE(model.body && model.boneBody && model.modelRoot && model.headTop) << id;
    model.ResetSoldier();
  }
}

TEST_F(AthleteModelTest, NewRequestCancelsPreviousLoad) {
  int came = 0;
  const auto ask = [&] {
    // Both requests share loads[0], so the second ticket outdates the first and only one callback
    // may come.
    SoldierUtil::CreateAnimal({.ModelId = LandoId}, {}, nullptr, false,
                              engine::LoadTicket(stage, loads[0]),
                              [&](SoldierRunBase&) { ++came; });
  };
  ask();
  ask();
  RunFrames(2);
  EXPECT_EQ(came, 1);
}

TEST_F(AthleteModelTest, AnimationMatchesRunningSpeed) {
  SoldierRunBase& model = Create(LandoId);
  model.anim->Run();
  // The pairs lie on one line: each 3.4 of running speed adds 0.28 of playback. A speed of 20 is
  // five such steps above 3, which gives 0.6 + 5 * 0.28 = 2.
  const std::pair<float, float> speeds[] = {{3, 0.6f}, {6.4f, 0.88f}, {9.8f, 1.16f}, {20, 2}};
  for (const auto& [run, play] : speeds) {
    model.RunSpeed = run;
    model.anim->UpdateAnimatorSpeed();
    EXPECT_NEAR(model.anim->GetAnimator().speed, play, 1e-4) << run;
  }
  model.anim->Sprint();  // keeps the playback speed
  model.RunSpeed = 6;
  model.anim->UpdateAnimatorSpeed();
  // The 2 is left from the last pass of the loop; a running speed of 6 would otherwise give about
  // 0.85.
  EXPECT_EQ(model.anim->GetAnimator().speed, 2);
}

TEST_F(AthleteModelTest, TappedAthleteFlinchesThenIdles) {
  SoldierRunBase& model = Create(LandoId);
  model.Click3D();
  Run(0.3);
  EXPECT_EQ(GetState(model), "Impact");
  // This tap comes in the middle of the first flinch and must not break it off.
  model.Click3D();
  Run(0.3);
  EXPECT_EQ(GetState(model), "Impact");
  Run(0.2);
  EXPECT_EQ(GetState(model), "Idle");
  model.CantClick = true;
  model.Click3D();
  RunFrames(1);
  EXPECT_EQ(GetState(model), "Idle");
}

TEST_F(AthleteModelTest, FashionReplacesItemsOfTheSkin) {
  SoldierRunBase& model = Create({.ModelId = LandoId, .SkinId = 1020232});
  const SceneObject& head = *model.FindBone("Hat_root");
  const auto wears = [&] {
    std::string names;
    for (const SceneObject* item : head.GetChildren()) names += item->GetName() + " ";
    return names;
  };
  const auto put = [&](std::vector<std::pair<FashionPartType, int>> items) {
    model.BigAnimalData.FashionDict.clear();
    for (const auto& [part, item] : items) model.BigAnimalData.FashionDict[part] = item;
    model.DressUpHandler->RefreshDressUp();
  };
  EXPECT_EQ(wears(), "HatCrown ");
  put({{FashionPartType::Hat, HatCap}});
  RunFrames(2);
  EXPECT_EQ(wears(), "HatCap ");
  put({});
  // No frame runs before this check: the skin's own hat must return at once when the fashion is
  // taken off.
  EXPECT_EQ(wears(), "HatCrown ");
  // Hats may be taken off or replaced before they have loaded.
  put({{FashionPartType::Hat, HatCap}});
  put({});
  RunFrames(2);
  EXPECT_EQ(wears(), "HatCrown ");
  put({{FashionPartType::Hat, HatCap}});
  // Two loads are now under way for the same place, and only the later one may leave a hat.
  put({{FashionPartType::Hat, HatCrown}});
  RunFrames(2);
  EXPECT_EQ(head.GetChildren().size(), 1u);
  model.ResetSoldier();
  EXPECT_EQ(head.GetChildren().size(), 0u);
}

}  // namespace
}  // namespace racer::roster
