/*
 * Sends server events and lists of effects to their handlers and checks that the right unit
 * reacts, then covers emojis, clamping, the skill bar and the trail of an athlete that is moved.
 * UnitEventsTest puts two athletes and a cow into the shared GameCoreManager, where the handlers
 * find units by id; Thing and Parcel record the calls that reach them. A trigger names two units,
 * and the event type decides which of them is addressed. SkillSliderTest does without the manager
 * and feeds the bar frame by frame.
 */
#include "core/platform/reg.h"
#include "engine/data/templates.h"
#include "engine/effects/trail.h"
#include "engine/scene/copy.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/effect_handler.h"
#include "race/units/carry_unit.h"
#include "race/units/emoji_info.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_running.h"
#include "race/units/head_widgets.h"
#include "race/units/interact_unit.h"
#include "race/units/server_effect_handler.h"
#include "race/units/server_event_handler.h"
#include "race/units/unit_effect.h"
#include "race/units/unit_types.h"
#include "race/units/unit_utils.h"
#include "roster/model/anim_hero_anim.h"
#include "support/engine_test.h"

namespace racer::race {
namespace {

using engine::SceneObject;
using engine::Vector3;

constexpr int Lando = 1, Cat = 2, Cow = 50, Bomb = 70;

// Records the events that reach it.
class Thing : public InteractUnit {
 public:
  std::string log;
  void UpdateItemInternal() override {}
  void TriggerToAttack(const response::EventTrigger&) override { log += "attacks "; }
  void TriggerToBeHit(const response::EventTrigger&) override { log += "hit "; }
  void TriggerToDie(const response::EventTrigger&) override { log += "dies "; }
};

class Parcel : public CarryUnit {
 public:
  // Holds the ids of sender and receiver; a pair of zeros means that nothing has been received.
  std::pair<int, int> flight;
  void UpdateInternal() override {}
  void RecycleInternal() override {}
  void OperateToTrigger() override {}
  void OnReceive(const AthleteUnitFullData& from, const AthleteUnitFullData& to) override {
    flight = {from.Data->UnitId, to.Data->UnitId};
  }
};

// The unit affected comes first, then the unit that causes the event; object 0 means that no
// object is named.
response::EventTrigger Trigger(int effect, int trigger, int type, int object = 0) {
  response::EventTrigger result;
  result.set_effectid(effect);
  result.set_triggerid(trigger);
  result.set_effecttype(type);
  result.set_objectid(object);
  return result;
}

class UnitEventsTest : public test::EngineTest {
 protected:
  UnitEventsTest() {
    AddAthlete(Lando, "Lando");
    AddAthlete(Cat, "Cat");
    core.AthleteData.TrackedUnit = Lando;
    core.InteractData.Units[Cow] = {std::make_shared<InteractUnitData>(), nullptr, &cow};
  }
  ~UnitEventsTest() override {
    // The manager outlives the test and still refers to its models and its cow, so they have to be
    // taken out.
    core.AthleteData.Units.clear();
    core.InteractData.Units.clear();
  }

  void AddAthlete(int unitId, const char* species) {
    const auto* source =
        engine::FindTemplate<AthleteRunner>(std::string("athletes/models/") + species);
    AthleteRunner& model = engine::Instantiate(*source);
    model.InitData({.ModelId = 102}, false);
    auto data = std::make_shared<AthleteUnitData>();
    data->UnitId = unitId;
    core.AthleteData.Units[unitId] = {data, nullptr, &model};
  }
  AthleteRunner& GetModel(int unitId) const { return *core.FindAthlete(unitId); }
  // Counts only direct children that are active, so hidden effects are left out. Matching the
  // start of the name leaves room for anything added to the name of a copy.
  static int CountShown(const SceneObject& parent, std::string_view effect) {
    int count = 0;
    for (const SceneObject* child : parent.GetChildren()) {
      count += child->IsActive() && child->GetName().starts_with(effect);
    }
    return count;
  }

