#pragma once

#include "core/dialog/open.h"
#include "modes/shared/game_ticket.h"

namespace racer::modes {

class PvpSelectDialog;  // chooses the athlete for a trophy race
struct PvpSelectDialogCtx : core::DialogContext {
  modes::GameTicket GameTicket;
};

}  // namespace racer::modes
