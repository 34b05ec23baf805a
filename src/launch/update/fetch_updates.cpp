/*
 * Brings the game's assets up to the list that the server pushes. A list waits in `next` until no
 * race or mini-game is in the way. Update then downloads the required manifests and the assets
 * they name, and applies them once everything is there. Optional assets follow in the background.
 * While isRunning is set no second update starts; a list that arrives meanwhile stays in `next`
 * and is taken up at the end. A separate push downloads files ahead without applying them.
 */
#include "launch/update/fetch_updates.h"

#include "core/analytics/firebase_analytics_util.h"
#include "core/loading/platform_splash.h"
#include "core/platform/reg.h"
#include "core/settings/game_settings.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/localisation.h"
#include "engine/data/update_rollback.h"
#include "engine/host/device.h"
#include "engine/task/waits.h"
#include "home/games/relaunch_delay.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/time/server_time_manager.h"
#include "race/flow/game_flow_manager.h"

namespace racer::launch {

using core::FirebaseAnalyticsUtil;
using core::FireBaseEventName;
using core::PlatformSplash;
using engine::AssetDownload;
using engine::AssetFile;
using engine::AssetPackage;
using engine::AssetVersions;
using engine::Task;
using DownloadPtr = std::shared_ptr<AssetDownload>;

namespace {

// Compared with the update type that the server sends for each manifest. OfType drops entries with
// another value, so neither pass of ApplyChanges handles them.
enum UpdateType { Required = 0, Optional = 1 };

// Limits the number of manifests. Each may have any number of assets.
bool HasFewManifests(const pb::AssetSync& sync) {
  // A list of 1000 entries is still accepted, while one of 1001 is logged and dropped as a whole.
  constexpr int MaxFiles = 1000;
  if (sync.data_size() <= MaxFiles) return true;
  engine::LogError(fmt::format("Rejected an update list with {} entries", sync.data_size()));
  return false;
}

// Copies the message, so that the coroutines own their list after the push has been handled. Does
// not set isWhole, which Remember works out later.
AssetVersions ConvertToBuildVersions(const pb::AssetSync& sync) {
  AssetVersions versions;
  versions.timestamp = sync.timestamp();
  versions.encryptionEnabled = sync.encryptionenabled();
  versions.binaryEnabled = sync.binaryenabled();
  versions.offlineMode = sync.offlinemode();
  versions.autoUpdate = sync.autoupdate();
  versions.downloadUrl = sync.downloadurl();
  versions.clientVersion = sync.clientversion();
  versions.assetVersion = sync.assetversion();
  versions.battleVersion = sync.battleversion();
  for (const pb::AssetMeta& meta : sync.data()) {
    versions.data.push_back(
        {meta.name(), meta.file(), meta.size(), meta.hash(), meta.updatetype()});
  }
  return versions;
}

// Whether the current list is at least as new as `versions`. Ignores a current list with a
// timestamp in the future, because no later list would ever be newer. Some servers send seconds,
// others milliseconds, so a timestamp is only certain to be in the future if it is above the
// current time in milliseconds.
bool IsUpToDate(const AssetVersions& versions) {
  // With equal timestamps, the held list must also be whole. An update whose optional part is
  // still outstanding is therefore taken up again when the server repeats the list.
  const AssetVersions& held = AssetPackage::Instance().GetVersions();
  // At a server time of 1,700,000,000 seconds, `now` is 1,700,000,000,000. A held timestamp of
  // 1,700,000,500,000 is then ignored as lying in the future. The 64-bit factor makes the product
  // 64 bits wide.
  const std::int64_t now = net::ServerTimeManager::GetServerTimestamp() * std::int64_t{1000};
  return held.timestamp == versions.timestamp
             ? held.isWhole
             : held.timestamp > versions.timestamp && held.timestamp <= now;
}

std::vector<AssetFile> OfType(const AssetVersions& versions, int updateType) {
  std::vector<AssetFile> files;
  for (const AssetFile& file : versions.data) {
    if (file.updateType == updateType) files.push_back(file);
  }
  return files;
}

// For files of 40, 30 and 20 bytes of which the second exists, the result is 60. At 0 the callers
// skip the download of the manifests.
std::int64_t SumMissing(const std::vector<AssetFile>& files) {
  std::int64_t size = 0;
  for (const AssetFile& file : files) size += AssetPackage::Exists(file) ? 0 : file.size;
  return size;
}

std::vector<std::string> FilesOf(const std::vector<AssetFile>& manifests) {
  std::vector<std::string> files;
  for (const AssetFile& manifest : manifests) files.push_back(manifest.file);
  return files;
}

// A download of 3 files that stopped at 500 of 2000 bytes is reported as "3@500@2000".
void ReportFailure(std::string_view event, const AssetDownload& download) {
  FirebaseAnalyticsUtil::SendEvent(
      event, fmt::format("{}@{}@{}", download.GetFiles().size(), download.GetDownloadedBytes(),
                         download.GetTotalBytes()));
}

// Asks for the remaining bytes alone, since the others already take up space. At 500 of 2000
// bytes, that is room for 1500.
bool HasRoomFor(const AssetDownload& download) {
  return AssetPackage::HasRoomFor(download.GetTotalBytes() - download.GetDownloadedBytes());
}

// Turns a download into a result that can be awaited. Any final status other than Success counts
// as a failure. The shared pointer keeps the download alive during the wait.
Task<bool> Finish(DownloadPtr download) {
  auto isDone = [download] { return download->IsDone(); };
  co_await engine::Until(isDone);
  co_return download->GetStatus() == AssetDownload::Status::Success;
}

// Sets the flag during its lifetime. The flag is therefore reset however the update ends, and the
// next update can run.
struct RunningScope {
  explicit RunningScope(bool& isRunning) : isRunning(isRunning) { isRunning = true; }
  ~RunningScope() { isRunning = false; }
  // A copy would reset the flag at its own end, while the update is still running.
  RunningScope(const RunningScope&) = delete;
  RunningScope& operator=(const RunningScope&) = delete;

