#include <gtest/gtest.h>
#include <link.h>

#include "core/dialog/dialog.h"
#include "core/settings/game_options.h"
#include "engine/data/asset_files.h"
#include "engine/data/preferences.h"
#include "engine/host/device.h"

namespace {

namespace fs = std::filesystem;

// The folder for temporary files of this process and its children. Its name is random, because a
// killed process leaves its folder behind and process ids are reused.
class OwnTemporaryFolder {
 public:
  OwnTemporaryFolder() {
    if (!mkdtemp(path.data())) throw std::runtime_error(path + " cannot be created");
    setenv("TMPDIR", path.c_str(), 1);
  }
  ~OwnTemporaryFolder() {
    std::error_code error;
    fs::remove_all(path, error);
  }

 private:
  std::string path = fs::temp_directory_path() / "racer_XXXXXX";
};

// Gives each test an empty data folder and default options.
class FreshData : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    folder = fs::temp_directory_path() / "home";
    racer::engine::Device::SetDataFolder(folder);
    KeepMusic();
    ResetOptions();
    racer::core::Dialog<>::ClearAllDialogs();
    racer::engine::Preferences::DeleteAll();  // which the last test's destructors may have set
  }
  void OnTestEnd(const testing::TestInfo&) override {
    fs::remove_all(folder);
    racer::engine::ResetAssetFiles();
  }

  // Keeps the rendered music from test to test, because creating it takes longer than most tests.
  static void KeepMusic() {
    const fs::path made = fs::temp_directory_path() / "music",
                   cache = racer::engine::Device::GetCacheFolder();
    fs::create_directories(made);
    fs::create_directories(cache);
    fs::create_directory_symlink(made, cache / "music");
  }

  // Restores the default options. They last as long as the process, and an earlier test may have
  // changed them.
  static void ResetOptions() {
    auto& options = racer::core::GameOptions::Instance();
    options.SetIsMusicOn(true);
    options.SetIsSoundEffectsOn(true);
    options.SetIsVibrateOn(true);
    options.SetPerformanceLevel(racer::core::CustomPerformanceLevel::None);
  }

  fs::path folder;
};

// If the program has the name of a test folder, such as core_tests, selects only the tests in that
// folder.
void ChooseFolder(const fs::path& program) {
  std::string folder = program.filename();
  folder.resize(folder.size() - std::min(folder.size(), std::string_view("_tests").size()));
  if (folder == "all" || GTEST_FLAG_GET(filter) != "*") return;
  const testing::UnitTest& tests = *testing::UnitTest::GetInstance();
  std::string filter;
  for (int i = 0; i < tests.total_test_suite_count(); ++i) {
    const testing::TestSuite& suite = *tests.GetTestSuite(i);
    const std::string file = suite.GetTestInfo(0)->file();
    if (file.find("tests/" + folder + "/") != std::string::npos)
      filter += std::string(suite.name()) + ".*:";
  }
  GTEST_FLAG_SET(filter, filter);
}

}  // namespace

// Excludes thread-local storage from the leak check, which sometimes crashes when it scans the
// storage of ending threads.
extern "C" const char* __lsan_default_options() { return "use_tls=0"; }
// Ignores leaks in these libraries, because they keep memory until the program ends, some of it
// referenced only from thread-local storage.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig\nleak:libicuuc\nleak:libglib-2.0\nleak:libSDL2\nleak:ld-linux";
}

// Defined only in builds with sanitizers.
extern "C" [[gnu::weak]] void __lsan_register_root_region(const void* begin, std::size_t size);

// Makes the leak check search the main thread's thread-local storage, which use_tls=0 excludes.
// Otherwise, it would report objects that only this storage refers to.
static int SearchOwnMemory(dl_phdr_info* library, std::size_t, void*) {
  for (int i = 0; i < library->dlpi_phnum && library->dlpi_tls_data; ++i) {
    const ElfW(Phdr)& part = library->dlpi_phdr[i];
    if (part.p_type != PT_TLS) continue;
    __lsan_register_root_region(library->dlpi_tls_data, part.p_memsz);
  }
  return 0;
}

int main(int argc, char** argv) {
  if (__lsan_register_root_region) dl_iterate_phdr(&SearchOwnMemory, nullptr);
  const OwnTemporaryFolder temporary;
  // Tests expect English, whatever the developer's language.
  setenv("LC_ALL", "C", 1);
  // Keeps tests from using the desktop's services or opening its browser.
  setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/none", 1);
  setenv("XDG_CURRENT_DESKTOP", "X-Generic", 1);
  setenv("BROWSER", "true", 1);
  // Sound is mixed, but not played.
  setenv("ALSOFT_DRIVERS", "null", 0);
  testing::InitGoogleTest(&argc, argv);
  ChooseFolder(argv[0]);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshData());
  return RUN_ALL_TESTS();
}
