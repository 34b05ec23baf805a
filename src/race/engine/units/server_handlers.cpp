// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/units/server_handlers.h"

namespace racer::race {

// Takes triggers from the server for events and for effects, and returns without reading them.
void ServerEventHandler::EventByServer(const response::EventTrigger& trigger) {}
void ServerEffectHandler::EffectsByServer(const response::EventTrigger& trigger) {}

}  // namespace racer::race
