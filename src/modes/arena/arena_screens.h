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

class ArenaRankDialog;             // the main screen, which leads to all others
class ArenaMatchSelectionDialog;   // the opponents on offer
class ArenaSelectDefenseDialog;    // the defending lineup
class ArenaBattleReportDialog;     // the latest races
class ArenaStageRewardInfoDialog;  // the stages and their season rewards

// Selects the lineup for an attack.
class ArenaSelectAttackDialog;
struct ArenaSelectAttackCtx : core::DialogContext {
  ArenaMatchOpponent Opponent;
};

// The finished athletes, and the points of both sides.
class ArenaResultDialog;
using ArenaResultCtx = FinishBoardCtx;

// Shows victory or defeat, over the podium.
class ArenaCompleteDialog;
struct ArenaCompleteCtx : core::DialogContext {
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  std::shared_ptr<const ArenaFinishResult> FinishResult;
};

// Celebrates a new stage.
class ArenaStagePromotionDialog;
struct ArenaStagePromotionDialogCtx : core::DialogContext {
  progression::StagePromoVm StagePromoVm;
};

// Shows the end of a season: stage, rewards, and the next season's stage.
class ArenaSeasonEndDialog;
struct ArenaSeasonEndDialogCtx : core::DialogContext {
  modes::ArenaSettlementResult ArenaSettlementResult;
};

}  // namespace racer::modes
