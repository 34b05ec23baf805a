/*
 * Tests stored preferences, game options, the choice of a quality level, timers and the coloured
 * game log. GameOptions writes through CPlayerPrefs, so a second GameOptions object shows what was
 * really stored. The fixture empties that store, and thereby each test starts from the default
 * values. Time and frames are advanced by hand, which makes the order of timers predictable.
 */
#include "core/log/game_log.h"
#include "core/settings/engine_settings.h"
#include "core/settings/player_prefs.h"
#include "core/settings/timer.h"
#include "engine/base/log.h"
#include "engine/scene/transform.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

struct SwitchListener : engine::Tracked {
  void OnSwitch(AudioSourceType type, bool value) {
    // Looks up the key during the event, to show whether the option is announced before or after
    // it is stored.
    received.push_back(fmt::format("{} {} {}", static_cast<int>(type), value,
                                   CPlayerPrefs::HasKey(GameOptions::MusicOptionKey)));
  }
  std::vector<std::string> received;
};

class SettingsTest : public test::EngineTest {
 protected:
  SettingsTest() { CPlayerPrefs::DeleteAll(); }
};

TEST_F(SettingsTest, PreferencesKeepTheirStoredFormat) {
  constexpr DeviceKey list{"list"}, count{"count"};
  CPlayerPrefs::SetIntList(list, {3, 10, 7});
  EXPECT_EQ(CPlayerPrefs::GetString(list), "3,10,7");
  EXPECT_EQ(CPlayerPrefs::GetIntList(list), (std::vector<int>{3, 10, 7}));
  CPlayerPrefs::SetIntList(list, {});
  // An empty list removes the key instead of storing an empty text.
  EXPECT_FALSE(CPlayerPrefs::HasKey(list));
  CPlayerPrefs::SetString(list, "3,x");
  // One bad entry makes the whole list unreadable; the valid 3 is not returned alone.
  EXPECT_EQ(CPlayerPrefs::GetIntList(list), std::nullopt);
  CPlayerPrefs::AddInt(count, 2);
  CPlayerPrefs::AddInt(count, 3);
  // A missing number counts as 0, so this is 0 + 2 + 3.
  EXPECT_EQ(CPlayerPrefs::GetInt(count), 5);
  // The default applies only when the key is missing. Here 5 is stored, and it reads as false.
  EXPECT_FALSE(CPlayerPrefs::GetBool(count, true));
  EXPECT_TRUE(CPlayerPrefs::GetBool(DeviceKey{"absent"}, true));
}

TEST_F(SettingsTest, OptionsReportAndStoreOnlyChanges) {
  GameOptions options;
  EXPECT_TRUE(options.IsMusicOn() && options.IsSoundEffectsOn() && options.IsVibrateOn());
  SwitchListener listener;
  options.OnAudioSwitch += engine::Bind<&SwitchListener::OnSwitch>(&listener);
  options.SetIsMusicOn(true);
  options.SetIsMusicOn(false);
  // Turning on what is already on sends no event. The last "false" shows that listeners hear of a
  // change before it is stored.
  EXPECT_EQ(listener.received, std::vector<std::string>{"1 false false"});
  EXPECT_FALSE(GameOptions().IsMusicOn());
  options.SetPerformanceLevel(CustomPerformanceLevel::Medium);
  // This switch is a coarse view of the level: Medium already counts as high, and turning it off
  // selects Low.
  EXPECT_TRUE(options.IsHighQuality());
  options.SetIsHighQuality(false);
  EXPECT_EQ(GameOptions().GetPerformanceLevel(), CustomPerformanceLevel::Low);
}

TEST_F(SettingsTest, PerformanceLevelFollowsHardware) {
  struct Case {
    int processors, graphics, system;
    CustomPerformanceLevel expected;
  };
  using Level = CustomPerformanceLevel;
  // The weakest part decides. High needs 6000 for graphics and 8000 for the system; 5999 or 7999
  // gives Medium. With 4 processors, graphics of 1999 or a system value of 3999, the level is Low
  // whatever the rest is.
  for (const Case& c : {Case{8, 6000, 7999, Level::Medium}, Case{8, 6000, 8000, Level::High},
                        Case{8, 5999, 8000, Level::Medium}, Case{4, 9000, 9000, Level::Low},
                        Case{8, 1999, 9000, Level::Low}, Case{8, 9000, 3999, Level::Low}}) {
    EXPECT_EQ(EngineQualitySettings::GetCustomPerformanceLevel(c.processors, c.graphics, c.system),
              c.expected);
  }
}

TEST_F(SettingsTest, TimersEndWithTheirComponent) {
  engine::Transform& owner = engine::SceneObject::Create("owner").GetTransform();
  std::string log;
  // At half speed, a timer of 1 second takes 2 real seconds, unless it is a realtime one.
  engine::Time::SetScale(0.5f);
  Timer::Schedule(
      1, [&] { log += "s"; }, owner);
  Timer::ScheduleRealtime(
      1, [&] { log += "r"; }, owner);
  Timer::ScheduleFrames(
      0, [&] { log += "0"; }, owner);
  Timer::ScheduleFrames(
      1, [&] { log += "1"; }, owner);
  Timer::ScheduleEndOfFrame([&] { log += "e"; }, owner);
  engine::StopTask(Timer::Schedule(
      0, [&] { log += "x"; }, owner));
  // A delay of 0 frames runs at once, whereas a delay of 0 seconds waits, so that it can still be
  // stopped above.
  EXPECT_EQ(log, "0");
  RunFrames(1);
  Run(1.1);
  // The first three letters are "0", "1" and "e"; the order of the last two is left open. After
  // 1.1 real seconds only 0.55 scaled ones have passed, so "s" is still missing.
  EXPECT_EQ(log.substr(3), "r");
  Run(1);
  EXPECT_EQ(log.substr(3), "rs");
  Timer::Schedule(
      0.5, [&] { log += "x"; }, owner);
  // Turning the object off ends its timers, and turning it on again does not revive them. The 2
  // seconds below would be enough for this one.
  owner.GetObject().SetActive(false);
  owner.GetObject().SetActive(true);
  Run(2);
  EXPECT_EQ(log.substr(3), "rs");
}

TEST_F(SettingsTest, GameLogColorsLinesAndCanBeDisabled) {
  std::vector<std::string> lines;
  const auto earlier = engine::SetLogListener(
      [&](engine::LogLevel, std::string_view line) { lines.emplace_back(line); });
  GameLogManager log;
  // Logging is off in a new manager, so this line must not appear.
  log.Log("quiet");
  log.SetEnable(true);
  log.Log("x", LogType::Warning, LogOrigin::Socket);
  engine::SetLogListener(earlier);
  EXPECT_EQ(lines,
            std::vector<std::string>{"<color=#72EC56>[Socket]</color> <color=#FFEB04>x</color>"});
}

}  // namespace
}  // namespace racer::core
