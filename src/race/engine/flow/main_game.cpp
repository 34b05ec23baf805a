// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/flow/main_game.h"

namespace racer::race {

// Adds and removes no listeners and leaves an unlock message unread, because all three bodies are
// empty.
void MainGameMsgHandler::AddListener() {}
void MainGameMsgHandler::RemoveListener() {}
void MainGame::UnlockModelSync(const pb::ModuleUnlockSync& message) {}

}  // namespace racer::race
