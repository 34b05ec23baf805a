#include <fmt/ranges.h>

#include <deque>
#include <ranges>
#include <set>

#include "app/finger.h"
#include "app/logged_errors.h"
#include "app/sample_player.h"
#include "core/dialog/dialog.h"
#include "economy/resources/currency_manager.h"
#include "engine/input/input.h"
#include "engine/math/random.h"
#include "race/flow/game_flow_manager.h"
#include "support/game_test.h"
#include "ui/home/home_ui.h"

namespace racer::app {
namespace {

using core::Dialog;

double ReadSetting(const char* name, double usual) {
  const char* const text = std::getenv(name);
  return text ? std::stod(text) : usual;
}
const auto seed = static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1));
const double minutes = ReadSetting("RACER_MONKEY_MINUTES", 3);

// A player without a plan, who does whatever can be done, in any order. Wherever that leads, there
// is something to touch and a way home; and there he owns what the server says. Everything that he
// did since he was last at home is told with a fault.
class MonkeyTest : public test::GameTest {
 protected:
  MonkeyTest() : GameTest(seed % 4 == 0 ? Welcome() : &MakeSamplePlayer) {
    server->StepRaces();
    engine::Scene::Instance().Load("First");
  }

  void Play() {
    while (played < minutes * 60) {
      GoHome();
      CompareBalances();
      for (int steps = random.Range(1, LongestWalk); steps > 0; --steps) {
        Act();
        ExpectTouchable();
        ExpectNoErrors();
      }
    }
    GoHome();
  }

 private:
  static constexpr int LongestWalk = 30;
  static constexpr double Frame = 1.0 / 30, Patience = 60;

  struct Deed {
    int weight;
    void (MonkeyTest::*act)();
  };
  void Act() {
    static constexpr Deed deeds[] = {
        {600, &MonkeyTest::TapButton},     {60, &MonkeyTest::TapAnywhere},
        {60, &MonkeyTest::Swipe},          {80, &MonkeyTest::GoBack},
        {40, &MonkeyTest::Wait},           {20, &MonkeyTest::Type},
        {15, &MonkeyTest::LoseConnection}, {10, &MonkeyTest::LoseServer},
        {10, &MonkeyTest::LoseRace},       {15, &MonkeyTest::PutAside},
        {5, &MonkeyTest::StartAnew}};
    int chance = random.Range(
        0, std::accumulate(std::begin(deeds), std::end(deeds), 0,
                           [](int sum, const Deed& deed) { return sum + deed.weight; }));
    const Deed* deed = deeds;
    while ((chance -= deed->weight) >= 0) ++deed;
    (this->*deed->act)();
  }

  // What he has touched least.
  void TapButton() {
    const std::vector<Button> buttons = FindButtons();
    if (buttons.empty()) return Wait();
    const Button* choice = nullptr;
    for (int i = 0; i < 3; ++i) {
      const Button& other = buttons[random.Range(0, static_cast<int>(buttons.size()))];
      if (!choice || taps[other.name] < taps[choice->name]) choice = &other;
    }
    ++taps[choice->name];
    Note("taps " + choice->name);
    Touch(choice->place, choice->place);
  }
  void TapAnywhere() {
    const engine::Vector2 place = ChoosePlace();
    Note(fmt::format("taps at {:.0f},{:.0f}", place.x, place.y));
    Touch(place, place);
  }
  void Swipe() {
    Note("swipes");
    Touch(ChoosePlace(), ChoosePlace());
  }
  void GoBack() {
    Note("goes back");
    engine::Input::FeedKey({engine::Key::Back});
    Live(random.Range(0.1f, 1.5f));
  }
  void Wait() {
    Note("waits");
    Live(random.Range(1.0f, race::GameFlowManager::Instance().InProgress() ? 120.0f : 20.0f));
  }
  void Type() {
    Note("types");
    engine::Input::FeedText(random.Range(0, 2) ? "Änne 🐷" : "7");
    Live(0.2);
  }
  void LoseConnection() {
    Note("loses the connection");
    server->Cut(0);
    Live(random.Range(0.0f, 5.0f));
  }
  void LoseServer() {
    Note("finds no server for a while");
    server->Refuse(503);
    server->Cut(0);
    Live(random.Range(1.0f, 20.0f));
    server->Refuse(0);
  }
  void LoseRace() {
    Note("loses the race's connection");
    server->CutRaces(0);
    Live(random.Range(0.0f, 5.0f));
  }
  void PutAside() {
    const double pause = ChoosePause();
    Note(fmt::format("puts the game aside for {} s", pause));
    running->Pause();
    engine::Time::AdvanceManualClock(pause);
    running->Resume();
    Live(1);
  }
  void StartAnew() {
    const double pause = ChoosePause();
    Note(fmt::format("ends the game and starts it {} s later", pause));
    Restart(pause);
    Live(random.Range(0.1f, 5.0f));
  }

