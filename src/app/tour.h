#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <string_view>

#include "app/options.h"
#include "app/stepped_game.h"
#include "engine/input/input.h"

namespace racer::app {

// Plays the whole game as players do, by touching what they touch, and draws each stage to a PNG
// file: first as somebody who has never played, from the first picture over two races to the first
// reward; then, because most of the game opens later, as one who has played for some weeks.
class Tour {
 public:
  static constexpr int NextStage = 1250;  // trophies that lead on; the advanced player has fewer

  explicit Tour(const Options& options);
  virtual ~Tour() = default;

  // Throws at a stage that is not reached.
  void Play();

 protected:
  // One frame of the game; a benchmark measures it.
  virtual void RunGame(double seconds) { game.RunFrame(seconds); }
  const std::string& GetStage() const { return stage; }

 private:
  struct Stage {
    std::string_view name;
    void (Tour::*play)();
    bool isNewcomer = false;
  };
  static const std::vector<Stage> stages;

  // What players do, in tour_stages.cpp. Each begins and ends at home.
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
  // The race that is about to begin, up to the dialog that ends it.
  void RunRace(std::string_view end);
  // Does what a guide asks for, as long as it does, and draws each step.
  void FollowGuide();
  // By the phone's back key and the middle tab.
  void GoHome();

  void RunFrame();
  void RunFor(double seconds);
  void RunUntil(std::string_view what, const std::function<bool()>& condition);
  void Await(std::string_view dialog);
  // Taps on the name until the dialog is there.
  void TapUntil(std::string_view dialog, std::string_view name);
  // What is named can be touched now, see FindPlace.
  bool IsThere(std::string_view name) const;
  void Tap(std::string_view name);
  void TapAt(engine::Vector2 place);
  void Press(engine::Vector2 place);
  void LetGo();
  // Moves the finger over the screen, as far as templates measure it.
  void Swipe(std::string_view name, engine::Vector2 way);
  void Type(std::string_view text);
  void Draw(std::string_view name);

  const std::filesystem::path folder;
  const std::string only;                // the name of the only stage; empty: all
  std::atomic<bool> isAdvanced = false;  // who comes now has played for some weeks
  SteppedGame game;
  engine::Vector2 finger{0};
  std::string stage;
  int frames = 0, pictures = 0;
};

// The tour that the options ask for, and the lands in which races are run. Throws also when the
// game has logged errors on the way, and names them.
void DrawTour(const Options& options);

}  // namespace racer::app
