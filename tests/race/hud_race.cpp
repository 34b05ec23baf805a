/*
 * Builds the surroundings in which the HUD can run without the real frame engine or a server. The
 * constructor signs in, opens the needed modules and installs the input log; ShowHud then fills
 * the athlete data, room and unit states from one loop, so that they agree with each other. After
 * that, tests edit `units` and call ApplyFrame to pass the states on to the HUD. The managers are
 * shared singletons, so the destructor clears what was put into them.
 */
#include "race/hud_race.h"

#include "engine/text/text.h"
#include "support/sign_in.h"

namespace racer::race {

using namespace engine;

HudRace::HudRace(std::unique_ptr<Host> host) : WidgetTest(std::move(host)) {
  test::SignIn();
  auto& opened = core::Context::Services<progression::MainGame>().MustUnlockModel;
  for (const net::ModuleType module :
       {net::ModuleType::GameAttack, net::ModuleType::InBattleItem}) {
    opened.insert(static_cast<int>(module));
  }
  GameFlowManager::Instance().GamePipeline = log;
}

// Drops the HUD reference first, then empties the managers. Without this the next test would start
// with these athletes, this room and a log that no longer concerns it.
HudRace::~HudRace() {
  hud = nullptr;
  GameFlowManager::Instance().GamePipeline.reset();
  GameCoreManager::Instance().AthleteData.ClearData();
  BattleRoomManager::Instance().RoomInit({}, nullptr);
}

// Changes to `room` and `rule` must come before this call, because the room is initialised here.
// With ownAthletes = 3 the player owns units 1 to 3, while units 1 and 4 to 8 compete.
void HudRace::ShowHud(int ownAthletes) {
  constexpr int models[Field] = {2102, 1402, 2502, 2202, 502, 202, 102, 1802};
  AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  athletes.TrackedUnit = 1;
  for (int unitId = 1; unitId <= Field; ++unitId) {
    response::AthleteInfo& athlete = *room.add_athleteinfo();
    athlete.set_entitynumber(unitId);
    athlete.set_athletemodelid(models[unitId - 1]);
    auto data = std::make_shared<AthleteUnitData>();
    data->UnitId = unitId;
    data->Running = data->ManualAttack = true;
    athletes.Units[unitId].Data = data;
    if (unitId <= ownAthletes) athletes.PlayerUnits.insert(unitId);
    if (unitId == 1 || unitId > ownAthletes) athletes.CompetitionUnits.insert(unitId);

    // Entries are added in the order of the unit ids, which Unit() relies on when it takes index
    // unitId - 1.
    response::UnitStateEntry& entry = *units.Add();
    entry.set_key(unitId);
    entry.mutable_value()->set_rank(unitId);
    entry.mutable_value()->mutable_naturalskilldurationstate()->set_naturalskillstate(3);
  }
  // A rule chosen by the test is kept. The default one offers a wide set of views and two goals, a
  // rank of 3 or better and a rank of 1.
  if (!rule) {
    rule = std::make_shared<RoomRule>();
    rule->RunViews = {"TrackedView", "Quit",  "Rank_TopRight", "RunningTime", "Settlement_Star",
                      "OperateView", "State", "Items",         "Analyzer"};
    rule->SettlementCond = {{SettlementCndType::SingleRank, net::CndOperatorType::LessEqual, 3},
                            {SettlementCndType::SingleRank, net::CndOperatorType::LessEqual, 1}};
  }
  BattleRoomManager::Instance().RoomInit(room, rule);
  run = &SceneObject::Create("run").AddComponent<ScriptedRun>();
  hud = &Instantiate(*FindTemplate<AnimalsRunUIContent>("Race/hud"));
  screen = &hud->GetObject();
  hud->SetUp(athletes);
  hud->ShowSliderProgressDetail();
  Run(0);
}

// The frame number is set first, so that code reacting to the states already sees the new frame.
// The distances come from the same states, which keeps markers and cards consistent.
void HudRace::ApplyFrame(int frameId) {
  run->Reach(frameId, GameCoreState::Running);
  UnitDistances distances;
  for (const auto& entry : units) {
    distances[entry.key()] = static_cast<float>(entry.value().distanceall());
  }
  hud->UpdateRunCampAnimalsTip(distances);
  hud->UpdateFrameEntity(units);
  run->Listener.OnDesiredFrameUpdate(units);
}

// Both receivers get the same copy of the athlete's data. Telling only one would leave either the
// views or the controls in the running state.
void HudRace::Finish(int unitId) {
  const AthleteUnitFullData athlete = GameCoreManager::Instance().AthleteData.GetFullData(unitId);
  hud->OnReachFinish(athlete);
  Part<PlayerOperateView>().OnReachFinish(athlete);
}

// Hidden texts are found too. The name must exist and have a text below it, as neither result is
// checked.
std::string HudRace::TextOf(const std::string& name) {
  return Object(name).GetComponentInChildren<Text>(true)->GetText();
}

}  // namespace racer::race
