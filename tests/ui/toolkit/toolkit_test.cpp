/*
 * Exercises red dot counters, shared countdowns, a counting dictionary and named animation events.
 * Red dot tests set counts on paths and read the views, which the manager updates when a view is
 * registered and when a count changes. Countdown tests attach listeners to keys of the default
 * center, advance time and take the recorded seconds. Some of them replace the server clock, which
 * is static, and put it back at the end.
 */
#include "core/kits/time_kit.h"
#include "net/time/server_time_manager.h"
#include "support/engine_test.h"
#include "ui/toolkit/anim_event_helper.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/toolkit/dict_counter.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::ui {
namespace {

using engine::Bind;
using engine::SceneObject;

class RedDotTest : public test::EngineTest {
 protected:
  // The dot and its text are separate root objects, so the text can still be read after the dot is
  // hidden or destroyed.
  struct Dot {
    SceneObject& object = SceneObject::CreateRect("dot");
    engine::Text& text = SceneObject::CreateRect("count").AddComponent<engine::Text>();
    std::string Read() const { return (object.IsActive() ? "shown " : "hidden ") + text.GetText(); }
  };
  // Registering updates the views at once with the current count, and it moves an object away from
  // the path it was registered on before.
  void Show(const std::string& path, const Dot& dot) {
    dots->SetRedDotNodeCallback(path, {}, &dot.object, &dot.text);
  }

