/*
 * Plays the game through scripted touches and saves numbered pictures on the way. DrawTour runs
 * the chosen stages through Tour::Play, adds the race themes if no stage was named, and throws at
 * the end if errors were logged. Steps such as Tap, Await and Swipe find their targets by name and
 * wait for them with RunUntil. Tour::RunFrame moves the game on and also steps the server's races,
 * so races continue during these waits.
 */
#include "app/tour.h"

#include <fmt/ranges.h>

#include <boost/json.hpp>
#include <iostream>
#include <ranges>
#include <thread>

#include "app/logged_errors.h"
#include "app/pictures.h"
#include "app/race_preview.h"
#include "app/sample_player.h"
#include "app/screen_faults.h"
#include "app/touch_points.h"
#include "core/dialog/dialog.h"
#include "core/items/reward_data.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "engine/scenery/theme.h"
#include "engine/ui/canvas.h"
#include "server/items.h"
#include "server/local_server.h"
#include "server/player_data.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr double TourFrame = 1.0 / 30;
constexpr int FramesOfServer = 3;  // game frames per step of the server's races

// Turns a new player into an advanced player who is one race away from the next stage.
void MakeAdvancedPlayer(server::Player& player) {
  constexpr int Trophy = static_cast<int>(core::ResType::Trophy);
  constexpr int Trophies = Tour::NextStage - 5;
  MakeSamplePlayer(player);
  server::Rewards change;
  // The reward is the difference to the present balance, so the total comes out right whatever
  // MakeSamplePlayer gave: from 100 to a target of 400 it adds 300.
  server::AddReward(change, Trophy, Trophies - server::GetBalance(player, Trophy));
  server::ChangeBalances(player, change);
  server::ChangePush(player, server::Events::PvPInfoSync, [](auto& season) {
    season.set_trophy(Trophies);
    season.set_seasonmaxtrophy(Trophies);
  });
}

void DrawThemes(const Options& options) {
  for (const char* theme : {"Farm", "Wild", "Ice", "City", "Sweet", "Arena"}) {
    // Each theme gets an engine of its own, destroyed before the next one is made.
    Engine engine(MakePictureHost(options.size));
    ShowRace(engine, *FindTheme(theme), 30);
    const std::filesystem::path file = options.tour / fmt::format("race-{}.png", theme);
    SavePng(ReadScreen(), file);
    std::cout << file.string() << std::endl;
  }
}

}  // namespace

Tour::Tour(const Options& options)
    : folder(options.tour),
      only(options.state),
      game(MakePictureHost(options.size), options.language, [this](server::Player& player) {
        if (isAdvanced) MakeAdvancedPlayer(player);
      }) {}

void Tour::Play() {
  const auto isChosen = [&](const Stage& stage) { return only.empty() || stage.name == only; };
  // Checked before playing, so a misspelt name fails at once and the message lists the valid ones.
  if (std::ranges::none_of(stages, isChosen)) {
    std::vector<std::string_view> names;
    for (const Stage& stage : stages) names.push_back(stage.name);
    throw std::runtime_error(
        fmt::format("the tour has no stage \"{}\"; there are: {}", only, fmt::join(names, ", ")));
  }
  for (const Stage& stage : stages) {
    if (isChosen(stage)) PlayStage(stage);
  }
}

void Tour::PlayStage(const Stage& next) {
  stage = next.name;
  // Happens once, at the first stage that is not for newcomers. The flag is set before the player
  // changes, because the callback given to the game reads it when a new player is prepared.
  // Pictures taken so far mean that a newcomer is signed in and must be replaced; otherwise the
  // game enters the home for the first time.
  if (!next.isNewcomer && !isAdvanced.exchange(true)) {
    std::cout << "From here on it is a player who has played for some weeks." << std::endl;
    pictures > 0 ? game.ChangePlayer() : game.EnterHome();
  }
  // Closes dialogs that have opened in the meantime, such as offers.
  if (!next.isNewcomer) GoHome();
  (this->*next.play)();
}

void Tour::GoHome() {
  for (int i = 0; core::Dialog<>::CheckDialogShowingCount() > 0; ++i) {
    constexpr int Deepest = 10;
    // Ten presses of Back are allowed; a dialog still open after them is an error.
    if (i == Deepest) throw std::runtime_error(stage + ": the way back does not lead home");
    Input::FeedKey({Key::Back});
    RunFor(0.7);
  }
  Tap("navBar/race");
  RunFor(0.7);
}

