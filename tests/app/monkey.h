#pragma once

#include <deque>
#include <map>
#include <set>

#include "app/line.h"
#include "app/logged_errors.h"
#include "engine/math/random.h"
#include "support/game_test.h"

namespace racer::app {

// A player without a plan, who does whatever can be done, in any order. Wherever that leads, there
// is something to touch, a way home, and nothing written that players could not read; and at home
// he owns what the server says. Everything that he did since he was last there is told with a
// fault.
class MonkeyTest : public test::GameTest {
 protected:
  // Who he is and what he does follow from the seed.
  explicit MonkeyTest(std::uint64_t seed);

  void Play(double seconds);
  // Frames in which the server has time to answer.
  void Live(double seconds);
  void GoHome();
  // He owns what the server says.
  void CompareBalances();
  // What the game has followed all the time is what the server tells it when it starts again.
  void CompareFacts();

  // Each time when he is at home.
  virtual void TakeStock();
  // What he does where others are, too.
  virtual void Meet() {}
  // While he looks away.
  virtual void HappenMeanwhile() {}
  void Note(std::string deed);

  engine::Random random;
  bool canRead = true;      // and minds what has no room or no words
  bool mindsErrors = true;  // that are logged
  // Groups may turn away who asks, and offers end, as he is told; what somebody else has paid for
  // stays his.
  std::vector<std::string> refusals{"group.join", "iap.order.verify", "iap.order.create"};

 private:
  struct Deed;
  void Act();
  void TapButton();
  void TapAnywhere();
  void Swipe();
  void HoldFinger();
  void GoBack();
  void Wait();
  void Type();
  void TurnScreen();
  void ChangeLanguage();
  void LoseConnection();
  void LoseLine();
  void LoseServer();
  void LoseRace();
  void PutAside();
  void StartAnew();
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

  void Tell(const std::string& fault);
  void Fail(const std::string& fault);

  const std::uint64_t seed;
  LoggedErrors errors;
  Line line;
  double played = 0;  // seconds
  int frames = 0;
  bool isHolding = false;  // a second finger
  std::map<std::int64_t, net::LoginUserInfo> players;
  std::map<std::string, int> taps;
  std::deque<std::string> walk;
  std::set<std::string> told;
};

// Of the environment, or what is usual.
double ReadSetting(const char* name, double usual);

}  // namespace racer::app
