#include "modes/novice/novice_race.h"

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/events/race_events.h"
#include "core/kits/time_kit.h"
#include "core/loading/platform_splash.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "engine/data/localisation.h"
#include "modes/novice/novice_pipeline.h"
#include "progression/guide/first_race.h"
#include "progression/guide/guide_manager.h"
#include "race/flow/race_results.h"
#include "race/units/game_core_manager.h"
#include "roster/athletes/athlete.h"

namespace racer::modes {

using engine::Bind;
using race::GameFlowManager;

RACER_PLAYER_SERVICE(NoviceRace);

namespace {

// How often the player has begun the first race without finishing it, and the last time at which
// the first race was known to be over.
constexpr core::PlayerKey Beginnings{"first_race"}, LastPast{"past_first_race"};

void SetIsOver() {
  core::CPlayerPrefs::DeleteKey(Beginnings);
  core::CPlayerPrefs::SetInt(LastPast, core::TimeKit::GetServerTime());
}

// Whether the player has the first race behind them. They do if an athlete is older than LastPast.
// Servers delete players who have hardly played. Such players get new athletes and must start
// again.
bool IsOver() {
  const int last = core::CPlayerPrefs::GetInt(LastPast);
  return std::ranges::any_of(
      core::Context::Services<roster::Athlete>().AthleteInfoDict,
      [last](const auto& athlete) { return athlete.second->BasicInfo.RegisterTime < last; });
}

// Limits the attempts, so that players whose device crashes in every attempt still reach their
// home.
bool MayBegin() {
  constexpr int Most = 3;
  return !IsOver() && core::CPlayerPrefs::GetInt(Beginnings) < Most;
}

void MakeRace() {
  core::CPlayerPrefs::AddInt(Beginnings, 1);
  core::CPlayerPrefs::Save();  // the game may crash in this frame
  roster::AthleteSelected::MainSelectAthletes = {
      core::Context::Services<roster::Athlete>().MainAthleteId};
  if (const auto splash = core::PlatformSplash::Instance())
    splash->ShowNormalAutoLoading(engine::Localise("label_check_entry"), true);
  GameFlowManager::Instance().Init(std::make_shared<NovicePipeline>(),
                                   std::make_shared<race::GameData>());
}

// Checks what this device has recorded, because the server may not know or report that the race has
// begun.
void StartOnce() { MayBegin() ? NoviceRace::Start() : progression::FirstRace::GiveUp(); }
[[maybe_unused]] const bool isRegistered = progression::FirstRace::RegisterStart(&StartOnce);

class NoviceRestorePipeline : public race::IGameRestorePipeline {
 public:
  void Restore() override {
    MakeRace();
    GameFlowManager::Instance().GamePipeline->RestartMatchmaking();
  }
};

// Whether the player has been in their home, perhaps on another device. They have if they have
// finished PvpMatch, the first guide there.
bool HasBeenHome() {
  const auto* const guides = core::Context::FindService<progression::GuideManager>();
  return guides && guides->IsFinished(net::GuidePipelineType::PvpMatch);
}

}  // namespace

void NoviceRace::Start() {
  MakeRace();
  GameFlowManager::Instance().GameStart();
}

void NoviceRace::Init() {
  core::Bus().Subscribe(Bind<&NoviceRace::OnStateReceived>(this));
  core::Bus().Subscribe(Bind<&NoviceRace::OnAthleteReachFinish>(this));
  core::Bus().Subscribe(Bind<&NoviceRace::OnRaceResult>(this));
  core::Bus().Subscribe(Bind<&NoviceRace::OnHomeLoadEnd>(this));
}

void NoviceRace::OnStateReceived(const core::EventStateReceived&) {
  GameFlowManager& flow = GameFlowManager::Instance();
  const bool isLost = core::CPlayerPrefs::GetInt(Beginnings) > 0 && MayBegin() && !HasBeenHome();
  if (isLost && !flow.GamePipeline && !flow.Restore.CanRestore())
    flow.Restore.Register(std::make_shared<NoviceRestorePipeline>());
}

void NoviceRace::OnAthleteReachFinish(const core::EventAthleteReachFinish& event) {
  if (event.FinishState.entitynumber() == race::GameCoreManager::Instance().GetTrackedUnit())
    SetIsOver();
}

void NoviceRace::OnRaceResult(const race::EventRaceResult&) { SetIsOver(); }
void NoviceRace::OnHomeLoadEnd(const core::EventHomeLoadEnd&) { SetIsOver(); }

}  // namespace racer::modes