  // Each test gets its own manager, so counts start from zero.
  std::shared_ptr<RedDotManager> dots = core::MakeManager<RedDotManager>();
};

TEST_F(RedDotTest, CountsAddUpAlongThePath) {
  // The count is set before any view exists; the views must pick it up when they are registered.
  dots->SetInvoke(RedDotConst::ShopSkinLottery, 1, false);
  const Dot home, skin;
  Show(RedDotConst::Home, home);
  Show(RedDotConst::ShopSkin, skin);
  EXPECT_EQ(home.Read(), "shown 1");

  // With isAdded the number is added to the path's own count; otherwise it replaces that count.
  // What lies below the path is kept either way.
  struct Step {
    std::string path;
    int number;
    bool isAdded;
    std::string home, skin;
  };
  // A path shows its own count plus those below it. After the first step ShopSkin has 2 of its own
  // and 1 from the lottery, so both views show 3. Setting 2 again changes nothing, and 4 mails
  // raise only Home, to 7. Subtracting 5 from ShopSkin's own 2 stops at 0, which leaves Home with
  // the 4 mails.
  for (const Step& step :
       std::vector<Step>{{RedDotConst::ShopSkin, 2, true, "shown 3", "shown 3"},
                         {RedDotConst::ShopSkin, 2, false, "shown 3", "shown 3"},
                         {RedDotConst::MailEntry, 4, false, "shown 7", "shown 3"},
                         {RedDotConst::ShopSkinLottery, 0, false, "shown 6", "shown 2"},
                         // More than there is to subtract.
                         {RedDotConst::ShopSkin, -5, true, "shown 4", "hidden 0"},
                         {RedDotConst::MailEntry, 0, false, "hidden 0", "hidden 0"},
                         {RedDotConst::Home, 1, false, "shown 1", "hidden 0"}}) {
    dots->SetInvoke(step.path, step.number, step.isAdded);
    EXPECT_EQ(home.Read(), step.home) << step.path << " " << step.number;
    EXPECT_EQ(skin.Read(), step.skin) << step.path << " " << step.number;
  }
}

TEST_F(RedDotTest, ViewsCanFormatTheCount) {
  // Writes one bar per count and then a full stop, so every update leaves a trace, even one with
  // zero. It has no scene object, so IsGone must keep it registered.
  struct Tally : RedDotNodeUI {
    explicit Tally(std::string& text) : RedDotNodeUI(nullptr), text(text) {}
    void UpdateUI(std::int32_t dotNum) const override { text += std::string(dotNum, '|') + "."; }
    bool IsGone() const override { return false; }
    std::string& text;
  };
  std::string text;
  dots->SetRedDotNodeCallback(RedDotConst::Home, {}, std::make_shared<Tally>(text));
  dots->SetInvoke(RedDotConst::HomeTasks, 3, false);
  dots->Dispose();
  // Registration writes ".", the new count "|||." and Dispose a last ".", since it reports zero to
  // the views.
  EXPECT_EQ(text, ".|||..");
}

TEST_F(RedDotTest, DotsFollowTheirPathUntilReassignedOrLogout) {
  const Dot lobby, screen, gone;
  Show(RedDotConst::HomeTasks, lobby);
  Show(RedDotConst::HomeTasks, screen);
  Show(RedDotConst::HomeTasks, gone);
  // The manager still holds this view; the next update must skip it and reach the other two.
  engine::Destroy(&gone.object);
  dots->SetInvoke(RedDotConst::HomeTasks, 3, false);
  EXPECT_EQ(lobby.Read(), "shown 3");
  EXPECT_EQ(screen.Read(), "shown 3");
  // Moving screen to another path ends its link to HomeTasks. It shows the shop's count of 0 and
  // ignores the 5 that follows.
  Show(RedDotConst::HomeShop, screen);
  dots->SetInvoke(RedDotConst::HomeTasks, 5, false);
  EXPECT_EQ(lobby.Read(), "shown 5");
  EXPECT_EQ(screen.Read(), "hidden 0");
  dots->Dispose();
  EXPECT_EQ(lobby.Read(), "hidden 0");
  EXPECT_EQ(dots->GetDotNum(RedDotConst::Home), 0);
}

// Records the seconds that it receives.
struct Listener {
  void Record(std::int32_t seconds) { received += fmt::format("{} ", seconds); }
  // Restarts the countdown from inside its own callback, so the center must cope with a key being
  // replaced while it is calling listeners.
  void RecordAndRestart(std::int32_t seconds) {
    Record(seconds);
    if (seconds == 0) CountDownCenter::DefaultCenter().StartCountDown(5, "key", Other());
  }
  // Every call binds anew. Leaving a countdown works because callbacks with the same object and
  // method compare equal.
  CountDownCenter::Callback Callback() { return Bind<&Listener::Record>(this); }
  CountDownCenter::Callback Other() { return Bind<&Listener::RecordAndRestart>(this); }
  // Returns the record and empties it, so each check covers just what arrived since the previous
  // one.
  std::string Take() { return std::exchange(received, {}); }
  std::string received;
};

class CountDownTest : public test::EngineTest {
 protected:
  CountDownCenter& center = CountDownCenter::DefaultCenter();
  Listener a, b;
};

TEST_F(CountDownTest, ViewsShareOneCountDown) {
  center.StartCountDown(3, "key", a.Callback());
  // The key is already running, so the 100 is ignored, and joining twice registers b once. The
  // join reports at once: 4, one above the start value, because no frame has counted down yet. The
  // first frame then gives 3.
  center.JoinCountDown(100, "key", b.Callback());
  center.JoinCountDown(100, "key", b.Callback());
  EXPECT_EQ(b.Take(), "4 ");
  Run(1.5);
  center.ExitCountDown("key", a.Callback());
  Run(3);
  EXPECT_EQ(b.Take(), "3 2 1 0 ");
  // Compares only the beginning, so one more call to a around its exit would not matter.
  EXPECT_TRUE(a.Take().starts_with("3 2 "));
  EXPECT_EQ(a.Take(), "");
}

TEST_F(CountDownTest, CanBeRestarted) {
  center.StartCountDown(5, "key", a.Callback());
  // Starting a running key replaces its listeners, so a hears nothing. The negative time counts as
  // 0, which makes b restart the key with 5 seconds for the next frame.
  center.StartCountDown(-7, "key", b.Other());
  RunFrames(1);
  EXPECT_EQ(a.Take(), "");
  EXPECT_EQ(b.Take(), "0 ");
  RunFrames(1);
  EXPECT_EQ(b.Take(), "5 ");
  // Once its last listener has left, the countdown is over. The join therefore starts a new one
  // with its own 2 seconds instead of continuing from 5.
  center.ExitCountDown("key", b.Other());
  center.JoinCountDown(2, "key", a.Callback());
  Run(0.1);
  EXPECT_EQ(a.Take(), "2 ");
  center.StopCountDown("key");
  Run(3);
  EXPECT_EQ(a.Take() + b.Take(), "");
}

TEST_F(CountDownTest, FollowsTheServersClock) {
  const std::int64_t now = net::ServerTimeManager::GetServerTimestamp();
  center.StartCountDown(500, "key", a.Callback());
  RunFrames(1);
  EXPECT_EQ(a.Take(), "500 ");
  // Both offsets are relative to the same start: a clock 300 seconds ahead leaves about 200, and
  // one 300 behind leaves about 800. The tolerance covers the time that passes during the test.
  for (const int ahead : {300, -300}) {
    net::ServerTimeManager::OnTimestampSynced(now + ahead);
    RunFrames(1);
    EXPECT_NEAR(std::stoi(a.Take()), 500 - ahead, 2);
  }
  // The clock and its getter are static; left as they are, they would reach the tests that run
  // later.
  net::ServerTimeManager::OnTimestampSynced(0);
  core::TimeKit::SetupServerTimeGetter(nullptr);
}

TEST_F(CountDownTest, CountsDownToTheEndOfDay) {
  // The clock stands still 100 seconds before a multiple of 86,400, the seconds in a day, so every
  // report is 100.
  core::TimeKit::SetupServerTimeGetter([] { return 86'400 * 3 - 100; });
  center.JoinOnDayCountDown(a.Callback());
  RunFrames(1);
  center.ForceRefresh("one_day_count_down");
  // Refreshing an unknown key does nothing. The two reports come from the frame and from the
  // refresh by the daily countdown's key.
  center.ForceRefresh("none");
  EXPECT_EQ(a.Take(), "100 100 ");
  center.ExitOnDayCountDown(a.Callback());
  center.JoinOnDayCountDown(b.Callback());
  // No frame has run since b joined, so this value comes from the join itself.
  EXPECT_EQ(b.Take(), "100 ");
  center.StopAllCountDown();
  Run(2);
  EXPECT_EQ(a.Take() + b.Take(), "");
  core::TimeKit::SetupServerTimeGetter(nullptr);
}

TEST(DictCounterTest, ZeroCountsAreRemoved) {
  DictCounter<std::string> counts;
  // Subtracting from a missing key gives 0 and must not leave an entry behind. Further down, 1 - 5
  // also stops at 0.
  EXPECT_EQ(counts.SubValue("milk", 1), 0);
  EXPECT_TRUE(counts.empty());
  EXPECT_EQ(counts.AddValue("milk", 3), 3);
  EXPECT_EQ(counts.SubValue("milk", 2), 1);
  EXPECT_EQ(counts.SubValue("milk", 5), 0);
}

struct Screen {
  void Open() { calls += "open "; }
  void Close() { calls += "close "; }
  std::string calls;
};

class AnimEventTest : public test::EngineTest {};

TEST_F(AnimEventTest, LastRegisteredActionRuns) {
  Screen screen;
  auto& helper = SceneObject::Create("machine").AddComponent<AnimEventHelper>();
  helper.RegisterEvent("Open", Bind<&Screen::Close>(&screen));
  // A second registration under the same name replaces the first, so "close" is not recorded.
  // Invoking a name that is unknown or was unregistered has no effect.
  helper.RegisterEvent("Open", Bind<&Screen::Open>(&screen));
  helper.RegisterEvent("Lever", Bind<&Screen::Close>(&screen));
  helper.UnregisterEvent("Lever");
  for (const char* name : {"Coin", "Open", "Lever"}) helper.InvokeEvent(name);
  EXPECT_EQ(screen.calls, "open ");
}

}  // namespace
}  // namespace racer::ui
