#pragma once

#include <deque>
#include <map>
#include <set>

#include "app/connection_watcher.h"
#include "app/logged_errors.h"
#include "engine/math/random.h"
#include "support/game_test.h"

namespace racer::app {

// Plays at random: does whatever is possible, in any order. Each screen must have something to
// touch, a way home, and only readable texts. At home, the game's balances must match the server's.
// Each fault is reported with the last actions since the player was home.
class MonkeyTest : public test::GameTest {
 protected:
  // The seed decides who the player is and what happens.
  explicit MonkeyTest(std::uint64_t seed);

  void Play(double seconds);
  // Runs frames, and gives the server time to answer.
  void RunFor(double seconds);
  void GoHome();
  // Compares the game's balances with the server's.
  void CompareBalances();
  // Restarts the game, and checks that what it knew before matches what the server sends
  // afterwards.
  void CompareFacts();

  // Called each time the player is home.
  virtual void CheckAtHome();
  // Does something with other players, if there are any.
  virtual void InteractWithPlayers() {}
  // Called while the app is in the background.
  virtual void OnAppPaused() {}
  void Note(std::string action);

  engine::Random random;
  bool checksTexts = true;   // whether cut or missing texts are faults
  bool checksErrors = true;  // whether logged errors are faults
  // Events that the server may refuse: groups can reject players, offers end, and a purchase may
  // belong to another player.
  std::vector<std::string> refusals{"group.join", "iap.order.verify", "iap.order.create"};

 private:
  struct Action;
  void Act();
  void TapButton();
  void TapAnywhere();
  void Swipe();
  void HoldFinger();
  void GoBack();
  void Wait();
  void Type();
  void ResizeScreen();
  void ChangeLanguage();
  void LoseConnection();
  void UseDeadConnection();
  void LoseServer();
  void LoseRace();
  void PauseApp();
  void Relaunch();
  void ChangePlayer();

  double ChoosePause();
  engine::Vector2 ChoosePlace();
  void Touch(engine::Vector2 from, engine::Vector2 to);
  void Rest();
  void Restart(double pause);
  template <class Condition>
  bool Await(Condition&& condition);

  bool IsFree() const;
  void ExpectTouchable();
  void ExpectLegible();
  void ExpectNoErrors();
  std::vector<std::string> FindWrongBalances();

  void ReportFault(const std::string& fault);
  void Fail(const std::string& fault);

  const std::uint64_t seed;
  LoggedErrors errors;
  ConnectionWatcher connection;
  double played = 0;  // seconds
  int frames = 0;
  bool isHolding = false;  // whether a second finger is down
  std::map<std::int64_t, net::LoginUserInfo> players;
  std::map<std::string, int> taps;
  std::deque<std::string> lastActions;
  std::set<std::string> reported;
};

// Returns the number in the environment variable, or `fallback` if it is not set.
double ReadSetting(const char* name, double fallback);

}  // namespace racer::app