  GameCoreManager& core = GameCoreManager::Instance();
  Thing& cow = SceneObject::Create("cow").AddComponent<Thing>();
};

TEST_F(UnitEventsTest, EventsReachTheirTarget) {
  // Attack goes to the unit that causes it, Attacked and ObjectDie to the affected one, so the cow
  // stays silent in the second row. The id 999 belongs to no unit, and such events must have no
  // effect.
  const struct {
    response::EventTrigger trigger;
    const char* log;
  } cases[] = {{Trigger(Lando, Cow, response::Attack), "attacks "},
               {Trigger(Cow, Lando, response::Attack), ""},
               {Trigger(Cow, Lando, response::Attacked), "hit "},
               {Trigger(Cow, Lando, response::ObjectDie), "dies "},
               {Trigger(Cow, Cow, response::RankChange), ""},
               {Trigger(999, 999, response::Attack), ""},
               {Trigger(999, 999, response::EnterSlide), ""},
               {Trigger(999, 999, response::ModelBigger), ""},
               {Trigger(999, 999, response::Throw, 5), ""}};
  for (const auto& test : cases) {
    cow.log.clear();
    ServerEventHandler::EventByServer(test.trigger);
    EXPECT_EQ(cow.log, test.log) << test.trigger.ShortDebugString();
  }
  ServerEventHandler::EventByServer(Trigger(Cat, Lando, response::EnterSlide));
  EXPECT_NE(GetModel(Cat).EffectHandler->FindEffect("operate_slide"), nullptr);
  ServerEventHandler::EventByServer(Trigger(Cat, Lando, response::ExitSlide));
  EXPECT_EQ(GetModel(Cat).EffectHandler->FindEffect("operate_slide"), nullptr);
}

TEST_F(UnitEventsTest, ThrownObjectFliesToItsNewCarrier) {
  auto& parcel = SceneObject::Create("parcel").AddComponent<Parcel>();
  // The object is looked up with the receiver, so it is filed under Cat before Lando throws it.
  core.AthleteData.Units[Cat].Data->CarryUnitDict[Bomb] = &parcel;
  // This throw names no object, and the next one goes to Lando, who has no such object, so neither
  // causes a flight.
  ServerEventHandler::EventByServer(Trigger(Cat, Lando, response::Throw));
  ServerEventHandler::EventByServer(Trigger(Lando, Cat, response::Throw, Bomb));
  EXPECT_EQ(parcel.flight, std::pair(0, 0));
  ServerEventHandler::EventByServer(Trigger(Cat, Lando, response::Throw, Bomb));
  EXPECT_EQ(parcel.flight, std::pair(Lando, Cat));
}

TEST_F(UnitEventsTest, OnlyTrackedAthleteEndsTheWhistle) {
  struct Whistle : engine::Tracked {
    int ended = 0;
    void End(core::AppEvent&) { ++ended; }
  } whistle;
  const core::EventListener listener = engine::Bind<&Whistle::End>(&whistle);
  core::Reg::EventDispatcher().AddEventListener(core::AppEventType::Manual_Speed_Finish, listener);
  // The trigger id decides here: Cat is not the tracked athlete, so its event must not end the
  // whistle.
  ServerEventHandler::EventByServer(Trigger(0, Cat, response::ManualSpeedFinish));
  EXPECT_EQ(whistle.ended, 0);
  ServerEventHandler::EventByServer(Trigger(0, Lando, response::ManualSpeedFinish));
  EXPECT_EQ(whistle.ended, 1);
  // The whistle is a local object, so the shared dispatcher must not keep its listener beyond this
  // test.
  core::Reg::EventDispatcher().RemoveEventListener(core::AppEventType::Manual_Speed_Finish,
                                                   listener);
}

TEST_F(UnitEventsTest, BothSidesOfCollisionShowTheirEffects) {
  response::EventTrigger trigger = Trigger(Lando, Cow, response::Collision);
  const auto cue = [](auto& list, response::ActiveViewId view) {
    list.Add()->set_activeviewid(view);
  };
  // The effect list is shown on Lando, the affected athlete, and the trigger list on the cow. Two
  // equal cues have to give two effects, not one.
  cue(*trigger.mutable_effectactiveviewlist(), response::Attacked_Hit_Light);
  cue(*trigger.mutable_effectactiveviewlist(), response::Attacked_Hit_Light);
  cue(*trigger.mutable_effectactiveviewlist(), response::Appear_Emo);
  cue(*trigger.mutable_effectactiveviewlist(), response::Boom_Black);
  cue(*trigger.mutable_triggeractiveviewlist(), response::Attacked_Bang);
  cue(*trigger.mutable_triggeractiveviewlist(), response::Boom_Black);  // ignored for objects
  ServerEffectHandler::EffectsByServer(trigger);
  AthleteRunner& athlete = GetModel(Lando);
  EXPECT_EQ(CountShown(*athlete.body, "operate_be_hit"), 2);
  EXPECT_EQ(CountShown(*athlete.body, "interact_boom"), 1);
  EXPECT_EQ(CountShown(cow.GetObject(), "operate_collision"), 1);
  EXPECT_EQ(cow.GetObject().GetChildren().size(), 1u);
  // The athlete is covered in soot for two seconds.
  const auto getRed = [&] { return athlete.GetSkinMeshes()[0]->materials[0]->color.r; };
  // Red falls from 1 to about 0.37 and has to be back at 1 once the two seconds are over.
  EXPECT_NEAR(getRed(), 0.37f, 0.01f);
  Run(2.1);
  EXPECT_EQ(getRed(), 1);
}

TEST_F(UnitEventsTest, RivalHitByPlayerIsHighlighted) {
  // Cat hit by Lando, the tracked athlete, gets the highlight; with the roles swapped the same cue
  // must not give one.
  for (const auto& [hit, attacker] : {std::pair(Cat, Lando), std::pair(Lando, Cat)}) {
    response::EventTrigger trigger = Trigger(hit, attacker, response::Collision);
    trigger.add_effectactiveviewlist()->set_activeviewid(response::Attacked_Hit_Light);
    ServerEffectHandler::EffectsByServer(trigger);
    EXPECT_EQ(CountShown(*GetModel(hit).body, "own_hit"), attacker == Lando ? 1 : 0);
  }
}

TEST_F(UnitEventsTest, ActiveItemHasOneEffect) {
  response::SkillAndBuffState state;
  state.set_statetype(static_cast<int>(EffectStateType::Item));
  state.set_skillid(122);
  EXPECT_EQ(UnitEffect::EncodeEffectId(state.statetype(), state.skillid()), "Item_122");
  EXPECT_EQ(UnitEffect::EncodeEffectId(7, 5), "7_5");
  UnitEffect effects;
  SceneObject& body = *GetModel(Lando).boneBody;
  const std::size_t before = body.GetChildren().size();
  effects.ShowEffect(state, body);
  // Showing the same state twice must add just one child, and hiding it twice must be accepted
  // too. The child may take up to a second to go.
  effects.ShowEffect(state, body);
  EXPECT_EQ(body.GetChildren().size(), before + 1);
  effects.HideEffect(state);
  effects.HideEffect(state);
  Run(1);
  EXPECT_EQ(body.GetChildren().size(), before);
  state.set_skillid(12345);  // has no visible effect
  effects.ShowEffect(state, body);
  effects.HideAllEffect();
}

TEST_F(UnitEventsTest, OneEmojiIsShownAtATime) {
  std::vector<std::string> problems;
  SceneObject* source = engine::ReadTemplate(
      "<Object name='head'><EmojiInfo/><Object name='emojiSpriteRenderer'><SpriteRenderer/>"
      "</Object></Object>",
      "head", problems);
  ASSERT_EQ(problems, std::vector<std::string>());
  auto& emoji = *engine::Instantiate(*source).GetComponent<EmojiInfo>();
  engine::Destroy(source);
  emoji.ShowEmoji(3);
  Run(1.1);
  emoji.ShowEmoji(4);
  EXPECT_TRUE(emoji.IsShowing());
  // Now 1.5 seconds have passed since the first emoji, and nothing is shown although the second
  // was asked for only 0.4 seconds ago: it does not extend the display.
  Run(0.4);
  EXPECT_FALSE(emoji.IsShowing());
}

TEST(UnitUtilsTest, ClampsPointsToRadius) {
  const Vector3 center{1, 0, 0};
  // With the center at 1 and a radius of 3 the limit is x = 4: a point on it stays, and 11 is
  // pulled back to it. The last case has no direction from the center to scale, and must still
  // return the center.
  EXPECT_EQ(UnitUtils::ClampPos(center, {4, 0, 0}, 3), Vector3(4, 0, 0));
  EXPECT_EQ(UnitUtils::ClampPos(center, {11, 0, 0}, 3), Vector3(4, 0, 0));
  EXPECT_EQ(UnitUtils::ClampPos(center, center, 0), center);
}

// The skill bar over the player's athlete, which is updated in each frame.
class SkillSliderTest : public test::EngineTest {
 protected:
  SkillSliderTest() {
    board = &engine::Instantiate(*engine::FindTemplate("Race/head_widgets"));
    slider = board->GetComponentInChildren<AthleteSkillSliderTip>(true);
    slider->Setup();
  }
  // Plays one frame of the game: progress above zero shows the bar and zero hides it, then the
  // remaining and extra uses are set and 0.1 seconds pass.
  void Frame(float progress, int times, int exTimes = 0) {
    if (progress > 0) {
      slider->ShowPlayerSlider(progress);
    } else {
      slider->HidePlayerSlider();
    }
    slider->SetTimeDown(times, exTimes);
    Run(0.1);
  }
  bool IsShown(const char* part) const { return board->Find(part)->IsActiveInHierarchy(); }
  float GetHeight(const char* part) const {
    return board->Find(part)->GetTransform().GetPosition().y;
  }
  std::string GetCount() const {
    return board->Find("timeDownText")->GetComponent<engine::WorldText>()->GetText();
  }

