/*
 * Runs a whole race inside the game, with a local simulation in place of a server. Begin builds a
 * field of athletes, sets up the flow and room managers and starts to load the scenes. Once
 * IsShown reports that the race is past its preparation, OnUpdate passes ten frames per second to
 * BattleRoomManager, along with announcer lines and finish events. The frames come from TakeFrame
 * and wait in a queue, which Prepare can fill in advance. Begin has to run first, because it
 * creates the simulation that the other steps read.
 */
#include "server/battle/direct_race.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/screen/ui_camera.h"
#include "core/services/context.h"
#include "engine/data/templates.h"
#include "engine/loop/time.h"
#include "engine/scene/copy.h"
#include "net/account/login_helper.h"
#include "race/flow/game_flow_manager.h"
#include "race/results/running_camp_manager.h"
#include "race/stage/game_maps.h"
#include "race/track/track_line.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "ui/loading/scene_mag.h"

namespace racer::server {

using race::BattleRoomManager;

RACER_COMPONENT(DirectRace);

namespace {

constexpr int Player = 3;  // index of the player's athlete, in the middle of the field
const char* const Names[] = {"Momo", "Ash", "Clover", "Pip", "Bruno", "Kiki", "Olli", "Suki"};

// A race that starts without a request to a server.
class DirectPipeline : public race::GamePipeline {
  struct Request : race::IMatchReq {
    void StartMatch() override {}
    void CancelMatch() override {}
    void Dispose() override {}
  };
  std::unique_ptr<race::IMatchReq> CreateMatchReq() override { return std::make_unique<Request>(); }
  // Left empty like the next three, so that the flow neither loads the home scene nor shows its
  // own finish view. ShowPodium presents the end of the race instead.
  void LoadHomeScene() override {}
  void ShowFinishView() override {}
  void HideFinishView() override {}
  void DoResultViewShow() override {}
};

std::vector<Entrant> MakeField(const DirectRace::Plan& plan) {
  constexpr int Stat = 20000;
  std::vector<Entrant> field;
  for (const int model : plan.models) {
    Entrant& entrant = field.emplace_back();
    // The entry is already in the list, so the player's index of 3 is reached at a size of 4. With
    // fewer than four models, nobody is the player.
    const bool isPlayer = field.size() == Player + 1;
    entrant.athlete.mutable_clothes()->Assign(plan.clothes.begin(), plan.clothes.end());
    auto& basic = *entrant.athlete.mutable_athletebasicinfo();
    basic.set_modelid(model);
    basic.set_combatpower(Stat * 3);
    basic.set_powerlv(2);
    for (const int stat : {1, 2, 3}) {
      auto& entry = *basic.add_statscurrmap();
      entry.set_key(stat);
      entry.set_value(Stat);
    }
    entrant.userId = isPlayer ? net::LoginHelper::GetUserId() : fmt::format("rival {}", model);
    entrant.userName = Names[(field.size() - 1) % std::size(Names)];
  }
  return field;
}

// Creates what the first scene and a login usually provide.
void MakeSurroundings() {
  // Each part is created only if it is missing, so that a race can also begin after a normal
  // start, which has made them already.
  if (!core::AudioController::Instance()) engine::Instantiate(engine::RequireTemplate("app/sound"));
  if (!core::UICamera::GetUICamera()) {
    constexpr int InterfaceLayer = 5;
    auto& camera = engine::SceneObject::Create("uicamera").AddComponent<engine::Camera>();
    camera.isOrthographic = true;
    camera.clearsColor = false;
    camera.depth = 10;
    camera.layers = 1u << InterfaceLayer;
    camera.GetTransform().SetPosition({0, -2000, 0});
  }
  if (!core::EventBusObj::Instance()) {
    engine::SceneObject& events = engine::SceneObject::Create("events");
    events.AddComponent<core::EventBusObj>().MyEventBus =
        &events.AddComponent<core::EngineEventBus>();
  }
  if (!core::Context::FindService<race::GameMaps>()) {
    auto context = std::make_shared<core::PlayerContext>();
    context->GetContainer().Register(core::MakeManager<race::GameMaps>());
    core::Context::SetPlayerContext(std::move(context));
  }
}

}  // namespace

void DirectRace::Begin(const Plan& plan) {
  MakeSurroundings();
  const net::MapData* map = RaceTables::Get().FindMap(plan.mapId);
  if (!map) throw std::invalid_argument(fmt::format("there is no map {}", plan.mapId));
  simulation = std::make_unique<RaceSimulation>(*map, MakeField(plan), plan.seed);
  announcer = std::make_unique<Announcer>(*simulation);
  if (Runner* own = simulation->FindRunner(Player + 1)) own->isFollowedByCamera = true;
  response::InitRoomInfo room;
  simulation->Describe(room);
  AddThings(room, plan.things);
  auto data = std::make_shared<race::GameData>();
  data->RoomDetail = std::make_shared<race::RoomDetail>(
      race::RoomDetail{static_cast<int>(race::CompetitionType::SinglePvp)});
  race::GameFlowManager::Instance().Init(std::make_shared<DirectPipeline>(), data);
  BattleRoomManager::Instance().RoomSetup();
  auto rule = std::make_shared<race::RoomRule>();
  const int type = static_cast<int>(data->RoomDetail->GetCompetitionType());
  // The views come from the rules for SinglePvp, the type set above, and are passed on by their
  // enum names. A type without rules throws here.
  for (const race::RunViewType view : BattleRules::Get().mode.at(type).RunViews) {
    rule->RunViews.insert(boost::describe::enum_to_string(view, ""));
  }
  data->RoomRule = rule;
  BattleRoomManager::Instance().RoomInit(room, std::move(rule));
  while (simulation->GetFrameId() + 1 < plan.firstFrame) simulation->Step();
  // Comes after the skipped frames, because it checks how far the race is. With a firstFrame of
  // 300, the loop above stops at frame 299, and the first frame shown is 300.
  AnnounceStart();
  engine::StartTask(*this, Load());
}

void DirectRace::AddThings(response::InitRoomInfo& room, int number) {
  const auto path = race::LoadBezierPath(RaceTables::Get().GetMap(room.mapid()).PathResId);
  const race::VertexPath line(*path);
  const int kinds[] = {125, 225, 325, 425, 525, 625, 725, 825};
  // Obstacles that the room already has count towards the number, so a room with enough of them
  // gets no more. Inside the loop, number is greater than i and therefore not 0, which the
  // division below needs.
  for (int i = room.specialobjectlist_size(); i < number; ++i) {
    // On a line with a length of 440 and 8 obstacles, i from 0 to 7 gives distances of 20, 70, 120
    // and so on up to 370. They alternate between the two sides of the track.
    const float distance = 20 + (line.GetLength() - 40) * static_cast<float>(i) / number;
    const engine::Vector3 place = race::GetTrackPoint(line, distance).Beside(i % 2 ? 5.2f : -5.2f);
    response::SpecialObject& thing = things.emplace_back();
    thing.set_id(2000 + i);
    thing.set_modelid(kinds[i % std::size(kinds)]);
    thing.mutable_face()->set_z(1);
    thing.mutable_worldpos()->set_x(place.x);
    thing.mutable_worldpos()->set_y(place.y);
    thing.mutable_worldpos()->set_z(place.z);
    *room.add_specialobjectlist() = thing;
  }
}

engine::Task<> DirectRace::Load() {
  const bool isLoaded = co_await race::GameCoreManager::Instance().LoadAsset();
  if (!isLoaded) throw std::runtime_error("the race could not be loaded");
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_RunCamp);
  ui::SceneMag::Instance().AddScene(ui::Scenes::m_TrackMap);
}

