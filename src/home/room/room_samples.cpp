/*
 * Defines samples of MainPanel in different states. Several feed in JSON through ReceivePush, as
 * if the server had sent it, so the data takes the same way as a real push message. Others act
 * directly on a view or on the room's objects, which must therefore exist by then. Where athletes
 * are shown by ID, the roster is filled before the layout arrives.
 */
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "home/hub/hub_manager.h"
#include "home/lobby/home_func_tips_bubble.h"
#include "home/room/sub_scene_home_hub.h"
#include "net/push/receive_push.h"
#include "net/push/ws_client_events.h"
#include "progression/tasks/task_tips_bubble.h"
#include "roster/athletes/sample_roster.h"
#include "ui/loading/scene_mag.h"

namespace racer::home {

// The home's middle tab with athletes who play.
RACER_SAMPLE(MainPanel, AtPlay) {
  roster::FillSampleRoster();
  // Everyone in athletePlayMap is also in athleteLayout, because HandleApplyPlay skips athletes
  // that have no figure in the room. Two who share furniture need different indexes, or
  // InitInteractPlayData drops the second. 1103 and 1203 have no furniture.
  net::ReceivePush(net::WsClientEvents::HubLayoutSync, R"({
      "athleteLayout": {"103": 1, "203": 1, "303": 1, "403": 1, "503": 1, "603": 1, "703": 1,
                        "803": 1, "903": 1, "1003": 1, "1103": 1, "1203": 1},
      "athletePlayMap": {"103": {"interactId": 1334}, "203": {"interactId": 1334, "playIndex": 1},
                         "303": {"interactId": 1634}, "403": {"interactId": 1234},
                         "503": {"interactId": 1534}, "603": {"interactId": 234},
                         "703": {"interactId": 134}, "803": {"interactId": 1034},
                         "903": {"interactId": 334}, "1003": {"interactId": 334, "playIndex": 1}}})");
}
RACER_SAMPLE(MainPanel) {}
// As a new player sees it.
RACER_SAMPLE(MainPanel, New) {
  roster::FillSampleRoster();
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"501": 0}})");
  net::ReceivePush(net::WsClientEvents::HubLayoutSync, R"({"athleteLayout": {"103": 1}})");
}
// After a race that counted toward a task.
RACER_SAMPLE(MainPanel, Task) {
  // Takes the first task of the first group, so there must be at least one of each.
  const auto& task = *core::Context::Services<progression::TaskManager>()
                          .GroupDict.begin()
                          ->second.TaskDict.begin()
                          ->second;
  // Doubled braces come out as single ones, and the bare pairs take the arguments. A task with
  // Prog 3 and CurProg 1 is reported with 7 and 3. The text is complete before the push is
  // handled, so a change to the task cannot affect it.
  net::ReceivePush(
      net::WsClientEvents::TaskChange,
      fmt::format(R"({{"details": [{{"opType": 2, "details": {{"taskGroupId": {}, "taskId": {},
                       "prog": {}, "curProg": {}}}}}]}})",
                  task.GroupId, task.TaskId, task.Prog + 4, task.CurProg + 2));
  core::FindView<progression::TaskTipsBubble>()->Refresh();
}
// With an offer of two athletes.
RACER_SAMPLE(MainPanel, Pack) {
  net::ReceivePush("shop.goods.sync", R"({"goods": [
      {"goodsId": 1, "buyLeft": 1, "discount": 30, "price": {}, "display": [{"itemId": 102}]},
      {"goodsId": 2, "buyLeft": 1, "price": {}, "display": [{"itemId": 1002}]}]})");
  // The window refers to goods 1 and 2, which is why the message with the goods goes first.
  net::ReceivePush("game.shop.sync", R"({"tabs": [{"tabId": 8, "tabType": 2, "styleId": "home",
      "windows": [{"windowId": 108, "styleId": "home_double_animal", "goodsIds": [1, 2]}]}]})");
}
RACER_SAMPLE(MainPanel, Menu) { core::FindView<HomeFuncTipsBubble>()->Show(); }
// After taps on the treadmill, the lamp and the fridge.
RACER_SAMPLE(MainPanel, Chosen) {
  for (const char* name : {"Treadmill", "ParlourLamp", "Fridge"}) {
    // The names must match objects in the room's scene, and each must have a HubElementDraggable.
    const engine::SceneObject& thing = SubSceneHomeHub::Instance()->GetObject().Require(name);
    thing.Require<HubElementDraggable>().EnterSelect();
  }
}

}  // namespace racer::home
