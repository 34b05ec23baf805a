/*
 * Plays the game with a random sequence of taps, swipes, pauses, lost connections and restarts,
 * and looks for errors, unusable screens and wrong data. Play returns to the lobby, compares the
 * game's data with the server's there, and then performs a round of actions with checks after
 * each. Game time passes frame by frame in RunFor, which also steps the server and moves the
 * manual clock, so most durations are simulated seconds. Actions are noted as they happen, and a
 * reported fault prints the latest notes together with the seed.
 */
#include "app/monkey.h"

#include <fmt/ranges.h>

#include <numeric>
#include <ranges>

#include "app/facts.h"
#include "app/sample_player.h"
#include "app/screen_faults.h"
#include "app/touch_points.h"
#include "core/dialog/dialog.h"
#include "core/events/event_change_lang.h"
#include "core/services/context.h"
#include "economy/payment/payment_handler.h"
#include "economy/resources/currency_manager.h"
#include "engine/data/localisation.h"
#include "engine/host/resizable_host.h"
#include "engine/input/input.h"
#include "launch/account/account_flow.h"
#include "net/config/language_helper.h"
#include "progression/guide/common_guide_dialog.h"
#include "race/flow/game_flow_manager.h"
#include "roster/athletes/athlete.h"
#include "server/items.h"
#include "support/protocol_variation.h"
#include "ui/home/home_ui.h"