  engine::Ref<SceneObject> board;
  engine::Ref<AthleteSkillSliderTip> slider;
};

TEST_F(SkillSliderTest, ShowsRemainingUsesOfSkill) {
  slider->ModelId = 402;  // the parrot, whose bar rises with it
  Frame(0, 3);
  EXPECT_FALSE(IsShown("playerSlider"));
  // The uses left drop from 3 to 2 as the skill starts, but the text still shows 3, since the use
  // in progress is counted until the bar ends.
  Frame(1, 2);
  EXPECT_TRUE(IsShown("playerSlider"));
  EXPECT_EQ(GetCount(), "3");
  EXPECT_FLOAT_EQ(GetHeight("timeDownText"), GetHeight("playerSlider"));
  Frame(0.5f, 2);
  Frame(0, 2);
  Run(1);
  EXPECT_FALSE(IsShown("playerSlider"));
  EXPECT_FALSE(IsShown("timeDownText"));
  Frame(1, 2);
  EXPECT_EQ(GetCount(), "2");
  Frame(0.9f, 2, 1);  // the athlete has gained another use
  Frame(0.8f, 2, 1);
  EXPECT_EQ(GetCount(), "3");
}

TEST_F(SkillSliderTest, HandlesSkillThatRunsInFirstFrame) {
  // No earlier frame tells how many uses there were, so the bar appears only in the second one,
  // with 1 + 1 = 2 uses.
  Frame(1, 1, 1);
  EXPECT_FALSE(IsShown("playerSlider"));
  Frame(0.9f, 1, 1);
  EXPECT_TRUE(IsShown("playerSlider"));
  EXPECT_EQ(GetCount(), "2");
}

// Tells whether the trail would draw anything for a camera: an empty mesh means that nothing can
// be seen.
struct Ribbon : engine::Trail {
  bool IsSeen() {
    engine::GraphicMesh mesh;
    Draw(SceneObject::Create("eye").AddComponent<engine::Camera>(), mesh);
    return !mesh.IsEmpty();
  }
};

TEST_F(UnitEventsTest, RepositionedAthleteLeavesNoTrail) {
  auto& mono = engine::Instantiate(
      engine::RequireTemplate("Race/units/AthleteUnitMono").Require<AthleteUnitMono>());
  auto& trail = SceneObject::Create("trail", &mono.GetContent().GetObject()).AddComponent<Ribbon>();
  // Called by hand to record the first position; the move of one unit then gives the trail a
  // length to draw.
  trail.OnLateUpdate();
  mono.GetBaseTransform().SetPosition({1, 0, 0});
  EXPECT_TRUE(trail.IsSeen());
  core.AthleteData.Units[Lando].Mono = &mono;
  core.AthleteData.Units[Lando].Data->NextPos = {100, 0, 0};
  // Jump has to clear the trail, which would otherwise stretch from x = 1 to x = 100.
  GameCoreRunning::Jump(core.AthleteData.GetFullData(Lando));
  EXPECT_FALSE(trail.IsSeen());
}

}  // namespace
}  // namespace racer::race