  double ChoosePause() {
    static constexpr double Pauses[] = {1, 20, 130, 3600, 20 * 3600, 8 * 24 * 3600};
    return Pauses[random.Range(0, static_cast<int>(std::size(Pauses)))];
  }
  engine::Vector2 ChoosePlace() {
    const engine::Vector2 size = running->GetHost().GetScreenSize();
    return {random.Range(0.0f, size.x), random.Range(0.0f, size.y)};
  }
  void Touch(engine::Vector2 from, engine::Vector2 to) {
    engine::Input::FeedTouch(0, engine::TouchPhase::Began, from);
    Live(Frame);
    for (int i = 1; from != to && i <= 10; ++i) {
      engine::Input::FeedTouch(0, engine::TouchPhase::Moved, from + (to - from) * (i / 10.0f));
      Live(Frame);
    }
    engine::Input::FeedTouch(0, engine::TouchPhase::Ended, to);
    Live(random.Range(0.1f, 1.5f));
  }

  // Frames in which the server has time to answer.
  void Live(double seconds) {
    constexpr int FramesOfServer = 3;
    for (; seconds > 0; seconds -= Frame, played += Frame) {
      if (++frames % FramesOfServer == 0) server->StepRaces();
      std::this_thread::sleep_for(std::chrono::microseconds(300));
      engine::Time::AdvanceManualClock(Frame);
      running->RunFrame(Frame);
      if (running->IsQuitting()) Restart(1);
    }
  }
  template <class Condition>
  bool Await(Condition&& condition) {
    for (double end = played + Patience; played < end && !condition();) Live(0.5);
    return condition();
  }

  static bool IsFree() {
    return IsHome() && ui::HomeUI::InsHome() && ui::HomeUI::InsHome()->OnShowing() &&
           !Dialog<>::IsAnyOpen() && !race::GameFlowManager::Instance().GamePipeline;
  }
  // By the back key, and by what can be touched where that does not lead on.
  void GoHome() {
    constexpr int LongestWay = 300;
    for (int i = 0; i < LongestWay; ++i) {
      Live(1);
      if (IsFree()) return walk.clear();
      i % 3 == 2 ? TapButton() : GoBack();
      ExpectNoErrors();
    }
    Fail("there is no way home");
  }
  void ExpectTouchable() {
    const auto isTouchable = [] {
      const Dialog<>* const top = Dialog<>::GetTop();
      return std::ranges::any_of(FindButtons(), [&](const Button& button) {
        return !top || button.object->IsDescendantOf(top->GetObject());
      });
    };
    if (!Await(isTouchable)) Fail("nothing can be touched");
  }
  void ExpectNoErrors() {
    TakeFailures();  // which are logged, too
    for (const std::string& error : errors.Take()) {
      // Groups may turn away who asks, and tell him.
      if (!error.starts_with("group.join: error code")) Tell(error);
    }
  }
  void CompareBalances() {
    if (!IsFree()) return;
    const pb::ItemBalanceResp owned = Settle();
    for (const auto& balance : owned.currencybalance()) {
      const core::RewardData item{static_cast<std::int32_t>(balance.key()),
                                  static_cast<std::int32_t>(balance.value())};
      if (item.GetMainType() != core::ResMainType::Digital) continue;
      const std::int32_t known = economy::ResHandler::GetResCnt(item.ItemId);
      if (known != item.ItemCnt) {
        Tell(fmt::format("{} of item {}, but the server has {}", known, item.ItemId, item.ItemCnt));
      }
    }
  }

  void Note(std::string deed) {
    engine::LogInfo("He " + deed);
    walk.push_back(std::move(deed));
    constexpr std::size_t Told = 40;
    if (walk.size() > Told) walk.pop_front();
  }
  void Tell(const std::string& fault) {
    if (!told.insert(fault).second) return;
    ADD_FAILURE() << fault << "\nafter " << played << " s with seed " << seed << ", when he "
                  << fmt::format("{}", fmt::join(walk, ", "));
  }
  // He starts anew, so that a long run finds more than one.
  void Fail(const std::string& fault) {
    const Dialog<>* const top = Dialog<>::GetTop();
    Tell(fmt::format("{}: {} stands, and he can touch {}", fault, top ? top->GetName() : "nothing",
                     fmt::join(FindButtons() | std::views::transform(&Button::name), ", ")));
    Restart(0);
    Live(1);
  }

  LoggedErrors errors;
  engine::Random random{seed};
  double played = 0;  // seconds
  int frames = 0;
  std::map<std::string, int> taps;
  std::deque<std::string> walk;
  std::set<std::string> told;
};

TEST_F(MonkeyTest, FindsAWayHomeFromEverywhere) { Play(); }

}  // namespace
}  // namespace racer::app