  bool& isRunning;
};

// Takes the byte counts from the package, not from the download passed in. While the total is 0
// there is no share to show, so the splash is left as it is.
void ShowVersionsProgress(const AssetDownload&) {
  const AssetPackage& package = AssetPackage::Instance();
  if (package.GetTotalBytes() == 0) return;
  PlatformSplash::Instance()->ShowDownloadVersionsProgress(package.GetDownloadedBytes(),
                                                           package.GetTotalBytes());
}

void ShowPreloadProgress(const AssetDownload&) {
  const AssetPackage& package = AssetPackage::Instance();
  if (package.GetTotalBytes() == 0) return;
  PlatformSplash::Instance()->ShowPreloadProgress(package.GetDownloadedBytes(),
                                                  package.GetTotalBytes(), package.GetBandwidth());
}

// Whether a background download leaves enough space on the disk for the player.
bool HasSpareRoom() { return engine::HasSpareRoom(*AssetPackage::GetPath("versions.json")); }

// Downloads nothing if one of the files was invalid before. The server announces the files on each
// connection, so the game would download them again and again.
Task<bool> FetchOptional(std::vector<AssetFile> files, std::string address) {
  if (AssetPackage::Instance().HasRefusedAny(files)) co_return false;
  const DownloadPtr download =
      AssetPackage::Instance().Download(std::move(files), std::move(address));
  const bool isThere = co_await Finish(download);
  if (!isThere) ReportFailure(FireBaseEventName::HotUpdateDownloadOptionalFail, *download);
  co_return isThere;
}

// Downloads the remaining assets without asking the player. A failed download is not retried before
// the next launch.
Task<> DownloadOtherChanges(AssetVersions versions) {
  if (!HasSpareRoom()) co_return;
  const std::vector<AssetFile> changes = OfType(versions, Optional);
  if (const std::int64_t size = SumMissing(changes); size >= 1) {
    FirebaseAnalyticsUtil::SendEvent(FireBaseEventName::HotUpdateChecking,
                                     fmt::format("normal@{}@{}", changes.size(), size));
    Task<bool> fetching = FetchOptional(changes, versions.downloadUrl);
    const bool isThere = co_await fetching;
    // The assets are found through the manifests, so without these there is nothing more to look
    // for.
    if (!isThere) co_return;
  }
  // Also reached when no manifest was missing, because an earlier attempt may have fetched the
  // manifests but not their assets.
  const std::vector<AssetFile> missing = AssetPackage::Instance().FindMissing(FilesOf(changes));
  Task<bool> fetching = FetchOptional(missing, versions.downloadUrl);
  const bool isComplete = co_await fetching;
  // Stores the optional entries as well, which can make the stored list whole.
  if (isComplete) ApplyUpdate::ApplyChanges(versions, Optional);
}

// Fetches the files of a coming update without storing the list, loading anything or showing a
// dialog. The update itself later finds these files on the disk and need not download them.
Task<> DownloadAhead(AssetVersions versions) {
  AssetPackage& package = AssetPackage::Instance();
  const std::vector<AssetFile> missing = ApplyUpdate::AnalyzeDownloadContent(versions);
  if (!HasSpareRoom() || package.HasRefusedAny(missing)) co_return;
  std::int64_t size = 0;
  for (const AssetFile& file : missing) size += file.size;
  if (size >= 1) {
    FirebaseAnalyticsUtil::SendEvent(FireBaseEventName::HotUpdatePreDownload,
                                     fmt::format("normal@{}@{}", missing.size(), size));
    const DownloadPtr download = package.Download(missing, versions.downloadUrl);
    const bool isThere = co_await Finish(download);
    if (!isThere) co_return;
  }
  const std::vector<AssetFile> assets = package.FindMissing(FilesOf(versions.data));
  // Not awaited, because nothing here depends on its end. Whatever it leaves missing is found
  // again by the update.
  if (!package.HasRefusedAny(assets)) package.Download(assets, versions.downloadUrl);
}

// Adds the changes to the stored list, unless the stored list is newer.
void Remember(const AssetVersions& versions, const std::vector<AssetFile>& changes) {
  const auto path = AssetPackage::GetPath("versions.json");
  // Without a readable list, the merge starts from an empty one.
  const AssetVersions local = engine::ReadVersions(*path).value_or(AssetVersions());
  // Equal versions go on, because the required and the optional part of one update are stored by
  // separate calls.
  if (versions.assetVersion < local.assetVersion) return;
  AssetVersions copy = versions;
  copy.data = changes;
  // Changes win by name, and other entries are kept. If the stored list has a1 and b1 and the
  // changes are b2 and c1, the result is b2, c1, a1.
  for (const AssetFile& file : local.data) {
    if (!copy.Find(file.name)) copy.data.push_back(file);
  }
  // Without optional entries the condition holds at once, and the required pass alone makes the
  // list whole. Otherwise, each of them must have reached the merged list.
  copy.isWhole = std::ranges::all_of(OfType(versions, Optional), [&](const AssetFile& file) {
    return std::ranges::count(copy.data, file) > 0;
  });
  // The merge puts changes first, so the same entries may come out in another order, which does
  // not count as new. The list is then written without beginning a rollback, which still records
  // its timestamp and isWhole. For new entries, nothing is written if Begin returns false.
  const bool isNew = !std::ranges::is_permutation(copy.data, local.data);
  if (!isNew || engine::UpdateRollback::Instance().Begin(local)) engine::WriteVersions(*path, copy);
}

}  // namespace

// Stores the list before it loads the assets. If the new assets crash the game, the next start then
// knows which update to blame.
void ApplyUpdate::ApplyChanges(const AssetVersions& versions, int updateType) {
  const std::vector<AssetFile> changes = OfType(versions, updateType);
  Remember(versions, changes);
  AssetPackage& package = AssetPackage::Instance();
  for (const AssetFile& change : changes) {
    // Passes over a manifest that does not differ or is not on the disk.
    if (package.Differs(change) && AssetPackage::Exists(change)) package.Load(change);
  }
}

// Looks at required and optional manifests alike. The result is empty both for an up-to-date list
// and when every manifest exists, and DownloadAhead then goes straight on to the assets.
std::vector<AssetFile> ApplyUpdate::AnalyzeDownloadContent(const AssetVersions& versions) {
  std::vector<AssetFile> missing;
  if (IsUpToDate(versions)) return missing;
  for (const AssetFile& file : versions.data) {
    if (!AssetPackage::Exists(file)) missing.push_back(file);
  }
  return missing;
}

FetchUpdates::FetchUpdates() {
  using net::WsClientEvents;
  net::PushMsgController& pushes = net::PushMsgController::Instance();
  pushes.AddHandler(WsClientEvents::HotUpdate, engine::Bind<&FetchUpdates::OnHotUpdate>(this));
  pushes.AddHandler(WsClientEvents::HotUpdatePreDownload,
                    engine::Bind<&FetchUpdates::OnHotUpdatePreDownload>(this));
}

void FetchUpdates::Log(std::string_view text) {
  if (core::GameSettings::DebugMode) engine::LogInfo(fmt::format("hot update log -> {}", text));
}

void FetchUpdates::OnHotUpdate(const pb::AssetSync& sync) {
  FirebaseAnalyticsUtil::SendEvent(FireBaseEventName::AssetCheck);
  if (!HasFewManifests(sync)) return;
  // Replaces a list that is still waiting, so the latest one is used.
  next = ConvertToBuildVersions(sync);
  // During an update it is enough to store the list, because Update calls UpdateNext at its end.
  if (!isRunning) engine::StartTask(UpdateNext());
}

void FetchUpdates::OnHotUpdatePreDownload(const pb::AssetSync& sync) {
  if (!HasFewManifests(sync)) return;
  // Leaves `next` and isRunning alone, so it can run beside an update and need not wait for the
  // end of a race.
  engine::StartTask(DownloadAhead(ConvertToBuildVersions(sync)));
}

// Waits for the end of races and mini-games, because an update covers the screen and ends with a
// relaunch.
Task<> FetchUpdates::UpdateNext() {
  const auto isAtRest = [] {
    return !race::GameFlowManager::Instance().GamePipeline && !home::MustDelayRelaunch();
  };
  // Does not wait if the player is already at rest, so that a call from the end of Update can set
  // isRunning before the check there.
  if (!isAtRest()) co_await engine::Until(isAtRest);
  // Several pushes during a race leave several coroutines waiting. The first to go on takes the
  // list, and the others find `next` empty or an update running. The exchange empties `next`
  // before the update starts, so a list found there later is a new one.
  if (next && !isRunning) co_await Update(*std::exchange(next, std::nullopt));
}

Task<> FetchUpdates::Update(AssetVersions versions) {
  AssetPackage& package = AssetPackage::Instance();
  package.Publish(versions);
  // This exit and the next one come before HotUpdateStart, so they owe no HotUpdateComplete.
  if (package.isSimulation || package.isOffline || IsUpToDate(versions)) {
    FirebaseAnalyticsUtil::SendEvent(FireBaseEventName::AssetCheckDone);
    co_return;
  }
  // If the app has version code 120 and the list asks for 125, just the event "update_app@125" is
  // sent and the assets stay as they are.
  if (core::Reg::PlatformAPI().GetVersionCode() < versions.clientVersion) {
    FirebaseAnalyticsUtil::SendEvent(FireBaseEventName::HotUpdateChecking,
                                     fmt::format("update_app@{}", versions.clientVersion));
    co_return;
  }
  // Optional, so that the flag can be cleared before the coroutine ends. UpdateNext would
  // otherwise refuse to start the next list below. If an exception ends the update, the destructor
  // clears the flag.
  std::optional<RunningScope> running(std::in_place, isRunning);
  PlatformSplash::Instance()->ShowAssetLoading();
  HotUpdateStart();
  Task<bool> updating = UpdateRequired(versions);
  const bool isComplete = co_await updating;
  running.reset();
  PlatformSplash::Instance()->EndAssetLoading();
  // If another list has arrived, it is processed before the relaunch.
  if (next) engine::StartTask(UpdateNext());
  // If the flag is set again, UpdateNext has begun another update, which makes this call at its
  // own end.
  if (!isRunning) HotUpdateComplete();
  // A failed update has also ended the loading screen by now; it just goes without the optional
  // assets.
  if (!isComplete) co_return;
  FirebaseAnalyticsUtil::SendEvent(FireBaseEventName::AssetCheckDone);
  engine::StartTask(DownloadOtherChanges(std::move(versions)));
}

// After a failure, returns once the problem is no longer under way. The caller's cleanup, such as
// ending the loading screen, therefore waits for the dialog. Does not start the download again
// itself.
Task<bool> FetchUpdates::Fetch(std::shared_ptr<AssetDownload> download) {
  const bool isThere = co_await Finish(download);
  if (isThere) co_return true;
  ReportFailure(FireBaseEventName::HotUpdateDownloadFail, *download);
  ShowFailDialog(HasRoomFor(*download));
  auto isAnswered = [this] { return !problem.IsUnderWay(); };
  co_await engine::Until(isAnswered);
  co_return false;
}

// Ends the problem that Fetch is waiting on, so that Fetch can return false. The state is read
// first, because it would be lost after End.
bool FetchUpdates::DropFailed() {
  const bool hasFailed = problem.IsUnderWay();
  problem.End();
  return hasFailed;
}

void FetchUpdates::ShowFailDialog(bool hasRoom) {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise("label_notice");
  ctx.Msg = engine::Localise(hasRoom ? "ver_update_failed" : "ver_update_no_space");
  ctx.BtnTxtPositive = engine::Localise("button_retry");
  ctx.SortingOrder = core::CommonMsgDialogCtx::OrderAboveAll;
  // The condition turns false as soon as a newer list is waiting in `next`.
  problem.Begin(std::move(ctx), [this] { return !next; });
}

Task<bool> FetchUpdates::UpdateRequired(AssetVersions versions) {
  const std::vector<AssetFile> required = OfType(versions, Required);
  // Manifests come before assets, since they tell which assets are needed. BuildInfoDownload is
  // skipped if all of them are already on the disk.
  if (const std::int64_t size = SumMissing(required); size >= 1) {
    BuildInfoDownload(versions);
    FirebaseAnalyticsUtil::SendEvent(FireBaseEventName::HotUpdateChecking,
                                     fmt::format("normal@{}@{}", required.size(), size));
    const DownloadPtr download = AssetPackage::Instance().Download(required, versions.downloadUrl);
    download->updated = &ShowVersionsProgress;
    Task<bool> fetching = Fetch(download);
    const bool isThere = co_await fetching;
    if (!isThere) co_return false;
  }
  Task<bool> downloading = PreDownloadBundles(versions, FilesOf(required));
  const bool isWhole = co_await downloading;
  // Applies the update only when all assets are here. Otherwise, after a crash, the next start
  // could take the update for complete and not download the rest.
  if (isWhole) ApplyUpdate::ApplyChanges(versions, Required);
  co_return isWhole;
}

Task<bool> FetchUpdates::PreDownloadBundles(AssetVersions versions,
                                            std::vector<std::string> manifests) {
  const std::vector<AssetFile> missing = AssetPackage::Instance().FindMissing(manifests);
  // Counts as success without calling RequiredDownload, so the update can be applied at once.
  if (missing.empty()) co_return true;
  RequiredDownload(versions);
  const double start = engine::Time::SinceStart();
  const DownloadPtr download = AssetPackage::Instance().Download(missing, versions.downloadUrl);
  download->updated = &ShowPreloadProgress;
  FirebaseAnalyticsUtil::SendEvent(FireBaseEventName::HotUpdateDownloadStart,
                                   fmt::format("{}@{}", missing.size(), download->GetTotalBytes()));
  Task<bool> fetching = Fetch(download);
  const bool isThere = co_await fetching;
  if (!isThere) co_return false;
  // Covers the time since just before the download was created. A span of 3.25 seconds is sent as
  // "3250ms".
  const auto milliseconds = static_cast<std::int64_t>((engine::Time::SinceStart() - start) * 1000);
  FirebaseAnalyticsUtil::SendEvent(
      FireBaseEventName::HotUpdateDownloadSuccess,
      fmt::format("{}@{}@{}ms", missing.size(), download->GetTotalBytes(), milliseconds));
  // The last progress callback need not have reported the full size, so 1 of 1 moves the display
  // to its end.
  PlatformSplash::Instance()->ShowPreloadProgress(1, 1, 0);
  co_return true;
}

}  // namespace racer::launch
