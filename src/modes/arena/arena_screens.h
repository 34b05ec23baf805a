#pragma once

#include <memory>

#include "core/dialog/open.h"
#include "modes/arena/arena_data.h"
#include "modes/shared/finish_board_screens.h"
#include "progression/stages/stage_promotion_vm.h"

namespace racer::race {
struct RoomDetail;
}

namespace racer::modes {

struct ArenaFinishResult;

class ArenaRankDialog;             // the arena's own screen: season, rankings and all other ways
class ArenaMatchSelectionDialog;   // the rivals on offer
class ArenaSelectDefenseDialog;    // the line-up that defends the player
class ArenaBattleReportDialog;     // the latest races
class ArenaStageRewardInfoDialog;  // the stages and what a season brings there

// The line-up against a rival.
class ArenaSelectAttackDialog;
struct ArenaSelectAttackCtx : core::DialogContext {
  ArenaMatchOpponent Opponent;
};

// Who has crossed the line, and the points of both sides.
class ArenaResultDialog;
using ArenaResultCtx = FinishBoardCtx;

// Won or lost, over the podium.
class ArenaCompleteDialog;
struct ArenaCompleteCtx : core::DialogContext {
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  std::shared_ptr<const ArenaFinishResult> FinishResult;
};

// A new stage is celebrated.
class ArenaStagePromotionDialog;
struct ArenaStagePromotionDialogCtx : core::DialogContext {
  progression::StagePromoVm StagePromoVm;
};

// The end of a season: stage, rewards, and where the next one begins.
class ArenaSeasonEndDialog;
struct ArenaSeasonEndDialogCtx : core::DialogContext {
  modes::ArenaSettlementResult ArenaSettlementResult;
};

}  // namespace racer::modes
