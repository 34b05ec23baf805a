#include "app/tour.h"

#include <iostream>
#include <thread>

#include "athletes/capture/capture_screens.h"
#include "athletes/selection/select_hard.h"
#include "core/dialog/dialog.h"
#include "economy/resources/resources_screens.h"
#include "engine/host/device.h"
#include "engine/loop/time.h"
#include "engine/render/picture.h"
#include "home/dialogs/dialogs_screens.h"
#include "home/lobby/home_ui.h"
#include "launch/settings/setting_dialog.h"
#include "modes/novice/novice_complete_dialog.h"
#include "modes/pvp/pvp_complete_dialog.h"
#include "modes/pvp/pvp_screens.h"
#include "modes/pvp/pvp_statistical_dialog.h"
#include "progression/guide/common_guide_dialog.h"
#include "race/flow/game_flow_manager.h"
#include "race/units/animals_run_manager.h"
#include "ui/loading/scene_mag.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr Vector2 AgreeButton{0.5f, 0.357f}, MainButton{0.5f, 0.08f}, LeftButton{0.27f, 0.09f},
    AnywayButton{0.5f, 0.435f}, Whistle{0.72f, 0.13f};

bool IsHome() {
  const SceneObject* scene = ui::SceneMag::Instance().GetCurrent();
  return scene && !race::GameFlowManager::Instance().InProgress();
}

// Where a guide wants a tap now.
std::optional<Vector2> FindLesson() {
  const auto* const guide = core::FindOpen<progression::CommonGuideDialog>();
  const std::optional<Vector2> place = guide ? guide->GetPlace() : std::nullopt;
  if (!place) return std::nullopt;
  return *place / Engine::Instance().GetHost().GetScreenSize();
}

bool IsRaceFrame(int frame) {
  const auto race = race::AnimalsRunManager::Instance();
  return race && race->GetFrameId() >= frame;
}

}  // namespace

void Tour::Play() {
  RunFor(0.3);
  Draw("splash");
  RunUntil("consent", [] { return core::IsOpen<home::PrivacyPolicyDialog>(); });
  RunFor(0.5);
  Draw("consent");
  Tap(AgreeButton);
  PlayFirstRace();
  PlayRace();
  DrawCapsule();
  DrawSettings();
}

void Tour::PlayFirstRace() {
  RunUntil("lesson", [] { return FindLesson().has_value(); });
  Draw("lesson");
  Touch(Whistle, TouchPhase::Began);
  RunFor(0.8);
  Touch(Whistle, TouchPhase::Ended);
  RunUntil("first result", [this] {
    RunFor(1);
    if (core::IsOpen<modes::PvpResultDialog>()) Tap(MainButton);
    return core::IsOpen<modes::NoviceCompleteDialog>() && FindLesson();
  });
  Draw("first-result");
  Tap(*FindLesson());
  RunUntil("home", [] { return IsHome() && FindLesson(); });
}

void Tour::FollowGuide(const char* name) {
  constexpr double Pause = 1.5;
  for (RunFor(Pause); const auto lesson = FindLesson(); RunFor(Pause)) {
    Draw(name);
    Tap(*lesson);
  }
}

void Tour::DrawSettings() {
  core::Dialog<>::CloseAllDialogs();
  core::Open<launch::SettingDialog>();
  RunFor(0.6);
  Draw("settings");
}

void Tour::PlayRace() {
  FollowGuide("home");
  RunFor(0.5);
  if (core::IsOpen<athletes::SelectHardDialog>()) Tap(AnywayButton);
  RunFor(0.5);
  Draw("rivals");
  for (const auto& [name, frame] : {std::pair("presentation", 40), std::pair("start", 130),
                                    std::pair("race", 230), std::pair("bend", 330)}) {
    RunUntil(name, [frame = frame] { return IsRaceFrame(frame); });
    Draw(name);
  }
  Touch(Whistle, TouchPhase::Began);
  RunFor(0.8);
  Draw("whistle");
  Touch(Whistle, TouchPhase::Ended);
  RunUntil("finish", [] { return core::IsOpen<modes::PvpStatisticalDialog>(); });
  RunFor(4);
  Draw("finish");
  Tap(MainButton);
  RunUntil("result", [] { return core::IsOpen<modes::PvpCompleteDialog>(); });
  RunFor(3);
  FollowGuide("result");
  RunUntil("home after the race", &IsHome);
  FollowGuide("home-again");
}

void Tour::DrawCapsule() {
  core::Dialog<>::CloseAllDialogs();
  core::Open<athletes::CaptureGachaDialog>(
      athletes::CaptureGachaCtx{{}, [](bool hide) { home::HomeUI::InsHome()->HideUI(hide); }});
  RunFor(1.5);
  Draw("capsules");
  Tap(LeftButton);
  RunUntil("new friend", [] { return core::IsOpen<economy::ResDetailDialog>(); });
  RunFor(6);
  Draw("new-friend");
}

// In step with the servers, whose clocks don't wait for pictures to be drawn.
void Tour::RunFrame() {
  constexpr double Shortest = 0.005;
  const double elapsed = std::max(Time::SinceStart() - lastFrame, 0.0);
  if (elapsed < Shortest) std::this_thread::sleep_for(std::chrono::duration<double>(Shortest));
  const double now = Time::SinceStart();
  engine.RunFrame((now - std::exchange(lastFrame, now)) * raceSpeed);
}

void Tour::RunFor(double seconds) {
  const double end = Time::UnscaledNow() + seconds;
  while (Time::UnscaledNow() < end) RunFrame();
}

template <class Condition>
void Tour::RunUntil(const char* stage, const Condition& condition) {
  constexpr double Longest = 200;
  const double end = Time::UnscaledNow() + Longest;
  while (!condition()) {
    if (Time::UnscaledNow() > end) {
      throw std::runtime_error(fmt::format("the game did not reach this stage: {}", stage));
    }
    RunFrame();
  }
}

void Tour::Touch(Vector2 place, TouchPhase phase) {
  Input::FeedTouch(0, phase, place * engine.GetHost().GetScreenSize());
  RunFrame();
}

void Tour::Tap(Vector2 place) {
  Touch(place, TouchPhase::Began);
  Touch(place, TouchPhase::Ended);
}

void Tour::Draw(const char* name) {
  const std::filesystem::path file = folder / fmt::format("{:02}-{}.png", ++count, name);
  SavePng(ReadScreen(), file);
  std::cout << file.string() << std::endl;
}

}  // namespace racer::app
