/*
 * Restarts a whole game in one process to check when an installed update is kept and when the
 * previous version returns. The fixture first installs an update and lets it prove itself, so
 * there is a sound version to go back to. Tests then offer another one, end the game in some way,
 * start it again and read an asset to see which version is in use. What counts is how the run that
 * started with the update has ended.
 */
#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/asset_package.h"
#include "engine/data/files.h"
#include "engine/data/update_rollback.h"
#include "support/game_test.h"
#include "ui/home/home_ui.h"

namespace racer::launch {
namespace {

// `Notes` is harmless, and its text tells which update is installed. `Home` is the layout that an
// update can break.
constexpr const char *Notes = "test/notes.txt", *Home = "templates/Scenes/Camp.xml";
// This is well-formed and still loads, but it contains no home screen.
constexpr const char* NoHome = "<Object name='Camp'><Object name='nothing'/></Object>";

// Only `Closed` pauses the game before it ends, and only `Crashed` leaves a crash report. `Killed`
// leaves neither.
enum class End { Closed, Killed, Crashed };

// An update may break the start of the game. The player must always get into the game again.
class UpdateTrialTest : public test::GameTest {
 protected:
  UpdateTrialTest() {
    engine::Scene::Instance().Load("First");
    EXPECT_TRUE(WaitFor(&IsAtHome));
    Offer("good");
    // Staying this long at home proves "good", so later rollbacks can return to it.
    Stay(engine::UpdateRollback::StableHomeSeconds);
  }
  ~UpdateTrialTest() override { engine::ResetAssetFiles(); }

  // Both conditions are needed: with the broken layout, `IsHome` becomes true although there is no
  // home screen.
  static bool IsAtHome() { return IsHome() && ui::HomeUI::InsHome(); }
  static std::string Read() { return engine::ReadAssetFile(Notes).value_or(""); }
  // Offers an update, and waits until the game has launched again with it.
  void Offer(const std::string& notes) {
    server->AnnounceAsset(Notes, notes);
    EXPECT_TRUE(WaitFor([&] { return Read() == notes; }));
    // Without this step, the next wait could be satisfied by the home screen that was there before
    // the relaunch.
    EXPECT_TRUE(WaitFor([] { return !IsAtHome(); }));
    EXPECT_TRUE(WaitFor(&IsAtHome));
  }
  void Stay(double seconds) {
    constexpr double Frame = 0.3;
    // Always overshoots a little, so that a limit is surely passed. `Stay(0)` runs one frame, and
    // `Stay(1)` runs five, which is 1.5 seconds.
    for (; seconds > -Frame; seconds -= Frame) {
      engine::Time::AdvanceManualClock(Frame);
      running->RunFrame(Frame);
    }
  }
  // Ends the program in the given way, and starts it again.
  void StartAgain(End end) {
    if (end == End::Closed) running->Pause();
    core::Bus().Publish(EventLogout{});
    // The old engine must be gone first. The assignment below alone would create the new one
    // before destroying the old one.
    running.reset();
    if (end == End::Crashed) {
      ASSERT_TRUE(engine::WriteFile(engine::CrashReport::GetFile(), "SIGSEGV"));
    }
    engine::ResetAssetFiles();
    running = std::make_unique<engine::Engine>(engine::MakeNullHost());
    engine::Scene::Instance().Load("First");
    // One frame only, so that callers can see which version the start has chosen before the home
    // screen is reached.
    RunFrames(1);
  }
};

TEST_F(UpdateTrialTest, RollsBackUpdateThatCrashesAtStart) {
  // A crash right after arriving and one ten seconds later must both count against the update.
  for (const double secondsAtHome : {0, 10}) {
    SCOPED_TRACE(secondsAtHome);
    Offer("fatal");
    Stay(secondsAtHome);
    // Makes the installed files look 40 days old, so the rollback must not depend on recent file
    // times.
    for (const auto& file : std::filesystem::directory_iterator(
             engine::AssetPackage::GetPath("versions.json")->parent_path())) {
      last_write_time(file, file.last_write_time() - std::chrono::days(40));
    }
    StartAgain(End::Crashed);
    EXPECT_EQ(Read(), "good");
    EXPECT_TRUE(WaitFor(&IsAtHome));
    Stay(1);
    EXPECT_EQ(Read(), "good") << "must not install the failed update again";
  }
}

TEST_F(UpdateTrialTest, RollsBackUpdateThatBlocksHome) {
  // `Offer` cannot be used here, because it waits for a home screen that this update prevents.
  server->AnnounceAsset(Home, NoHome);
  EXPECT_TRUE(WaitFor([] { return !IsAtHome(); }));
  int starts = 0;
  // Each round is one failed run, ended alternately by closing and killing. The limit of 10 only
  // ends the loop if no rollback comes.
  for (; engine::ReadAssetFile(Home) == NoHome && starts < 10; ++starts) {
    EXPECT_TRUE(WaitFor(&IsHome));
    Stay(60);
    StartAgain(starts % 2 == 0 ? End::Closed : End::Killed);
  }
  EXPECT_EQ(starts, engine::UpdateRollback::MaxFailures);
  EXPECT_TRUE(WaitFor(&IsAtHome));
  EXPECT_EQ(Read(), "good");
}

TEST_F(UpdateTrialTest, KeepsUpdateAfterUnrelatedFailures) {
  // Once an update has proven itself, later crashes do not count against it.
  StartAgain(End::Crashed);
  EXPECT_TRUE(WaitFor(&IsAtHome));
  EXPECT_EQ(Read(), "good");

  Offer("better");
  for (const bool hasServer : {true, false}) {
    SCOPED_TRACE(hasServer);
    if (!hasServer) server.reset();
    // Twice the permitted number of failures, but each run is short and closed normally. Neither
    // these nor starts without a server may count against the update.
    for (int i = 0; i < 2 * engine::UpdateRollback::MaxFailures; ++i) {
      Stay(1);
      StartAgain(End::Closed);
    }
  }
  StartServer();
  StartAgain(End::Closed);
  EXPECT_TRUE(WaitFor(&IsAtHome));
  EXPECT_EQ(Read(), "better");
}

// The player goes on playing with the update. That does not prove that the game can start with it.
TEST_F(UpdateTrialTest, UpdateDuringPlayIsTestedAtNextStart) {
  // The last argument makes the difference to `Offer`: the update is installed while the player
  // stays at home, without a relaunch.
  const auto offer = [&](const std::string& notes) {
    server->AnnounceAsset(Notes, notes, false);
    EXPECT_TRUE(WaitFor([&] { return Read() == notes; }));
    EXPECT_TRUE(IsAtHome());
    Stay(100);
  };
  offer("better");
  StartAgain(End::Crashed);
  EXPECT_EQ(Read(), "better") << "must keep an update that did not cause the crash";
  EXPECT_TRUE(WaitFor(&IsAtHome));
  // Now "better" has been started and proven, so the rollback below returns to it and not to
  // "good".
  Stay(engine::UpdateRollback::StableHomeSeconds);

  offer("fatal");
  // The first start with "fatal" is its trial. The crash that follows belongs to it and undoes it.
  StartAgain(End::Closed);
  EXPECT_EQ(Read(), "fatal");
  StartAgain(End::Crashed);
  EXPECT_EQ(Read(), "better");
}

}  // namespace
}  // namespace racer::launch
