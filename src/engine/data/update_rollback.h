#pragma once

#include "engine/data/asset_package.h"

namespace racer::engine {

// Reverts an update that prevents the game from starting. An update is
// - fetched: its files are stored, but not used;
// - on trial once the version list names it: the previous list is kept;
// - proven once the home has been open for a while after a launch with the update;
// - reverted if the game crashes before that, or is started several times in a row without reaching
//   the home: the next start restores the previous list.
class UpdateRollback : public Singleton<UpdateRollback> {
 public:
  static constexpr std::string_view File = "trial.json";  // next to the version list
  static constexpr int MaxFailures = 3;
  // Seconds in the home after which an update is proven.
  static constexpr double StableHomeSeconds = 30;

  // Called before an update is added to the version list. Saves the previous list, and returns
  // false if that fails.
  bool Begin(const AssetVersions& before);
  // Called when the program starts. Removes a failed update from the list.
  void OnStart(AssetVersions& list);
  // Called when the game restarts within the same process.
  void OnRelaunch();
  // Called when this start has reached the home, or has failed for reasons outside the game.
  static void ResetFailures();
  // Called after StableHomeSeconds seconds in the home.
  void OnHomeStable();

  // Returns the files of the previous version list; empty if no update is on trial.
  static std::vector<AssetFile> GetBefore();

 private:
  std::vector<AssetFile> launched;  // the version list at the last launch
};

}  // namespace racer::engine
