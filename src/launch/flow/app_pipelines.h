#pragma once

#include <array>
#include <memory>
#include <set>
#include <stop_token>
#include <string>

#include "engine/base/object.h"
#include "engine/loop/time.h"
#include "engine/task/task.h"
#include "net/ws/pb.h"
#include "proto/launch.pb.h"

namespace racer::engine {
struct AssetVersions;
}

namespace racer::launch {

class FetchUpdates;

// One of the conditions that must all hold before the player enters the game.
class AppPipeline : public engine::Tracked {
 public:
  bool Done = false;
  virtual bool DoneDefValue() const = 0;
  // Called at the start of each launch.
  virtual void OnInit() { Done = DoneDefValue(); }
};

// Done unless the server has sent a notice about the app's version that the player has not answered
// yet.
class AppPipelineVersion : public AppPipeline {
 public:
  AppPipelineVersion();
  bool DoneDefValue() const override { return true; }
  void VersionCheck(const pb::LaunchCheckResp& check);

 private:
  void VersionCheckQuitAction(const pb::LaunchCheckResp& check);
  static std::string VersionCheckParseText(const std::string& textKey,
                                           const std::string& defaultKey);
};

// Done when the server has sent all of the player's state.
class AppPipelineDataSync : public AppPipeline {
 public:
  static constexpr double StallTimeout = 30, MaxStallTimeout = 60;  // seconds

  AppPipelineDataSync();
  bool DoneDefValue() const override { return false; }
  void OnInit() override;
  void EventEnterGame(const pb::GeneralMsgData& push);

  void ResetStallTimer() { lastPart = engine::Time::SinceStart(); }
  // Offers the player a relaunch if the launch has made no progress for a while. The launch goes on
  // in the meantime, because the server may only be busy.
  void OfferRetry();

 private:
  bool IsStalled() const { return !Done && engine::Time::SinceStart() - lastPart > stallTimeout; }
  void OnPush(const pb::GeneralMsgData& push);
  void OnConnectionLost();
  engine::Task<> AwaitEnd();
  void RecordCompleteState();
  bool IsStateComplete() const;

  double stallTimeout = StallTimeout;
  double lastPart = 0;                  // when the last push of a new kind arrived
  std::set<std::string> received;       // events since the launch began or the connection dropped
  std::set<std::string> completeState;  // events that brought balances and athletes at the launch
  std::uint32_t losses = 0;
};

// Done unless assets are being updated. After an update, the game relaunches with the new assets.
class AppPipelineAssetHotUpdate : public AppPipeline {
 public:
  AppPipelineAssetHotUpdate();
  ~AppPipelineAssetHotUpdate() override;
  bool DoneDefValue() const override { return true; }
  void OnInit() override;

 private:
  void HotUpdateStart() { Done = false; }
  void HotUpdateComplete();
  void BuildInfoDownload(const engine::AssetVersions& versions);
  void RequiredDownload(const engine::AssetVersions& versions);

  std::unique_ptr<FetchUpdates> fetchUpdates;
  bool enterDownload = false;
};

// Waits until all pipelines are done.
class AppPipelineHandler {
 public:
  void OnInit();
  // Returns false if a later launch or a logout has canceled the wait.
  engine::Task<bool> ProcessPipelinesAsync();
  void CancelPipelines();
  bool AllPipelinesDone() const;

 private:
  AppPipelineVersion version;
  AppPipelineDataSync dataSync;
  AppPipelineAssetHotUpdate hotUpdate;
  std::array<AppPipeline*, 3> pipelines{&version, &dataSync, &hotUpdate};
  std::stop_source cancelTokenSource{std::nostopstate};
};

}  // namespace racer::launch
