/*
 * Checks that preferences keep their values and types in a JSON file across restarts of the
 * engine. Changes reach the file after frames or through Save, and the tests compare the file
 * itself or start a new engine to read it again.
 */
#include "engine/data/preferences.h"

#include "engine/data/files.h"
#include "engine/host/device.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class PreferencesTest : public test::EngineTest {
 protected:
  void Restart() {
    // The old engine must be gone before the new one starts, which a plain assignment would not
    // ensure.
    running.reset();
    running = std::make_unique<Engine>(MakeNullHost());
  }
  std::filesystem::path file = Device::GetDataFolder() / "preferences.json";
};

TEST_F(PreferencesTest, ValuesKeepTheirTypeAcrossRestarts) {
  Preferences::SetInt("number", std::numeric_limits<int>::min());
  Preferences::SetFloat("real", 0.1f);
  Preferences::SetFloat("whole", 2);
  Preferences::SetString("text", "\"Höhe\"\n");
  Preferences::SetInt("gone", 1);
  Preferences::DeleteKey("gone");
  Restart();
  EXPECT_EQ(Preferences::GetInt("number"), std::numeric_limits<int>::min());
  EXPECT_EQ(Preferences::GetFloat("real"), 0.1f);
  EXPECT_EQ(Preferences::GetFloat("whole"), 2);
  // The value was stored as a real, so asking for an integer gives the default 7, even though 2 is
  // a whole number.
  EXPECT_EQ(Preferences::GetInt("whole", 7), 7);
  EXPECT_EQ(Preferences::GetString("text"), "\"Höhe\"\n");
  EXPECT_EQ(Preferences::GetString("gone", "none"), "none");
  // A key has one type at a time: the text replaces the number.
  Preferences::SetString("number", "now a text");
  EXPECT_EQ(Preferences::GetInt("number"), 0);
  Preferences::DeleteAll();
  Restart();
  EXPECT_FALSE(Preferences::HasKey("text"));
}

TEST_F(PreferencesTest, ChangesAreWrittenAfterEachFrame) {
  Preferences::DeleteAll();
  for (int i = 1; i <= 20; ++i) {
    Preferences::SetInt("step", i);
    RunFrames(1);
  }
  // The file may be written a little later than the frame, so this waits up to 500 times for a
  // millisecond. The last of the 20 values must win.
  for (int i = 0; i < 500 && ReadFile(file) != R"({"numbers":{"step":20},"reals":{},"texts":{}})";
       ++i) {
    usleep(1000);
  }
  EXPECT_EQ(ReadFile(file), R"({"numbers":{"step":20},"reals":{},"texts":{}})");
  EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600));
}

TEST_F(PreferencesTest, AnUnreadableFileCountsAsAbsent) {
  ASSERT_TRUE(WriteFile(file, "{\"numbers\":{\"a\":1},\"te"));
  // Even the complete entry before the cut is dropped.
  EXPECT_FALSE(Preferences::HasKey("a"));
  Preferences::SetInt("b", 2);
  Preferences::Save();
  Restart();
  EXPECT_EQ(Preferences::GetInt("b"), 2);
}

}  // namespace
}  // namespace racer::engine
