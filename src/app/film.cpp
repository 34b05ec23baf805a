/*
 * Plays a race by itself in film time and turns it into a contact sheet and a loudness report.
 * DrawFilm prepares a room with a sample player, and Film then walks through the dialogs from the
 * race button to the way home. Its waiting all goes through RunFrame, which steps the server,
 * works the whistle and takes the pictures that are due. Meanwhile the audio system fills a buffer
 * that Film owns, from which the part with the race is copied.
 */
#include "app/film.h"

#include <fmt/ranges.h>

#include <boost/json.hpp>
#include <iostream>
#include <ranges>
#include <thread>

#include "app/auto_whistle.h"
#include "app/contact_sheet.h"
#include "app/pictures.h"
#include "app/race_preview.h"
#include "app/sample_player.h"
#include "app/showroom.h"
#include "core/services/context.h"
#include "engine/audio/audio_system.h"
#include "engine/audio/loudness.h"
#include "engine/audio/tone.h"
#include "engine/data/text_form.h"
#include "engine/loop/time.h"
#include "engine/model/portraits.h"
#include "engine/scenery/theme.h"
#include "modes/pvp/pvp_complete_dialog.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/pvp/pvp_select_dialog.h"
#include "modes/pvp/pvp_statistical_dialog.h"
#include "modes/selection/athlete_select_panel.h"
#include "race/flow/game_flow_manager.h"
#include "race/room/battle_events.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "server/battle/battle_rules.h"
#include "server/local_server.h"
#include "server/player.h"
#include "server/player_data.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr double Frame = 0.05;  // in seconds; half a frame of the server

// Returns the map id for a name, which is a map id itself or a theme. Returns 0 for an empty name,
// so that the server chooses the map.
int ChooseMap(const std::string& name) {
  int id = 0;
  // A number is taken as the map id without checking that such a map exists.
  if (name.empty() || ParseText(name, id)) return id;
  const Theme* theme = FindTheme(name);
  if (!theme) {
    const auto names = GetThemes() | std::views::transform(&Theme::theme);
    throw std::runtime_error(
        fmt::format("there is no theme \"{}\"; there are: {}", name, fmt::join(names, ", ")));
  }
  return FindMap(*theme);
}

// Replaces the map in the first match on offer. That entry must exist already, because
// mutable_matchinfo(0) does not add one.
void OfferMap(server::Player& player, int mapId) {
  server::ChangePush(player, server::Events::PvpMapScenesSync, [&](auto& offers) {
    auto& offer = *offers.mutable_matchinfo(0);
    offer.set_mapid(mapId);
    offer.set_scenesid(server::RaceTables::Get().GetMap(mapId).ScenesId);
    offer.set_titlekey(fmt::format("map_name_{}", mapId));
  });
}

// Prints the loudness of the recording, in which samples for left and right alternate.
void PrintLoudness(const std::vector<float>& recorded) {
  constexpr std::size_t Moment = ToneRate / 10;
  constexpr float Silent = -45;
  std::vector<std::vector<float>> sides(2), moment(2);
  float peak = 0;
  std::size_t quiet = 0, longest = 0;
  for (std::size_t i = 0; i < recorded.size(); ++i) {
    sides[i % 2].push_back(recorded[i]);
    moment[i % 2].push_back(recorded[i]);
    peak = std::max(peak, std::abs(recorded[i]));
    // The right side is filled last, so once it holds a tenth of a second, the left does too. Each
    // such moment is measured alone: 12 quiet ones in a row make a silence of 1.2 s. A shorter
    // rest at the end counts only towards the total loudness and the peak.
    if (moment[1].size() < Moment) continue;
    quiet = GetWholeLoudness(moment) < Silent ? quiet + 1 : 0;
    longest = std::max(longest, quiet);
    for (auto& side : moment) side.clear();
  }
  std::cout << fmt::format(
                   "The race sounds at {:.1f} LUFS, its highest peak is {:.2f}, its longest "
                   "silence {:.1f} s",
                   GetWholeLoudness(sides), peak, static_cast<float>(longest) / 10)
            << std::endl;
}

// Plays one race and collects its pictures and sound. The audio system holds a pointer to the
// recorded buffer, so a Film must stay in place while it lives, and its destructor ends the
// recording before the buffer goes.
class Film {
 public:
  Film(Showroom& room, double every, std::string state)
      : room(room), every(every), state(std::move(state)) {
    AudioSystem::Instance().Record(&recorded);
  }
  ~Film() { AudioSystem::Instance().Record(nullptr); }

