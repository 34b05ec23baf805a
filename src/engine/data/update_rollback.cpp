#include "engine/data/update_rollback.h"

#include <algorithm>

#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace racer::engine {
namespace {

// Stored on disk while an update is on trial.
struct Trial {
  std::vector<AssetFile> before;
  bool isLaunched = false;  // whether the game was launched with the update
  int failures = 0;         // consecutive starts that did not reach home, including this one
  std::int64_t crash = 0;   // time of the latest crash when this was saved
  BOOST_DESCRIBE_CLASS(Trial, (), (before, isLaunched, failures, crash), (), ())
};

std::filesystem::path GetFile() { return *AssetPackage::GetPath(UpdateRollback::File); }
std::filesystem::path GetList() { return *AssetPackage::GetPath("versions.json"); }

std::optional<Trial> Read() {
  Trial trial;
  const auto text = ReadFile(GetFile());
  return text && ReadJson(*text, trial, UpdateRollback::File) ? std::optional(trial) : std::nullopt;
}

// Returns the time of the latest crash, or 0. Compare it only for equality, because the system
// clock may have been changed since.
std::int64_t FindLatestCrash() {
  std::error_code error;
  const auto time = std::filesystem::last_write_time(CrashReport::GetFile(), error);
  return error ? 0 : std::int64_t{time.time_since_epoch().count()};
}

bool Write(Trial trial) {
  trial.crash = FindLatestCrash();
  return WriteFile(GetFile(), WriteJson(trial));
}

void End() {
  std::error_code error;
  std::filesystem::remove(GetFile(), error);
}

bool HasFailed(const Trial& trial) {
  const std::int64_t crash = FindLatestCrash();
  const bool hasCrashed = crash != 0 && crash != trial.crash;
  return (trial.isLaunched && hasCrashed) || trial.failures >= UpdateRollback::MaxFailures;
}

}  // namespace

bool UpdateRollback::Begin(const AssetVersions& before) { return Read() || Write({before.data}); }

void UpdateRollback::OnStart(AssetVersions& list) {
  if (auto trial = Read()) {
    // Keeps the timestamp of the failed update and marks the list complete. Otherwise, the game
    // would fetch the update again.
    const auto goBack = [&] {
      list.data = trial->before;
      list.isWhole = true;
    };
    if (HasFailed(*trial)) {
      LogError("The last update keeps the game from starting; reverting it");
      goBack();
      if (WriteVersions(GetList(), list)) End();
    } else {
      trial->isLaunched = true;
      ++trial->failures;
      // Reverts the update if the disk is full, because its failures could not be counted.
      if (!Write(*trial)) goBack();
    }
  }
  launched = list.data;
}

void UpdateRollback::OnRelaunch() {
  launched = ReadVersions(GetList()).value_or(AssetVersions()).data;
  auto trial = Read();
  if (!trial) return;
  trial->isLaunched = true;
  trial->failures = std::max(trial->failures, 1);
  Write(*trial);
}

void UpdateRollback::ResetFailures() {
  auto trial = Read();
  if (trial && std::exchange(trial->failures, 0) > 0) Write(*trial);
}

void UpdateRollback::OnHomeStable() {
  if (!Read()) return;
  const auto list = ReadVersions(GetList());
  if (list && std::ranges::is_permutation(list->data, launched)) return End();
  Write({launched});  // `launched` is proven; a newer update stays on trial
}

std::vector<AssetFile> UpdateRollback::GetBefore() { return Read().value_or(Trial()).before; }

}  // namespace racer::engine
