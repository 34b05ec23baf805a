/*
 * Plays through updates of the assets that make the program crash, cannot be stored, or are still
 * incomplete, and checks which assets the next start uses. A call of OnStart with the list from
 * versions.json stands for a start of the program, and writing the crash report file stands for a
 * crash. The file name of the first entry, such as "old" or "fatal", tells which version a start
 * has chosen.
 */
#include "engine/data/update_rollback.h"

#include <sys/resource.h>

#include <csignal>

#include "engine/base/crash_report.h"
#include "engine/data/files.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

// While an instance exists, no file can be written.
class FullDisk {
 public:
  FullDisk() {
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit drops to 0. A process without privileges could not raise a lowered hard
    // limit again in the destructor.
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() {
    // The limit rises before the old handler returns, so no write can meet the limit while SIGXFSZ
    // would end the process.
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);
  }
  FullDisk(const FullDisk&) = delete;

 private:
  rlimit before;
  // A write beyond the limit raises SIGXFSZ, which ends the process by default. If the signal is
  // ignored, the write just fails. This initializer runs before the constructor's body, so the
  // signal is already ignored when the limit drops.
  const sighandler_t handler = signal(SIGXFSZ, SIG_IGN);
};

class UpdateRollbackTest : public test::EngineTest {
 protected:
  // Returns the assets that a program uses if it starts now.
  std::string Start(UpdateRollback& trial) {
    AssetVersions list = ReadVersions(path).value();
    // OnStart can change the list in place, so the file name must be read after it.
    trial.OnStart(list);
    return list.data.at(0).file;
  }
  void Update(const std::string& file) {
    EXPECT_TRUE(UpdateRollback::Instance().Begin(ReadVersions(path).value()));
    EXPECT_TRUE(WriteVersions(path, {.data = {{"main", file}}}));
  }

  const std::filesystem::path path = *AssetPackage::GetPath("versions.json");
};

TEST_F(UpdateRollbackTest, FullDiskPostponesUpdate) {
  ASSERT_TRUE(WriteVersions(path, {.data = {{"main", "old"}}}));
  {
    const FullDisk full;
    EXPECT_FALSE(UpdateRollback::Instance().Begin({}))
        << "must not install an update that cannot be rolled back";
  }
  Update("new");
  {
    const FullDisk full;
    // versions.json already names "new", but this start cannot write anything, so it has to stay
    // with "old".
    EXPECT_EQ(Start(UpdateRollback::Instance()), "old");
  }
  EXPECT_EQ(Start(UpdateRollback::Instance()), "new");
}

TEST_F(UpdateRollbackTest, OnlyCrashesSinceTheUpdateCount) {
  ASSERT_TRUE(WriteVersions(path, {.data = {{"main", "old"}}}));
  // An old crash report does not count, even if its time is in the future because the clock was
  // wrong.
  ASSERT_TRUE(WriteFile(CrashReport::GetFile(), "SIGSEGV"));
  last_write_time(CrashReport::GetFile(),
                  std::filesystem::file_time_type::clock::now() + std::chrono::years(1));
  Update("new");
  EXPECT_EQ(Start(UpdateRollback::Instance()), "new");
  EXPECT_EQ(Start(UpdateRollback::Instance()), "new");
  // The report now gets the current time, which is a year earlier than the time it had. Looking
  // only for a later time would miss this crash.
  ASSERT_TRUE(WriteFile(CrashReport::GetFile(), "SIGSEGV"));
  EXPECT_EQ(Start(UpdateRollback::Instance()), "old");
}

TEST_F(UpdateRollbackTest, RolledBackUpdateCountsAsComplete) {
  ASSERT_TRUE(WriteVersions(path, {.data = {{"main", "old"}}}));
  Update("fatal");
  AssetVersions list = ReadVersions(path).value();
  list.isWhole = false;  // the rest is still being downloaded
  UpdateRollback::Instance().OnStart(list);
  ASSERT_TRUE(WriteFile(CrashReport::GetFile(), "SIGSEGV"));
  UpdateRollback::Instance().OnStart(list);
  EXPECT_EQ(list.data.at(0).file, "old");
  EXPECT_TRUE(list.isWhole) << "must count as complete, or the server would send the update again";
}

TEST_F(UpdateRollbackTest, OtherInstanceConfirmsOnlyItsOwnVersion) {
  ASSERT_TRUE(WriteVersions(path, {.data = {{"main", "old"}}}));
  UpdateRollback first, second;
  Start(first);
  Update("fatal");
  EXPECT_EQ(Start(second), "fatal");
  // This instance started with "old", so its call must not confirm "fatal", which only the second
  // one has started.
  first.OnHomeStable();
  int crashes = 0;
  // Each turn starts the second instance and reports a crash if it still uses "fatal". Without a
  // rollback the loop ends at 10, and the check below fails.
  for (; crashes < 10 && Start(second) == "fatal"; ++crashes) {
    ASSERT_TRUE(WriteFile(CrashReport::GetFile(), "SIGSEGV"));
  }
  EXPECT_LE(crashes, 2);
}

}  // namespace
}  // namespace racer::engine
