#pragma once

#include "engine/data/asset_package.h"

namespace racer::engine {

// The life of an update:
// - fetched: its files are there, and nobody uses them;
// - on trial, as soon as the list of versions names it: what the list named before is kept;
// - proven, when the player's home has stood for a while after a launch that began with it;
// - given up, when the game crashes before that, or has been started several times in a row without
//   coming home: the next start goes back to what there was before.
class AssetTrial : public Singleton<AssetTrial> {
 public:
  static constexpr std::string_view File = "trial.json";  // beside the list of versions
  static constexpr int MostFailures = 3;
  // Seconds. A crash after that is no longer one of the start.
  static constexpr double HomeStands = 30;

  // The list is about to name an update. False when the way back can't be kept.
  bool Begin(const AssetVersions& before);
  // The program starts. An update that has failed leaves the list.
  void OnStart(AssetVersions& list);
  // The game begins anew in the same program.
  void OnRelaunch();
  // This start has led home, or something else than the game has kept the player from it.
  static void Excuse();
  void OnHomeStood();

  // What the way back leads to.
  static std::vector<AssetFile> GetBefore();

 private:
  std::vector<AssetFile> launched;  // what the list named when the game last began
};

}  // namespace racer::engine
