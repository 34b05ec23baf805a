#include "race/hud/run_view_handler.h"

#include "race/room/battle_room_manager.h"

namespace racer::race {

RACER_COMPONENT(RunViewHandler);

std::vector<IRunView*> RunViewHandler::GetNamedViews() const {
  std::vector<IRunView*> named;
  const auto rule = BattleRoomManager::Room().RoomRule;
  if (!rule) return named;
  for (const engine::Ref<IRunView>& view : runViewArray) {
    if (view && rule->RunViews.contains(view->GetViewType())) named.push_back(view.Get());
  }
  return named;
}

void RunViewHandler::InitView() {
  for (IRunView* view : GetNamedViews()) view->InitView();
}

void RunViewHandler::ShowView() {
  for (IRunView* view : GetNamedViews()) {
    view->Active = true;
    view->ShowView();
  }
}

void RunViewHandler::HideView() {
  for (IRunView* view : GetNamedViews()) {
    view->Active = false;
    view->HideView();
  }
}

void RunViewHandler::DisposeView() {
  for (const engine::Ref<IRunView>& view : runViewArray) {
    if (!view) continue;
    view->Active = false;
    view->DisposeView();
  }
}

}  // namespace racer::race
