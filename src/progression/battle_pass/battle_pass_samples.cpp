#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "net/push/receive_push.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/battle_pass/battle_pass_screens.h"
#include "proto/message_json.h"

namespace racer::progression {
namespace {

// The player has bought the pass and reached the given level, with some rewards still to claim.
void Reach(int level, int progress) {
  pb::BattlePassSync state;
  state.set_sid(core::Context::Services<BattlePassManager>().GetNowBp()->Sid);
  state.set_paidseason(state.sid());
  state.set_bplv(level);
  state.set_bplvprog(progress);
  state.set_bplvmaxprog(200);
  for (auto* const states : {state.mutable_freeclaimstate(), state.mutable_payclaimstate()}) {
    for (int step = 1; step <= level; ++step) {
      pb::Int32Entry& entry = *states->Add();
      entry.set_key(step);
      entry.set_value(static_cast<int>(step < level - 1 ? economy::RewardStatus::Claimed
                                                        : economy::RewardStatus::CanClaim));
    }
  }
  net::ReceivePush("game.battlepass.sync", ToJson(state));
}

void ShowPass() { core::Context::Services<BattlePassManager>().ShowPass(); }

}  // namespace

RACER_SAMPLE(BattlePassDialog) { ShowPass(); }
RACER_SAMPLE(BattlePassPayDialog) { core::Context::Services<BattlePassManager>().ShowOffer(); }
RACER_SAMPLE(BattlePassPayDialog, NextSeason) {
  auto& pass = core::Context::Services<BattlePassManager>();
  net::ReceivePush("game.battlepass.sync",
                   fmt::format(R"({{"sid": {}}})", pass.GetNowBp()->Sid + 1));
  pass.ShowOffer();
}
RACER_SAMPLE(BattlePassDialog, Bought) {
  Reach(8, 120);
  ShowPass();
}
// The first tier has two paid rewards.
RACER_SAMPLE(BattlePassDialog, FirstTier) {
  Reach(1, 0);
  ShowPass();
}
// Tiers gained since the player last looked light up one after another.
RACER_SAMPLE(BattlePassDialog, Gain) {
  auto& pass = core::Context::Services<BattlePassManager>();
  Reach(8, 120);
  pass.DisplayedLv = 3;
  pass.DisplayedLvProExp = 40;
  ShowPass();
}

}  // namespace racer::progression
