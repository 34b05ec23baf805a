/*
 * Connects a game to its common panel and lets UpdateGame run only while taps count and time is
 * moving.
 */
#include "home/games/hub_game_dialog.h"

#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/ui/pointer_events.h"
#include "home/games/hub_game_base_panel.h"

namespace racer::home {

void HubGameDialog::Ready(std::function<void()> start) {
  panel->Setup(
      dialogContext.AthId, [this] { Close(); }, std::move(start));
}

void HubGameDialog::OnUpdate() {
  if (panel->GameStartFlag && engine::Time::GetScale() > 0) UpdateGame();
}

bool HubGameDialog::IsTapped() {
  return engine::Input::WasPressed() && !engine::IsTouchOverInterface();
}

bool HubGameDialog::HandleBackEvent() {
  // The panel decides whether to close at once or ask first.
  panel->OnClickBack();
  return true;
}

void HubGameDialog::OnDestroyed() {
  if (stage) engine::Destroy(&stage->GetObject());
}

}  // namespace racer::home