namespace racer::app {
namespace {

using core::Dialog;
using core::ResType;

constexpr double Frame = 1.0 / 30;

// Prepares a player who has `count` of everything that can be spent.
template <std::int64_t count>
void MakePlayerWith(server::Player& player) {
  MakeSamplePlayer(player);
  server::Rewards changes;
  for (const ResType item : {ResType::Milk, ResType::Coin, ResType::TrainCoin, ResType::ActiveCoin,
                             ResType::GreenGem, ResType::ItemRocket, ResType::ItemGoldWhistle}) {
    // Adds the difference rather than the count, because the sample player already owns some
    // items: with a count of 0, a balance of 300 needs a change of -300.
    server::AddReward(changes, item, count - server::GetBalance(player, item));
  }
  server::ChangeBalances(player, changes);
}

// Four consecutive seeds cover all four kinds of player; seed 6, for example, gives 6 % 4 = 2 and
// thus a rich one.
std::function<void(server::Player&)> ChoosePreparation(std::uint64_t seed) {
  // Stays below the largest 32-bit integer, 2,147,483,647, because FindWrongBalances compares
  // balances as 32-bit numbers. That leaves room to earn about 147 million more.
  constexpr std::int64_t Plenty = 2'000'000'000;
  switch (seed % 4) {
    case 0:
      return nullptr;  // a new player
    case 1:
      return &MakePlayerWith<0>;
    case 2:
      return &MakePlayerWith<Plenty>;
    default:
      return &MakeSamplePlayer;
  }
}

// The upper bound of an integer Range is exclusive, so every index is valid, but the list must not
// be empty. The result refers to an element of the list and must not outlive it.
template <class List>
const auto& Choose(const List& list, engine::Random& random) {
  return list[random.Range(0, static_cast<int>(std::size(list)))];
}

// Returns the faults of the top dialog or, if none is open, of the lobby.
std::vector<std::string> FindFaults() {
  const engine::Component* screen = Dialog<>::GetTop();
  if (!screen) screen = dynamic_cast<const engine::Component*>(ui::HomeUI::InsHome().Get());
  if (!screen) return {};
  std::vector<std::string> faults = FindScreenFaults(screen->GetObject());
  // The object's name keeps equal faults on different screens apart, because ReportFault drops a
  // text that it has seen before.
  for (std::string& fault : faults) fault = screen->GetObject().GetName() + "/" + fault;
  return faults;
}

}  // namespace

// Text that does not start with a number, including an empty value, makes std::stod throw; only an
// unset variable gives the fallback.
double ReadSetting(const char* name, double fallback) {
  const char* const text = std::getenv(name);
  return text ? std::stod(text) : fallback;
}

MonkeyTest::MonkeyTest(std::uint64_t seed)
    : GameTest(ChoosePreparation(seed)), random(seed), seed(seed) {
  server->StepRaces();
  engine::Scene::Instance().Load("First");
}

void MonkeyTest::Play(double seconds) {
  constexpr int MaxActions = 30;
  // The end is relative to the time already played, so Play can be called repeatedly. It is
  // checked between rounds only, so the last round of up to 29 actions may run past it.
  for (const double end = played + seconds; played < end;) {
    GoHome();
    CheckAtHome();
    for (int steps = random.Range(1, MaxActions); steps > 0; --steps) {
      Act();
      ExpectTouchable();
      ExpectLegible();
      ExpectNoErrors();
    }
  }
  GoHome();
}

void MonkeyTest::CheckAtHome() {
  constexpr int RoundsBetweenRestarts = 8;
  // On average, one visit in eight makes the slower comparison, which restarts the game.
  random.Range(0, RoundsBetweenRestarts) == 0 ? CompareFacts() : CompareBalances();
}

// An action is chosen with a probability of its weight divided by the sum of all weights.
struct MonkeyTest::Action {
  int weight;
  void (MonkeyTest::*act)();
};

void MonkeyTest::Act() {
  static constexpr Action actions[] = {{600, &MonkeyTest::TapButton},
                                       {60, &MonkeyTest::TapAnywhere},
                                       {60, &MonkeyTest::Swipe},
                                       {30, &MonkeyTest::HoldFinger},
                                       {80, &MonkeyTest::GoBack},
                                       {40, &MonkeyTest::Wait},
                                       {20, &MonkeyTest::Type},
                                       {15, &MonkeyTest::ResizeScreen},
                                       {10, &MonkeyTest::ChangeLanguage},
                                       {15, &MonkeyTest::LoseConnection},
                                       {10, &MonkeyTest::UseDeadConnection},
                                       {10, &MonkeyTest::LoseServer},
                                       {10, &MonkeyTest::LoseRace},
                                       {30, &MonkeyTest::PauseApp},
                                       {5, &MonkeyTest::Relaunch},
                                       {5, &MonkeyTest::ChangePlayer},
                                       {40, &MonkeyTest::InteractWithPlayers}};
  // The weights add up to 1040, so the chance lies between 0 and 1039 and TapButton gets about 58
  // % of the actions. Changing the table also changes what a given seed plays.
  int chance = random.Range(
      0, std::accumulate(std::begin(actions), std::end(actions), 0,
                         [](int sum, const Action& action) { return sum + action.weight; }));
  // Subtracts weights until the chance becomes negative: 610 - 600 leaves 10, and 10 - 60 is
  // negative, so 610 selects TapAnywhere. The chance is less than the sum, so the search ends
  // inside the table.
  const Action* action = actions;
  while ((chance -= action->weight) >= 0) ++action;
  (this->*action->act)();
}

// Prefers buttons that were tapped less often.
void MonkeyTest::TapButton() {
  const std::vector<Button> buttons = FindButtons();
  if (buttons.empty()) return TapAnywhere();
  const Button* choice = nullptr;
  for (int i = 0; i < 3; ++i) {
    const Button& other = Choose(buttons, random);
    // Of three draws, which may repeat a button, the least tapped wins and a tie keeps the earlier
    // one: counts of 5, 2 and 2 select the second. A name not seen before starts at 0. Buttons
    // with the same name share a count.
    if (!choice || taps[other.name] < taps[choice->name]) choice = &other;
  }
  ++taps[choice->name];
  Note("taps " + choice->name);
  Touch(choice->place, choice->place);
}

void MonkeyTest::TapAnywhere() {
  const engine::Vector2 place = ChoosePlace();
  Note(fmt::format("taps at {:.0f},{:.0f}", place.x, place.y));
  Touch(place, place);
}

void MonkeyTest::Swipe() {
  Note("swipes");
  Touch(ChoosePlace(), ChoosePlace());
}

// Puts down a second finger, or lifts it. In between, the first finger continues to tap.
void MonkeyTest::HoldFinger() {
  // This flag must match whether finger 1 is down. PauseApp and Restart therefore clear it, so
  // that the next call starts a new touch instead of lifting a finger that is already gone.
  isHolding = !isHolding;
  const std::vector<Button> buttons = FindButtons();
  const engine::Vector2 place = buttons.empty() ? ChoosePlace() : Choose(buttons, random).place;
  Note(fmt::format("{} a second finger at {:.0f},{:.0f}", isHolding ? "puts down" : "lifts",
                   place.x, place.y));
  engine::Input::FeedTouch(1, isHolding ? engine::TouchPhase::Began : engine::TouchPhase::Ended,
                           place);
  Rest();
}

void MonkeyTest::GoBack() {
  Note("goes back");
  engine::Input::FeedKey({engine::Key::Back});
  Rest();
}

void MonkeyTest::Wait() {
  Note("waits");
  // A race gets up to 120 s to progress; elsewhere, 20 s is the limit.
  RunFor(random.Range(1.0f, race::GameFlowManager::Instance().InProgress() ? 120.0f : 20.0f));
}

void MonkeyTest::Type() {
  Note("types");
  engine::Input::FeedText(random.Range(0, 2) ? "Änne 🐷" : "7");
  RunFor(0.2);
}

void MonkeyTest::ResizeScreen() {
  static constexpr engine::Vector2 Sizes[] = {{1080, 1920}, {1080, 2520}, {1536, 2048},
                                              {1920, 1080}, {360, 640},   {1200, 1200},
                                              {2560, 1080}, {480, 1100},  {960, 540}};
  const engine::Vector2 size = Choose(Sizes, random);
  Note(fmt::format("resizes the screen to {} x {}", size.x, size.y));
  engine::SetScreenSize(size);
  Rest();
}

void MonkeyTest::ChangeLanguage() {
  const engine::Language& language = Choose(engine::GetLanguages(), random);
  Note(fmt::format("changes the language to {}", language.name));
  // The language is set before the event is published, so that listeners already read the new one.
  engine::Localisation::Instance().SetLanguage(language.code);
  core::Bus().Publish(core::EventChangeLang());
  net::LanguageHelper::LangUpdate();
  Rest();
}

void MonkeyTest::LoseConnection() {
  Note("loses the connection");
  server->Disconnect(0);
  RunFor(random.Range(0.0f, 5.0f));
}

// Taps some buttons on an unresponsive connection, which then drops.
void MonkeyTest::UseDeadConnection() {
  Note("plays on an unresponsive connection");
  server->StopResponding(random.Range(0, 2) == 0);
  for (int i = random.Range(1, 4); i > 0; --i) TapButton();
  LoseConnection();
}

void MonkeyTest::LoseServer() {
  Note("cannot reach the server for a while");
  // Refuses before disconnecting, so that an immediate attempt to reconnect fails, too. The
  // refusal must be lifted at the end, or the game could not get back to the lobby.
  server->Refuse(503);
  server->Disconnect(0);
  RunFor(random.Range(1.0f, 20.0f));
  server->Refuse(0);
}

void MonkeyTest::LoseRace() {
  Note("loses the race's connection");
  server->DisconnectRaces(0);
  RunFor(random.Range(0.0f, 5.0f));
}

void MonkeyTest::PauseApp() {
  // Limits the simulation of a race during a pause. Without it, a pause of 40 days would take more
  // than 34 million server steps instead of about 2000.
  constexpr double LongestRace = 200;
  const double pause = ChoosePause();
  const bool isLost = random.Range(0, 4) == 0;
  Note(fmt::format("pauses the app for {:.0f} s{}", pause,
                   isLost ? " and loses the connection" : ""));
  engine::Input::CancelTouches();  // a host does this when the app loses the focus
  isHolding = false;
  running->Pause();
  if (isLost) server->Disconnect(0);
  OnAppPaused();
  // Steps the server every 0.1 s, the same rate as in RunFor. The game runs no frames meanwhile,
  // so it learns what happened in the race only after it resumes.
  for (double raced = 0; raced < std::min(pause, LongestRace); raced += 0.1) server->StepRaces();
  test::WaitForOtherThreads(std::chrono::milliseconds(20));  // until the server has sent its pushes
  // The clock jumps by the whole pause before the game resumes, so the game sees all of that time
  // pass at once. This time is not added to `played`.
  engine::Time::AdvanceManualClock(pause);
  running->Resume();
  RunFor(1);
}

void MonkeyTest::Relaunch() {
  const double pause = ChoosePause();
  Note(fmt::format("closes the game and restarts it {} s later", pause));
  Restart(pause);
  RunFor(random.Range(0.1f, 5.0f));
}

// Switches to a player who has played on this device, or to a new one.
void MonkeyTest::ChangePlayer() {
  constexpr int Players = 4;
  Note("switches to another player");
  // Remembers the current player before choosing, so that a later call can return to them. The
  // user ID is the key, so saving a player again replaces the old entry.
  if (const auto player = net::LoginHelper::GetLoginUserInfo()) players[player->userId] = *player;
  const int choice = random.Range(0, Players);
  // With two known players, choices 0 and 1 switch to one of them, possibly the current one, and 2
  // and 3 sign up a new one. Once four are known, nobody new is signed up.
  if (choice < std::ssize(players)) {
    launch::AccountFlow::ApplyLinkUser(std::next(players.begin(), choice)->second);
  } else {
    SignUp();
  }
  Rest();
}

// Returns a time in seconds: mostly up to 200, sometimes hours or days.
double MonkeyTest::ChoosePause() {
  if (random.Range(0, 3) > 0) return random.Range(1.0f, 200.0f);
  constexpr double Hour = 3600, Day = 24 * Hour;
  // Each entry is equally likely, so a pause of an hour or more has a chance of 1/3 * 4/7, about
  // 19 %.
  static constexpr double Pauses[] = {1, 20, 130, Hour, 20 * Hour, 8 * Day, 40 * Day};
  return Choose(Pauses, random);
}

engine::Vector2 MonkeyTest::ChoosePlace() {
  // Asks for the size each time, because ResizeScreen may have changed it.
  const engine::Vector2 size = running->GetHost().GetScreenSize();
  return {random.Range(0.0f, size.x), random.Range(0.0f, size.y)};
}

void MonkeyTest::Touch(engine::Vector2 from, engine::Vector2 to) {
  engine::Input::FeedTouch(0, engine::TouchPhase::Began, from);
  RunFor(Frame);
  // Equal places skip the loop, which makes the touch a tap of one frame. A swipe moves in ten
  // steps: from x = 0 to x = 100, it passes 10, 20 and so on, and reaches 100 before the finger is
  // lifted.
  for (int i = 1; from != to && i <= 10; ++i) {
    engine::Input::FeedTouch(0, engine::TouchPhase::Moved, from + (to - from) * (i / 10.0f));
    RunFor(Frame);
  }
  const bool isCanceled = random.Range(0, 30) == 0;  // a phone call interrupts the touch
  engine::Input::FeedTouch(0, isCanceled ? engine::TouchPhase::Canceled : engine::TouchPhase::Ended,
                           to);
  Rest();
}

// Waits for a random time, sometimes for one frame only.
void MonkeyTest::Rest() { RunFor(random.Range(0, 4) == 0 ? Frame : random.Range(0.1f, 1.5f)); }

void MonkeyTest::Restart(double pause) {
  GameTest::Restart(pause);
  isHolding = false;
}

void MonkeyTest::RunFor(double seconds) {
  constexpr int FramesOfServer = 3;
  // Rounds up to whole frames: 0.05 s runs two frames of 1/30 s, and 0 s runs none.
  for (; seconds > 0; seconds -= Frame, played += Frame) {
    // Three frames last 0.1 s, so the server makes ten steps per simulated second. The counter
    // continues across calls, so that even many calls of a single frame step the server.
    if (++frames % FramesOfServer == 0) server->StepRaces();
    // Other threads run in real time. Without this short wait, simulated time would run far ahead
    // of their work.
    test::WaitForOtherThreads(std::chrono::microseconds(300));
    // The clock moves by the same time that the frame receives, and before it, so that the frame
    // reads the current time.
    engine::Time::AdvanceManualClock(Frame);
    running->RunFrame(Frame);
    // An action may have made the game quit. The remaining seconds then run in the restarted game.
    if (running->IsQuitting()) Restart(1);
  }
}

template <class Condition>
bool MonkeyTest::Await(Condition&& condition) {
  constexpr double Timeout = 60;
  // Waits for at least a minute of real time, because the server may be restarting.
  const auto earliestEnd = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  const double end = played + Timeout;
  // Gives up only when both the simulated and the real minute are over, so much more than 60 s may
  // be played. A condition that already holds costs no time. It is evaluated repeatedly, and once
  // more for the result, so it must not have side effects.
  while (!condition() && (played < end || std::chrono::steady_clock::now() < earliestEnd))
    RunFor(0.5);
  return condition();
}

// Being in the lobby is not enough: the balances can be compared only when the connection is up,
// the state has arrived and no dialog or race is in progress.
bool MonkeyTest::IsFree() const {
  return IsHome() && ui::HomeUI::InsHome() && ui::HomeUI::InsHome()->OnShowing() &&
         net::WsClient::Instance().IsConnected() && connection.isStateReceived &&
         !Dialog<>::IsAnyOpen() && !race::GameFlowManager::Instance().GamePipeline;
}

// Presses the back key. Every third time, taps a button instead, because the back key does not
// close every screen.
void MonkeyTest::GoHome() {
  constexpr int MaxAttempts = 300;
  for (int i = 0; i < MaxAttempts; ++i) {
    RunFor(1);
    // Clears the notes, so that a report lists what happened since the game was last free in the
    // lobby.
    if (IsFree()) return lastActions.clear();
    i % 3 == 2 ? TapButton() : GoBack();
    ExpectNoErrors();
  }
  // The game is restarted but may not be free yet when this returns, which is why the comparisons
  // check IsFree themselves.
  Fail("cannot return home");
}

void MonkeyTest::ExpectTouchable() {
  const auto isTouchable = [] {
    // A guide that points to a place counts as touchable, even if FindButtons returns nothing.
    const auto* const guide = core::FindOpen<progression::CommonGuideDialog>();
    if (guide && guide->GetPlace()) return true;
    const Dialog<>* const top = Dialog<>::GetTop();
    return std::ranges::any_of(FindButtons(), [&](const Button& button) {
      // While a dialog is open, buttons outside the top one do not count, because they would not
      // help the player to get out of it.
      return !top || button.object->IsDescendantOf(top->GetObject());
    });
  };
  if (!Await(isTouchable)) Fail("nothing can be tapped");
}

// Reports faults that a player would see on the screen. A fault counts only if it lasts, because
// elements may still be moving in.
void MonkeyTest::ExpectLegible() {
  constexpr double Entrance = 1.5;
  const std::vector<std::string> faults = checksTexts ? FindFaults() : std::vector<std::string>();
  if (faults.empty()) return;
  RunFor(Entrance);
  // Looks again and reports only texts found both times. A fault that appears during the wait is
  // left to the next check.
  for (const std::string& fault : FindFaults()) {
    if (std::ranges::find(faults, fault) != faults.end()) ReportFault(fault);
  }
}

void MonkeyTest::ExpectNoErrors() {
  TakeFailures();  // `errors` contains them, too
  for (const std::string& error : errors.Take()) {
    // Errors are taken even if they are not checked, so that they do not turn up in a later check.
    if (!checksErrors) continue;
    const bool isRefusal = error.find(": error code") != error.npos;
    if (isRefusal && error.ends_with(test::ProtocolVariation::OutdatedState)) continue;
    const auto isOf = [&](const std::string& event) { return error.starts_with(event); };
    // A refusal by the server is accepted if it starts with one of the expected events in
    // `refusals`. An error that is not a refusal is always reported.
    if (!isRefusal || std::ranges::none_of(refusals, isOf)) ReportFault(error);
  }
}

std::vector<std::string> MonkeyTest::FindWrongBalances() {
  std::vector<std::string> wrong;
  const pb::ItemBalanceResp owned = SyncWithServer();
  for (const auto& balance : owned.currencybalance()) {
    const core::RewardData item{static_cast<std::int32_t>(balance.key()),
                                static_cast<std::int32_t>(balance.value())};
    // Other kinds of items are skipped, because only this kind is compared with GetResCnt.
    if (item.GetMainType() != core::ResMainType::Digital) continue;
    const std::int32_t known = economy::ResHandler::GetResCnt(item.ItemId);
    if (known != item.ItemCnt) {
      wrong.push_back(
          fmt::format("{} of item {}, but the server has {}", known, item.ItemId, item.ItemCnt));
    }
  }
  return wrong;
}

// A difference counts only if it lasts, because a balance may change at that moment.
void MonkeyTest::CompareBalances() {
  if (!IsFree()) return;
  const std::vector<std::string> before = FindWrongBalances();
  if (before.empty()) return;
  // Each call synchronises again, and the text contains both numbers. If 90 against 100 becomes 95
  // against 100, the texts differ and nothing is reported.
  for (const std::string& fault : FindWrongBalances()) {
    if (std::ranges::find(before, fault) != before.end()) ReportFault(fault);
  }
}

void MonkeyTest::CompareFacts() {
  // Compares nothing during a star-up. If the server never answers it, the game keeps the used-up
  // athletes until it restarts.
  if (!IsFree() || core::Context::Services<roster::Athlete>().StarUp.IsUnderWay()) return;
  // Delivers purchases that the store has not reported yet. Otherwise, the restart below would
  // deliver them and change the balances.
  economy::PaymentHandler::Instance().ReverifyUnconsumedPurchase();
  RunFor(3);
  SyncWithServer();
  SyncWithServer(1.5);  // tasks are updated a moment later
  // These facts come from a game that followed the server's updates while it ran. The restarted
  // game loads them anew, so a difference points to an update that was missed or applied
  // differently.
  const Facts followed = CollectFacts();
  Note("restarts the game");
  Restart(0);
  // Waits without tapping, because a tap might claim a reward.
  if (!Await(&IsHome)) return;
  SyncWithServer(0);
  for (const std::string& difference : FindDifferences(followed, CollectFacts()))
    ReportFault(difference);
}

void MonkeyTest::Note(std::string action) {
  // Logs first, because the text is moved away in the next step.
  engine::LogInfo("The player " + action);
  lastActions.push_back(std::move(action));
  constexpr std::size_t MaxReported = 40;
  if (lastActions.size() > MaxReported) lastActions.pop_front();
}

void MonkeyTest::ReportFault(const std::string& fault) {
  // Repeated faults are reported once per test object. ADD_FAILURE does not end the test, so the
  // run continues.
  if (!reported.insert(fault).second) return;
  ADD_FAILURE() << fault << "\nafter " << played << " s with seed " << seed
                << "; last actions: " << fmt::format("{}", fmt::join(lastActions, ", "));
}

// Reports the fault and restarts the game, so that a long run can find more than one fault.
void MonkeyTest::Fail(const std::string& fault) {
  const Dialog<>* const top = Dialog<>::GetTop();
  const net::WsClient& socket = net::WsClient::Instance();
  // The description must be complete before the restart below, which replaces the dialog, scene
  // and connection that it reads. The restart happens even if the same text was reported before,
  // because the game is still stuck.
  ReportFault(
      fmt::format("{}: dialog {}, scene {}, buttons {}; {}, {}, {}", fault,
                  top ? top->GetName() : "none", engine::Scene::Instance().GetName(),
                  fmt::join(FindButtons() | std::views::transform(&Button::name), ", "),
                  launch::AppFlowManager::Instance().IsEnterGame() ? "launched" : "launching",
                  socket.IsConnected()      ? "connected"
                  : socket.IsReconnecting() ? "reconnecting"
                                            : "disconnected",
                  race::GameFlowManager::Instance().GamePipeline ? "in a race" : "no race"));
  Restart(0);
  RunFor(1);
}

}  // namespace racer::app
