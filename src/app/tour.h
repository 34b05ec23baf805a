#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <string_view>

#include "app/options.h"
#include "app/stepped_game.h"
#include "engine/input/input.h"

namespace racer::app {

// Plays the whole game by touching it as players do, and saves screenshots of each stage as PNG
// files. It starts as a new player, from the first screen through two races to the first reward.
// Most of the game unlocks later, so an advanced player plays the other stages.
class Tour {
 public:
  static constexpr int NextStage = 1250;  // trophies; the advanced player has slightly fewer

  explicit Tour(const Options& options);
  virtual ~Tour() = default;

  // Throws if a stage cannot be completed.
  void Play();

 protected:
  // Runs one frame of the game. Overridden by a benchmark that measures it.
  virtual void RunGame(double seconds) { game.RunFrame(seconds); }
  const std::string& GetStage() const { return stage; }

 private:
  struct Stage {
    std::string_view name;
    void (Tour::*play)();
    bool isNewcomer = false;
  };
  static const std::vector<Stage> stages;

  // The stages, defined in tour_stages.cpp. Each begins and ends at home.
  void Begin();
  void ClaimRewards();
  void Shop();
  void Capture();
  void Train();
  void DressUp();
  void RaceForTrophies();
  void RiseToNextStage();
  void RaceInArena();
  void RunRelay();
  void RunTimeTrial();
  void PlayGames();
  void RunToTheBeat();
  void MakeFriends();
  void JoinClan();
  void ReadMail();
  void OpenPass();
  void FollowRoad();
  void ChangeSettings();

  void PlayStage(const Stage& stage);
  // Plays the race that is about to begin, until the dialog `end` opens.
  void RunRace(std::string_view end);
  // Follows a guide's instructions as long as there are any, and draws each step.
  void FollowGuide();
  // Returns home with the phone's back key and the middle tab.
  void GoHome();

  void RunFrame();
  void RunFor(double seconds);
  void RunUntil(std::string_view what, const std::function<bool()>& condition);
  void Await(std::string_view dialog);
  // Taps the named object until the dialog is open.
  void TapUntil(std::string_view dialog, std::string_view name);
  // Whether the named object can be touched now. See FindTouchPoint.
  bool IsThere(std::string_view name) const;
  void Tap(std::string_view name);
  void TapAt(engine::Vector2 place);
  void Press(engine::Vector2 place);
  void ReleaseTouch();
  // Swipes from the named object. The distance is in canvas units.
  void Swipe(std::string_view name, engine::Vector2 way);
  void Type(std::string_view text);
  void Draw(std::string_view name);

  const std::filesystem::path folder;
  const std::string only;                // the only stage to play; empty: all
  std::atomic<bool> isAdvanced = false;  // whether new players start as advanced players
  SteppedGame game;
  engine::Vector2 finger{0};
  std::string stage;
  int frames = 0, pictures = 0;
};

// Plays the tour or the stage that the options name. A whole tour also draws a race in each theme.
// Throws if the game has logged errors, and lists them.
void DrawTour(const Options& options);

}  // namespace racer::app