  void Play() {
    Start();
    Until("the race", [] { return IsRacing(); });
    // Drops the sounds of the dialogs before the race. The vector itself stays the same, so the
    // recording goes on into it.
    recorded.clear();
    Until("the finish", [] { return core::IsOpen<modes::PvpStatisticalDialog>(); });
    RunFor(3);
    core::FindOpen<modes::PvpStatisticalDialog>()->OnContinue();
    Until("the result", [] { return core::IsOpen<modes::PvpCompleteDialog>(); });
    RunFor(5);
    // Copied here so that the way home is left out; the dialogs after the finish are still
    // included.
    raceSound = recorded;
    core::FindOpen<modes::PvpCompleteDialog>()->ClickClose();
    Until("home", [] { return !race::GameFlowManager::Instance().InProgress(); });
    RunFor(2);
  }

  std::vector<SheetPicture> pictures;
  std::vector<float> raceSound;

 private:
  // True as soon as the manager exists, which may be before the athletes run; the whistle
  // functions check IsRunning themselves.
  static bool IsRacing() { return static_cast<bool>(race::AnimalsRunManager::Instance()); }

  void Start() {
    core::Dialog<>::CloseAllDialogs();  // dialogs that opened when the player came home
    RunFor(0.5);
    core::Context::Services<modes::PvPManager>().UseTicket();
    RunFor(1);
    auto& panel = *core::FindOpen<modes::PvpSelectDialog>()
                       ->GetComponentInChildren<modes::AthleteSelectPanel>();
    // Clicks again if the first click has only shown a warning about strong rivals.
    panel.ContinueButtonClick();
    if (!race::GameFlowManager::Instance().GetGameData()) panel.ContinueButtonClick();
  }

  void Whistle() {
    if (state == "idle") return;
    const bool wants =
        state == "breathless" ? ShouldWhistleCarelessly() : ShouldWhistle(isWhistling);
    // Sends a message only when the wish changes: false to true presses, true to true sends
    // nothing, true to false releases. The exchange comes first in the condition so that the new
    // wish is remembered even if there is no race to send it to.
    if (wants == std::exchange(isWhistling, wants) || !IsRacing()) return;
    race::BattleEventsSender::PressHold(wants, race::GameCoreManager::Instance().GetTrackedUnit());
  }

  void RunFrame() {
    // Two frames of 0.05 s make one server step, so the server advances by 0.1 s of film time.
    if (++frames % 2 == 0) {
      room.GetServer().StepRaces();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));  // so that messages can arrive
    }
    Whistle();
    passed += Frame;
    // The first frame is already due, as nextPicture starts at 0. Other frames run without
    // drawing, which saves time.
    if (passed < nextPicture) return room.RunFrame(Frame);
    SetIsDrawing(true);
    room.RunFrame(Frame);
    // Portraits drawn just now are missing from this frame, so it is repeated with no time
    // passing.
    if (DrawMissingPortraits()) room.RunFrame(0);
    SetIsDrawing(false);
    pictures.push_back({fmt::format("{:.1f}", passed), ReadScreen()});
    // Counts from the time the picture was due, not from when it was taken, so that delays do not
    // add up: 0, 0.5, 1 and so on.
    nextPicture += every;
  }
  void RunFor(double seconds) {
    // Counts film time, not real time.
    for (const double end = passed + seconds; passed < end;) RunFrame();
  }
  template <class Condition>
  void Until(const char* stage, const Condition& condition) {
    constexpr double Longest = 200;
    // The condition is checked before each frame, so a stage that is already reached costs none.
    // The limit of 200 s is film time, about 4000 frames, and turns a race that hangs into an
    // error that names the stage.
    for (const double end = passed + Longest; !condition(); RunFrame()) {
      if (passed > end) throw std::runtime_error(fmt::format("the film never shows {}", stage));
    }
  }

  Showroom& room;
  const double every;
  const std::string state;  // how the player uses the whistle
  // The last wish, which ShouldWhistle needs to choose its breath limit.
  bool isWhistling = false;
  int frames = 0;
  double passed = 0, nextPicture = 0;
  std::vector<float> recorded;
};

}  // namespace

void DrawFilm(const Options& options) {
  // Comes first so that a misspelt theme fails before the room is built.
  const int mapId = ChooseMap(options.picture);
  std::vector<SheetPicture> pictures;
  {
    // The film is shot at half size and the sheet halves it again: 1280x720 gives frames of
    // 640x360, shown at 320x180. Rounding down keeps whole pixels for odd sizes.
    Showroom room(MakePictureHost(glm::floor(options.size * 0.5f)), options.language,
                  [mapId](server::Player& player) {
                    MakeSamplePlayer(player);
                    // Must follow MakeSamplePlayer, as it edits an offer that is already there.
                    if (mapId) OfferMap(player, mapId);
                  });
    Engine::Instance().SetQualityLevel(2);
    Film film(room, options.seconds.value_or(0.5), options.state);
    film.Play();
    PrintLoudness(film.raceSound);
    // Saves the pictures from the end of this block, which destroys the film and then the room.
    // The sheet starts its own engine, and no other may be running then.
    pictures = std::move(film.pictures);
  }
  SaveContactSheet(pictures, options.film);
}

}  // namespace racer::app
