#include "launch/flow/app_instance.h"

#include "core/analytics/firebase_analytics_util.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/dialog.h"
#include "core/events/event_bus.h"
#include "core/loading/loading_panel.h"
#include "core/loading/transitions.h"
#include "engine/input/input.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/text/text_input.h"
#include "engine/ui/popup.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_flow_manager.h"
#include "race/units/animals_run_manager.h"
#include "ui/home/home_ui.h"

namespace racer::launch {

RACER_COMPONENT(AppInstance);

namespace {

// Ignores the search field of an open list, because the back key closes it with the list.
bool IsTyping() {
  const engine::SceneObject* const chosen = engine::GetSelectedObject();
  const auto* const field = chosen ? chosen->GetComponent<engine::TextInput>() : nullptr;
  if (!field || !field->IsSelected()) return false;
  const auto* const popup = field->GetComponentInParent<engine::Popup>();
  return !popup || !popup->IsPopupOpen();
}

}  // namespace

void AppInstance::OnCreated() {
  MonoSingleton::OnCreated();
  engine::Engine::Instance().Paused += engine::Bind<&AppInstance::OnPaused>(this);
  engine::Engine::Instance().Resumed += engine::Bind<&AppInstance::OnResumed>(this);
}

double AppInstance::GetSecondsSinceLastFrame() const {
  return engine::Time::SinceStart() - lastFrame;
}

void AppInstance::OnUpdate() {
  lastFrame = engine::Time::SinceStart();
  net::WsClient::Instance().OnUpdate();
  race::GameFlowManager::Instance().OnUpdate();
  for (const engine::KeyPress& press : engine::Input::GetKeys()) {
    if (press.key == engine::Key::Back) GoBack();
  }
}

// Handles the back key. While the player is typing, the key only ends the input. Otherwise it
// closes an open menu or other popup, or else the top dialog. If none is open, it acts as the quit
// button of a race, or returns to the middle tab of the home.
void AppInstance::GoBack() {
  if (IsTyping()) return;
  const auto fade = core::TransitionFade::Instance();
  if ((fade && fade->HandleBackEvent()) || core::LoadingPanel::HandleBackEvent()) return;
  if (core::Dialog<>::ProcessEscapeRequest()) return;
  const auto race = race::AnimalsRunManager::Instance();
  const auto data = race::GameFlowManager::Instance().GetGameData();
  const bool isRacing = race && data && !data->FinishResult;
  const auto home = ui::HomeUI::InsHome();
  if (!isRacing && (!home || home->IsAt(net::ModuleType::Pvp))) return;
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxBack);
  if (isRacing) return race->QuitClick();
  home->ModuleShowImmediately(net::ModuleType::Pvp);
}

void AppInstance::Report(bool pauseStatus) {
  core::FirebaseAnalyticsUtil::SendEvent(core::FireBaseEventName::OnApplicationPause,
                                         pauseStatus ? "Minimize" : "Restore");
  core::Bus().Publish(EventApplicationPause{pauseStatus});
}

}  // namespace racer::launch
