#pragma once

#include "core/dialog/trouble_box.h"
#include "engine/base/delegate.h"
#include "engine/data/asset_package.h"
#include "net/ws/pb.h"

namespace racer::launch {

// Keeps the assets as the server announces them: what the game needs is there before the player
// enters, the rest follows in the background. The launch pipeline owns the one instance and hears
// of each step.
class FetchUpdates : public engine::Tracked {
 public:
  FetchUpdates();

  engine::Delegate<void()> HotUpdateStart, HotUpdateComplete;
  engine::Delegate<void(const engine::AssetVersions&)>
      BuildInfoDownload;  // files of the list are missing
  engine::Delegate<void(const engine::AssetVersions&)>
      RequiredDownload;  // assets of those files are missing

  // A list is being worked on; further lists wait for its end.
  bool IsRunning() const { return isRunning; }
  // At a new launch, at which the server tells anew what it requires. False when none had failed.
  bool GiveUpFailed();
  // Only in debug mode.
  static void Log(std::string_view text);

 private:
  void OnHotUpdate(const pb::AssetSync& sync);
  void OnHotUpdatePreDownload(const pb::AssetSync& sync);
  engine::Task<> UpdateNext();
  engine::Task<> Update(engine::AssetVersions versions);
  // These give false when files could not be had. Then only the server knows what it still
  // requires: the player begins a new launch, or a newer list has come.
  engine::Task<bool> UpdateRequired(engine::AssetVersions versions);
  engine::Task<bool> PreDownloadBundles(engine::AssetVersions versions,
                                        std::vector<std::string> manifests);
  engine::Task<bool> Fetch(std::shared_ptr<engine::AssetDownload> download);
  void ShowFailDialog(bool hasRoom);

  core::TroubleBox trouble;
  bool isRunning = false;
  std::optional<engine::AssetVersions> next;
};

// Puts lists into use and remembers them.
struct ApplyUpdate {
  // The manifests of that update type become the current ones, and the stored list takes them over.
  // A list that is older than the stored one changes nothing there.
  static void ApplyChanges(const engine::AssetVersions& versions, int updateType);
  // What a list has that this device lacks; nothing when the list is not newer.
  static std::vector<engine::AssetFile> AnalyzeDownloadContent(
      const engine::AssetVersions& versions);
};

}  // namespace racer::launch
