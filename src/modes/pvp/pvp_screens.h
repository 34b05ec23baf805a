#pragma once

#include <functional>

#include "core/dialog/open.h"
#include "modes/shared/finish_board_screens.h"
#include "modes/shared/game_ticket.h"

// The screens of the trophy race.
namespace racer::modes {

class PvpSelectDialog;  // selects the athlete
struct PvpSelectDialogCtx : core::DialogContext {
  modes::GameTicket GameTicket;
};

class PvpResultDialog;  // the finished athletes
using PvpResultCtx = FinishBoardCtx;

class PvpLeagueRankDialog;  // the star league; open it with OpenOnce
class PvpRankTabsDialog;    // all rankings
class PvpRankListDialog;    // the ranking by trophies

}  // namespace racer::modes
