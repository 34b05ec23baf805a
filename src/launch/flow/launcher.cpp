/*
 * Brings the process from its first scene to the login. When the component is created, it applies
 * the engine settings and installs the getters for the safe area and the camera. The first frame
 * then starts a coroutine that initialises the platform, starts the services in a fixed order and
 * hands over to the login. An exception on the way leads to a dialog whose callback runs the same
 * coroutine again.
 */
#include "launch/flow/launcher.h"

#include "core/analytics/firebase_analytics_util.h"
#include "core/dialog/reconnect_dialog.h"
#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/log/game_log.h"
#include "core/platform/reg.h"
#include "core/screen/safe_area.h"
#include "core/screen/ui_camera.h"
#include "core/services/context.h"
#include "core/settings/engine_settings.h"
#include "core/settings/game_settings.h"
#include "core/settings/timer.h"
#include "economy/payment/game_payment.h"
#include "engine/base/crash_report.h"
#include "engine/data/files.h"
#include "engine/data/localisation.h"
#include "engine/host/device.h"
#include "engine/task/worker.h"
#include "home/redirect/redirect_integrated.h"
#include "launch/account/account_flow.h"
#include "launch/flow/app_flow_manager.h"
#include "launch/flow/app_instance.h"
#include "net/config/config_manager.h"
#include "net/config/language_helper.h"
#include "net/push/push_msg_controller.h"
#include "net/time/server_time_manager.h"
#include "ui/bubbles/bubble_controller.h"

namespace racer::launch {

RACER_COMPONENT(Launcher);

namespace {

void ReportConfigError(const net::EventConfigError& error) {
  core::FirebaseAnalyticsUtil::SendEvent(core::FireBaseEventName::HttpError, error.Text);
}

}  // namespace

void ApplicationModule::SetEngineLog() {
  engine::CrashReport::SetUserData("app platform",
                                   core::GameSettings::DebugMode ? "Develop" : "Linux");
}

// PushMsgController must subscribe before AppFlowManager, so that each push is handled before the
// server is told that it has arrived.
void ApplicationModule::Startup() {
  SetEngineLog();
  core::GameLogManager::Instance().SetEnable(core::GameSettings::DebugMode);
  engine::Localisation::Instance().SetSource(std::make_unique<net::LocalSourceDataInterface>());
  core::Bus().Subscribe<net::EventConfigError>(engine::Bind<&ReportConfigError>());
  core::TimeKit::SetupServerTimeGetter(&net::ServerTimeManager::GetServerTimestamp);
  home::RedirectIntegrated::OnInit(core::Context::GetApplicationCtx()->GetContainer());
  AccountFlow::OnInit();
  net::PushMsgController::Instance().OnInit();
  economy::GamePayment::Instance().OnInit();
  AppFlowManager::Instance().Listen();
  AppFlowManager::Instance().OnInit();
}

void Launcher::OnCreated() {
  // Keeps the first scene loaded until the process ends.
  engine::SceneObject* root = &GetObject();
  while (root->GetParent()) root = root->GetParent();
  root->SetIsPersistent(true);
  core::GlobalEngineSettings::Setup();
  core::AdjustSafeArea::GetSafeAreaTopHeight = [] {
    return core::Reg::PlatformAPI().GetSafeAreaTopHeight();
  };
  // Looks the camera up on each call instead of keeping a pointer, because the current UI camera
  // can change. Gives null while there is none.
  ui::BubbleController::SetupCameraGetter([]() -> engine::Camera* {
    return core::UICamera::Current ? core::UICamera::Current->UiCam.Get() : nullptr;
  });
}

void Launcher::OnFirstFrame() { engine::StartTask(*this, Run()); }

// Starts from the top again after a failure, so a step added to the try block must bear being run
// more than once in a process.
engine::Task<> Launcher::Run() {
  try {
    core::Reg::PlatformAPI().Initialize();
    ApplicationModule::Startup();
    auto sweep = [] { engine::RemoveUnfinishedFiles(engine::Device::GetDataFolder()); };
    // Not awaited, so the sweep of the data folder does not hold up the login.
    engine::StartTask(engine::OnWorker(sweep));
  } catch (...) {
    engine::ReportFailure("start");
    // Holds a Ref instead of a bare pointer, because the launcher may be gone when the callback
    // runs. It then does nothing.
    core::ReconnectDialog::ShowDialog([self = engine::Ref<Launcher>(this)] {
      if (self) engine::StartTask(*self, self->Run());
    });
    co_return;
  }
  AccountFlow::LaunchLogin();
  // Waits for the end of the frame, so that LaunchLogin has been called before the platform's
  // splash goes away.
  core::Timer::ScheduleEndOfFrame([] { core::Reg::PlatformAPI().HidePlatformSplash(); },
                                  *AppInstance::Instance());
}

}  // namespace racer::launch