bool DirectRace::IsShown() const {
  const auto manager = race::AnimalsRunManager::Instance();
  return manager && manager->GetCoreState() != race::GameCoreState::Prepare;
}

void DirectRace::AnnounceStart() const {
  const FrameRules& rules = BattleRules::Get().frames;
  // A race that begins at or after runFrom has its countdown behind it. Otherwise the list of
  // steps must not be empty, because its first entry is read below.
  if (simulation->GetFrameId() >= rules.runFrom) return;
  response::FieldEvent event;
  event.set_eventtype(static_cast<int>(race::BattleEventType::RunCountDownEvent));
  event.set_startframe(rules.countDownList.front().startFrame);
  for (const FrameRules::Step& step : rules.countDownList) {
    response::CountDown& countDown = *event.add_countdownlist();
    countDown.set_startframe(step.startFrame);
    countDown.set_endframe(step.endFrame);
    countDown.set_viewdata(step.viewData);
  }
  BattleRoomManager::Instance().FieldEventOnAdd(event);
}

void DirectRace::AnnounceFinishes() {
  const auto& finishes = simulation->GetFinishes();
  // Called for each frame, but sends an event only when the number of finishers has changed. The
  // event carries the complete list, not just the new ones.
  if (announcedFinishes == finishes.size()) return;
  announcedFinishes = finishes.size();
  response::FieldEvent event;
  event.set_eventtype(static_cast<int>(race::BattleEventType::RankResultEvent));
  event.mutable_finishlist()->Assign(finishes.begin(), finishes.end());
  BattleRoomManager::Instance().FieldEventOnAdd(event);
}

