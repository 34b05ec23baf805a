#pragma once

#include "core/dialog/problem_box.h"
#include "engine/base/delegate.h"
#include "engine/data/asset_package.h"
#include "net/ws/pb.h"

namespace racer::launch {

// Downloads the assets that the server announces: required ones before the player enters the game,
// the rest in the background. AppPipelineAssetHotUpdate owns the only instance and is notified of
// each step.
class FetchUpdates : public engine::Tracked {
 public:
  FetchUpdates();

  engine::Delegate<void()> HotUpdateStart, HotUpdateComplete;
  // Called when manifests must be downloaded.
  engine::Delegate<void(const engine::AssetVersions&)> BuildInfoDownload;
  // Called when assets must be downloaded.
  engine::Delegate<void(const engine::AssetVersions&)> RequiredDownload;

  // Whether a list of updates is being processed. Later lists wait for its end.
  bool IsRunning() const { return isRunning; }
  // Drops a failed update, because a new launch gets a new list. Returns false if no update had
  // failed.
  bool DropFailed();
  // Logs in debug mode only.
  static void Log(std::string_view text);

 private:
  void OnHotUpdate(const pb::AssetSync& sync);
  void OnHotUpdatePreDownload(const pb::AssetSync& sync);
  engine::Task<> UpdateNext();
  engine::Task<> Update(engine::AssetVersions versions);
  // These return false if a download has failed. The update then ends without another attempt. The
  // next attempt uses a new list from the server, which arrives at the next launch or has already
  // arrived.
  engine::Task<bool> UpdateRequired(engine::AssetVersions versions);
  engine::Task<bool> PreDownloadBundles(engine::AssetVersions versions,
                                        std::vector<std::string> manifests);
  engine::Task<bool> Fetch(std::shared_ptr<engine::AssetDownload> download);
  void ShowFailDialog(bool hasRoom);

  core::ProblemBox problem;
  bool isRunning = false;
  std::optional<engine::AssetVersions> next;
};

// Applies lists of updates, and stores them.
struct ApplyUpdate {
  // Starts to use the manifests of that update type, and adds them to the stored list unless the
  // stored list is newer.
  static void ApplyChanges(const engine::AssetVersions& versions, int updateType);
  // Returns the files of the list that are missing on this device, or nothing if the current list
  // is at least as new.
  static std::vector<engine::AssetFile> AnalyzeDownloadContent(
      const engine::AssetVersions& versions);
};

}  // namespace racer::launch