// Sleeps briefly, because the server answers in real time. The game's clock would otherwise run far
// ahead.
void Tour::RunFrame() {
  // With 30 frames per second and a step in every third one, races get 10 steps per second of game
  // time.
  if (++frames % FramesOfServer == 0) game.GetServer().StepRaces();
  std::this_thread::sleep_for(std::chrono::milliseconds(2));
  RunGame(TourFrame);
}

void Tour::RunFor(double seconds) {
  for (; seconds > 0; seconds -= TourFrame) RunFrame();
}

void Tour::RunUntil(std::string_view what, const std::function<bool()>& condition) {
  constexpr double Longest = 120;
  // Tests the condition before the first frame. Only frames run by this loop count towards the 120
  // seconds, not those that the condition runs itself, as the taps of TapUntil do.
  for (double passed = 0; !condition(); passed += TourFrame) {
    if (passed > Longest) {
      Draw("stuck");
      throw std::runtime_error(
          fmt::format("{}: there is no {}; a player could touch {}", stage, what,
                      fmt::join(FindButtons() | std::views::transform(&Button::name), ", ")));
    }
    RunFrame();
  }
}

void Tour::Await(std::string_view dialog) {
  RunUntil(dialog, [&] { return core::FindOpenNamed(dialog); });
  RunFor(1);
}

void Tour::TapUntil(std::string_view dialog, std::string_view name) {
  RunUntil(dialog, [&] {
    // Taps again on each pass, and at least once if the target can be touched, even when the
    // dialog is already open.
    if (const auto place = FindTouchPoint(name)) TapAt(*place);
    return core::FindOpenNamed(dialog) != nullptr;
  });
  RunFor(1);
}

bool Tour::IsThere(std::string_view name) const { return FindTouchPoint(name).has_value(); }

void Tour::Tap(std::string_view name) {
  std::optional<Vector2> place;
  RunUntil(name, [&] { return (place = FindTouchPoint(name)).has_value(); });
  TapAt(*place);
}

// Waits, because buttons ignore clicks for a moment after a tap.
void Tour::TapAt(Vector2 place) {
  Press(place);
  ReleaseTouch();
  RunFor(0.5);
}

void Tour::Press(Vector2 place) {
  finger = place;
  Input::FeedTouch(0, TouchPhase::Began, finger);
  RunFrame();
}

void Tour::ReleaseTouch() {
  Input::FeedTouch(0, TouchPhase::Ended, finger);
  RunFrame();
}

void Tour::Swipe(std::string_view name, Vector2 way) {
  constexpr int Steps = 10;
  std::optional<Vector2> place;
  RunUntil(name, [&] { return (place = FindTouchPoint(name)).has_value(); });
  Press(*place);
  // The way is given in units of the canvas's reference size. If the screen is 2 times as wide and
  // 3 times as high, the factor is 2, and a way of (0, 300) becomes ten moves of 60 pixels.
  const Vector2 size = Engine::Instance().GetHost().GetScreenSize() / Canvas::ReferenceSize;
  const Vector2 step = way * std::min(size.x, size.y) / float(Steps);
  for (int i = 0; i < Steps; ++i) {
    Input::FeedTouch(0, TouchPhase::Moved, finger += step);
    RunFrame();
  }
  ReleaseTouch();
  RunFor(1);
}

void Tour::Type(std::string_view text) {
  Input::FeedText(text);
  RunFrame();
}

void Tour::Draw(std::string_view name) {
  game.Draw();
  const std::filesystem::path file =
      folder / fmt::format("{:03}-{}-{}.png", ++pictures, stage, name);
  SavePng(ReadScreen(), file);
  std::cout << file.string() << std::endl;
  for (const SceneObject* root : Scene::Instance().GetRoots()) {
    for (const std::string& fault : FindScreenFaults(*root)) LogWarning(fault);
  }
}

void DrawTour(const Options& options) {
  LoggedErrors errors;
  // The temporary Tour is destroyed at the end of this statement, and its game with it, before
  // DrawThemes creates engines of its own.
  Tour(options).Play();
  if (options.state.empty()) DrawThemes(options);
  const std::vector<std::string> logged = errors.Take();
  if (logged.empty()) return;
  throw std::runtime_error(
      fmt::format("the game has logged {} errors:\n{}", logged.size(), fmt::join(logged, "\n")));
}

}  // namespace racer::app
