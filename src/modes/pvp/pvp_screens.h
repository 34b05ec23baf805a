#pragma once

#include <functional>

#include "core/dialog/open.h"
#include "modes/shared/finish_board_screens.h"
#include "modes/shared/game_ticket.h"

// The screens around the trophy race.
namespace racer::modes {

class PvpSelectDialog;  // chooses the athlete
struct PvpSelectDialogCtx : core::DialogContext {
  modes::GameTicket GameTicket;
};

class PvpResultDialog;  // who has crossed the line
using PvpResultCtx = FinishBoardCtx;

class PvpLeagueRankDialog;  // the star league; open it with OpenOnce
class PvpRankTabsDialog;    // all rankings
class PvpRankListDialog;    // the players by their trophies

}  // namespace racer::modes
