#include "launch/flow/app_instance.h"

#include "core/analytics/firebase_analytics_util.h"
#include "core/events/event_bus.h"
#include "engine/loop/engine.h"
#include "launch/flow/neighbours.h"
#include "net/ws/ws_client.h"

namespace racer::launch {

RACER_COMPONENT(AppInstance);

void AppInstance::OnCreated() {
  MonoSingleton::OnCreated();
  engine::Engine::Instance().Paused += engine::Bind<&AppInstance::OnPaused>(this);
  engine::Engine::Instance().Resumed += engine::Bind<&AppInstance::OnResumed>(this);
}

void AppInstance::OnUpdate() {
  net::WsClient::Instance().OnUpdate();
  if (RaceFlow* race = RaceFlow::Instance()) race->Pump();
}

void AppInstance::Report(bool pauseStatus) {
  core::FirebaseAnalyticsUtil::SendEvent("on_application_pause",
                                         pauseStatus ? "Minimize" : "Restore");
  core::Bus().Publish(EventApplicationPause{pauseStatus});
}

}  // namespace racer::launch