BattleRoomManager::FramePointer DirectRace::TakeFrame() {
  BattleRoomManager::FramePointer frame = BattleRoomManager::Instance().TakeEmptyFrame();
  *frame = simulation->Step();
  // Has to follow the assignment, which overwrites the whole frame. The simulation does not know
  // these obstacles, so each frame must carry them again.
  for (const response::SpecialObject& thing : things) {
    response::SpecialObjectEntry& entry = *frame->add_specialobjectmap();
    entry.set_key(thing.id());
    *entry.mutable_value() = thing;
  }
  return frame;
}

void DirectRace::Prepare(int frames) {
  while (frames-- > 0) prepared.push_back(TakeFrame());
}

void DirectRace::ShowPodium() {
  auto result = std::make_shared<race::FinishResult>();
  // Rows are keyed by entity number. An athlete who has not finished yet gets no row.
  for (const response::SingleFinishState& finish : simulation->GetFinishes()) {
    pb::RankResult& row = result->AllRankResult[finish.entitynumber()];
    row.set_rank(finish.rank());
    row.set_power(finish.combatpower());
  }
  race::GameFlowManager::Instance().GetGameData()->FinishResult = std::move(result);
  core::Bus().Publish(core::EventStopGame{});
  if (auto* camp = race::RunningCampManager::InsRunning()) camp->ShowTopThreeAndOtherAnimal();
}

// Removes everything that belongs to the race, as the normal flow does when the player returns
// home.
void DirectRace::OnDestroyed() {
  if (!core::EventBusObj::Instance()) return;  // the game is closing
  race::GameFlowManager::Instance().Dispose();
  ui::SceneMag::Instance().Clear();
}

void DirectRace::OnUpdate() {
  // Returns before any time is subtracted, so that loading and pauses leave no backlog of frames.
  if (!simulation || isPaused || !IsShown()) return;
  untilFrame -= engine::Time::Delta();
  // Catches up after a slow update: if untilFrame was 0 and 0.25 seconds have passed, three frames
  // go out and 0.05 seconds remain. Adding 0.1 instead of resetting the value keeps the average
  // rate.
  for (; untilFrame <= 0; untilFrame += 0.1f) {
    if (prepared.empty()) Prepare(1);
    BattleRoomManager& room = BattleRoomManager::Instance();
    // Must run before the next line, which moves the frame away.
    if (const auto line = announcer->Listen(*prepared.front())) room.BroadcastStateOnAdd(*line);
    room.FrameStateOnAdd(std::move(prepared.front()));
    prepared.pop_front();
    AnnounceFinishes();
  }
}

}  // namespace racer::server
