/*
 * Receives the server's module unlocks and collects their keys in MustUnlockModel, which
 * UnlockCheck::ModelUnlock consults before any configured condition.
 */
#include "progression/unlock/main_game.h"

#include "core/services/player_services.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"

namespace racer::progression {

RACER_PLAYER_SERVICE(MainGame);

void MainGameMsgHandler::AddListener() {
  routes.On(net::WsClientEvents::ModelUnlockSync, engine::Bind<&MainGame::UnlockModelSync>(&Mgr));
}

void MainGame::UnlockModelSync(const pb::ModuleUnlockSync& message) {
  for (const pb::Int32Entry& module : message.moduleunlockstatus()) {
    // The set only grows here, and a key that arrives twice changes nothing.
    MustUnlockModel.insert(module.key());
  }
}

}  // namespace racer::progression
