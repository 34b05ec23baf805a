/*
 * Drives animal athletes through the phases of their skills and checks which effects, materials
 * and afterimages they carry after each. Create copies a model from its template and puts it in
 * SkillNormal, Apply sends one phase, and Has asks the model's effect handler. Effects can start
 * at a phase or at an event in an animation clip, so some tests only change the phase while others
 * let time run or send the event by hand. The last test reads skill steps from template text and
 * compares the reported problems.
 */
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/effect_handler.h"
#include "race/effects/afterimage_control.h"
#include "race/effects/game_effect_manager.h"
#include "roster/model/anim_hero_anim.h"
#include "support/engine_test.h"

namespace racer::race {
namespace {

// Takes athletes through the phases of their skills, as the server does.
class SkillTest : public test::EngineTest {
 protected:
  // The default id is 102 for any species, yet the tests expect each species' own effects, so
  // these have to come from the template and not from the id.
  AthleteRunner& Create(const std::string& species, int modelId = 102) {
    const auto* source = engine::FindTemplate<AthleteRunner>("athletes/models/" + species);
    AthleteRunner& model = engine::Instantiate(*source);
    model.InitData({.ModelId = modelId}, false);
    model.RunSpeed = 9.8f;
    Apply(model, SkillFlagType::SkillNormal);
    return model;
  }
  // The value carries the dice result in the Wolfgang test; elsewhere it stays zero.
  static void Apply(AthleteRunner& model, SkillFlagType skill, float value = 0) {
    model.ChangeSkillType(skill, value);
    model.ChangeRunType(RunType::Normal);
  }
  static bool Has(const AthleteRunner& model, const char* effect) {
    return model.EffectHandler->FindEffect(effect) != nullptr;
  }
};

TEST_F(SkillTest, EverySpeciesShowsAndRemovesSkillEffects) {
  const struct {
    const char *species, *effect;
    // Tells two kinds of effects apart: Cat's trail is gone at SkillExit, while Lando's stays
    // through it and is removed only by SkillNormal.
    bool endsAtExit;
  } skills[] = {
      {"Lando", "102_Lando_Skill_TrailEffect", false},
      {"Cat", "202_Cat_Skill_Trail_Effect", true},
      {"Parrot", "402_Parrot_Skill_Right_Trail_Effect", true},
      {"Hippo", "602_Hippo_Trail_Effect", true},
      {"Bull", "702_Bull_Hat_Effect", true},
      {"Tony", "1002_Tony_Skill_Cloak_Effect", false},
      {"Elvis", "1102_Elvis_Skill_Trail_Effect", false},
      {"Pica", "1202_Pica_Skill_Trail_Effect", true},
      {"BigP", "1302_BigP_Skill_Trail_Effect", false},
      {"Bruno", "1402_Bruno_Skill_Trail_Effect", false},
      {"Nicholas", "1502_Nicholas_Skill_Trail_Effect", true},
      {"Bobby", "1602_Bobby_Skill_Trail_Effect", true},
      {"Oscar", "1702_Oscar_Skill_Trail_Effect", false},
      {"Labrador", "labrador_skill_trail", true},
      {"Max", "1902_Max_Skill_Trail_Effect", true},
      {"Vivi", "2102_Vivi_Skill_Trail_Effect", true},
      {"Taro", "2202_Taro_Skill_Trail_Effect", false},
      {"Adolph", "2302_Adolph_Skill_Trail_Effect", true},
      {"Clover", "2302_Adolph_Skill_Trail_Effect", true},
      {"Harry", "2402_Harry_Skill_Trail_Effect", true},
      {"Pudding", "2602_Pudding_Skill_Trail_Effect", true},
  };
  for (const auto& [species, effect, endsAtExit] : skills) {
    AthleteRunner& model = Create(species);
    Apply(model, SkillFlagType::Prepare);
    EXPECT_FALSE(Has(model, effect)) << species;
    Apply(model, SkillFlagType::SkillEnter);
    EXPECT_TRUE(Has(model, effect)) << species;
    Apply(model, SkillFlagType::SkillExit);
    EXPECT_EQ(Has(model, effect), !endsAtExit) << species;
    Apply(model, SkillFlagType::SkillNormal);
    EXPECT_FALSE(Has(model, effect)) << species;
  }
}

TEST_F(SkillTest, SomeEffectsStartAtAnimationEvents) {
  const struct {
    const char *species, *event, *effect;
  } cases[] = {{"Marmot", "skill", "302_Marmot_Drilling_Effect"},
               {"Parrot", "jump_up", "402_Parrot_Jump_Effect"},
               {"RedPanda", "skill_enter_end", "802_RedPanda_Skill_Trail_Effect"},
               {"Giraffe", "skill_enter", "902_Giraffe_Trail_Effect"},
               {"Taro", "skill", "2202_Taro_Floor_Effect"}};
  for (const auto& [species, event, effect] : cases) {
    AthleteRunner& model = Create(species);
    Apply(model, SkillFlagType::SkillEnter);
    EXPECT_FALSE(Has(model, effect)) << species;
    // The effect is missing right after SkillEnter because it waits for an event in the clip;
    // within 0.7 seconds the clip has sent it.
    Run(0.7);
    EXPECT_TRUE(Has(model, effect)) << species;
    // On other screens, the same clips have no effects.
    model.Complete();
    // Sends the event directly, as the clip would. Complete also has to have removed the effect
    // that was running, or the check would find the old one.
    model.AnimEventHandler(event);
    EXPECT_FALSE(Has(model, effect)) << species;
  }
}

TEST_F(SkillTest, WolfsTrailDependsOnDiceResult) {
  // The value given to Prepare chooses the trail: below 3 the first, from 3 to below 5 the second,
  // from 5 the third. So 2.9 and 3 differ, while 3 and 4.99 give the same one.
  const std::pair<float, const char*> throws[] = {{2.9f, "502_Wolfgang_Trail_Effect_1"},
                                                  {3, "502_Wolfgang_Trail_Effect_2"},
                                                  {4.99f, "502_Wolfgang_Trail_Effect_2"},
                                                  {5, "502_Wolfgang_Trail_Effect_3"}};
  // One model makes all the throws, so an effect left over from one would disturb the next.
  AthleteRunner& model = Create("Wolfgang");
  for (const auto& [value, trail] : throws) {
    Apply(model, SkillFlagType::Prepare, value);
    EXPECT_TRUE(Has(model, "wolfgang_skill_dice_effect"));
    Run(0.5);
    model.AnimEventHandler("impact_end");  // a hit does not stop the die
    Run(0.6);
    EXPECT_TRUE(Has(model, "502_Wolfgang_Dice_Show_Effect"));
    Apply(model, SkillFlagType::SkillEnter);
    EXPECT_FALSE(Has(model, "wolfgang_skill_dice_effect"));
    EXPECT_TRUE(Has(model, trail)) << value;
    Apply(model, SkillFlagType::SkillNormal);
    EXPECT_FALSE(Has(model, trail)) << value;
  }
  // If the skill is interrupted, the result of the throw is never shown.
  Run(1.1);
  // The wait before this lets the effects of the last throw run out, so that the final check
  // concerns only the interrupted one.
  Apply(model, SkillFlagType::Prepare, 6);
  Apply(model, SkillFlagType::SkillNormal);
  Run(1.1);
  EXPECT_FALSE(Has(model, "502_Wolfgang_Dice_Show_Effect"));
}

TEST_F(SkillTest, BullsRageCoversItAndRemovesAllEffects) {
  AthleteRunner& model = Create("Bull");
  // The trail starts before the skill, so its absence at the end shows that the skill has removed
  // it.
  model.PlayTrailEffect();
  Apply(model, SkillFlagType::SkillEnter);
  model.AnimEventHandler("impact_end");  // a hit must not make it redder
  // The two materials are the mesh's own and the layer of rage; a third would mean that the hit
  // had added another on top.
  for (const auto* mesh : model.GetSkinMeshes()) EXPECT_EQ(mesh->materials.size(), 2u);
  Apply(model, SkillFlagType::SkillNormal);
  for (const auto* mesh : model.GetSkinMeshes()) EXPECT_EQ(mesh->materials.size(), 1u);
  EXPECT_FALSE(Has(model, "Run_Trailing"));
}

TEST_F(SkillTest, CatHasAfterimagesOnlyDuringSkill) {
  AthleteRunner& model = Create("Cat");
  const auto& images = *model.GetComponent<Afterimage_control>();
  Apply(model, SkillFlagType::SkillEnter);
  Run(0.3);
  EXPECT_GT(images.GetCount(), 0);
  Apply(model, SkillFlagType::SkillNormal);
  // Images taken before the skill ended may linger a little, but half a second later none may be
  // left.
  Run(0.5);
  EXPECT_EQ(images.GetCount(), 0);
}

TEST_F(SkillTest, DiggersAndFliersHaveNoTrailDuringSkill) {
  for (const auto& [species, id, hasTrail] :
       {std::tuple("Marmot", 302, false), std::tuple("Parrot", 402, false),
        std::tuple("Lando", 102, true)}) {
    AthleteRunner& model = Create(species, id);
    Apply(model, SkillFlagType::SkillEnter);
    // Asks for the trail after the skill has begun, so for Marmot and Parrot it must not start at
    // all.
    model.PlayTrailEffect();
    EXPECT_EQ(Has(model, "Run_Trailing"), hasTrail) << species;
  }
}

TEST_F(SkillTest, StepsThatCannotRunAreReported) {
  // A null message marks the valid step, which must report nothing. The at attribute may hold a
  // phase or a clip event, which is why SkilEnter is reported as a bad trigger but jump_up as an
  // event that the clips lack.
  const std::pair<const char*, const char*> cases[] = {
      {"at='SkilEnter'", "step:1: \"SkilEnter\" is not a valid SkillTrigger"},
      {"at='jump_up'", "step:1: no clip of the athlete has the event \"jump_up\""},
      {"at='SkillEnter' plays='Skil'", "step:1: there is no state \"Skil\""},
      {"at='SkillEnter' ends='no_effect'", "step:1: there is no effect \"no_effect\""},
      {"at='SkillEnter' shows='no_effect=body'", "step:1: there is no effect \"no_effect\""},
      {"at='SkillEnter' plays='Skill'", nullptr}};
  for (const auto& [step, message] : cases) {
    std::vector<std::string> problems;
    const std::string text = fmt::format(
        "<Object name='x'><Athlete species='Lando'/><AnimalSkillBase><steps><item {}/></steps>"
        "</AnimalSkillBase></Object>",
        step);
    engine::Destroy(engine::ReadTemplate(text, "step", problems));
    // Compares the whole list, so one mistake must give exactly one message. The word step in it
    // comes from the name given to ReadTemplate.
    EXPECT_EQ(problems, message ? std::vector<std::string>{message} : std::vector<std::string>())
        << step;
  }
}

}  // namespace
}  // namespace racer::race
