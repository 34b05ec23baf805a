#pragma once

#include "core/dialog/problem_box.h"
#include "core/events/launch_events.h"
#include "engine/base/singleton.h"
#include "launch/account/account_events.h"
#include "launch/flow/app_handlers.h"
#include "launch/flow/app_pipelines.h"

namespace racer::launch {

struct EventApplicationPause;

// Controls the game from login to logout: opens the database, starts the services and the socket,
// waits for the server and enters the game. Driven by events only.
class AppFlowManager : public engine::Singleton<AppFlowManager>, public engine::Tracked {
 public:
  // Subscribes to the events. Called once at startup.
  void Listen();
  // Resets everything for the next launch.
  void OnInit();
  // True from the end of a launch until the next OnInit.
  bool IsEnterGame() const { return isEnterGame; }

  core::ProblemBox ConnectionProblem;
  SessionMonitor Session;

 private:
  friend Singleton;
  AppFlowManager() = default;

  void LaunchGame(const EventLoginDone&);
  void OnLogout(const EventLogout&);
  void ReLaunchGame(const core::EventReLaunch&);
  void OnApplicationPause(const EventApplicationPause& pause);
  void OnBlockAutoReLaunch(const core::EventBlockAutoReLaunch&) { blockAutoReLaunch = true; }
  void OnStateNeeded(const core::EventStateNeeded&);
  void OnHomeLoadEnd(const core::EventHomeLoadEnd&);
  void OnLeave();

  void SendLoginReport();
  engine::Task<> LaunchFlow();
  void ClearGame();
  engine::Task<> LaunchPipelineWait();
  engine::Task<> ConfirmUpdate();

  AppNetworkHandler networkHandler;
  AppSyncHandler syncHandler;
  AppEnterHandler enterHandler;
  AppPipelineHandler pipelineHandler;
  std::uint32_t launches = 0;
  bool isEnterGame = false, blockAutoReLaunch = false;
};

}  // namespace racer::launch
