/*
 * Drives the HUD parts whose names appear in the room's rules, passing each step on to them one by
 * one. The names are looked up again at every step, so init, show and hide follow the rule as it
 * is at that moment, while disposal ignores it.
 */
#include "race/hud/run_view_handler.h"

#include "engine/base/failure.h"
#include "race/room/battle_room_manager.h"

namespace racer::race {

RACER_COMPONENT(RunViewHandler);

namespace {

const char* GetTypeName(const IRunView& view) {
  // The enumerator's own spelling is the key looked up in RunViews, so renaming a RunViewType
  // value changes which rules match.
  return boost::describe::enum_to_string(view.GetViewType(), "");
}

// Guards each call, because a view that fails must not affect other views, such as the quit button.
void ForEach(const std::vector<IRunView*>& views, void (*action)(IRunView& view)) {
  for (IRunView* view : views) engine::Guard(GetTypeName(*view), [&] { action(*view); });
}

}  // namespace

std::vector<IRunView*> RunViewHandler::GetNamedViews() const {
  std::vector<IRunView*> named;
  const auto rule = BattleRoomManager::Room().RoomRule;
  if (!rule) return named;
  for (const engine::Ref<IRunView>& view : runViewArray) {
    if (view && rule->RunViews.contains(GetTypeName(*view))) named.push_back(view.Get());
  }
  return named;
}

void RunViewHandler::InitView() {
  ForEach(GetNamedViews(), [](IRunView& view) { view.InitView(); });
}

void RunViewHandler::ShowView() {
  ForEach(GetNamedViews(), [](IRunView& view) {
    view.Active = true;
    view.ShowView();
  });
}

void RunViewHandler::HideView() {
  ForEach(GetNamedViews(), [](IRunView& view) {
    view.Active = false;
    view.HideView();
  });
}

// Covers views that InitView never reached, and still works when the room rule is gone.
// OnDestroyed calls it too, so a view can be disposed twice.
void RunViewHandler::DisposeView() {
  std::vector<IRunView*> all;
  for (const engine::Ref<IRunView>& view : runViewArray) {
    if (view) all.push_back(view.Get());
  }
  ForEach(all, [](IRunView& view) {
    view.Active = false;
    view.DisposeView();
  });
}

}  // namespace racer::race
