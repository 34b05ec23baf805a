/*
 * Samples that open the boutique and its rates with made-up server messages. Those with a prize
 * open the dialog first, because OnDrawn hands prizes to the boutique just while it is open.
 */
#include "athletes/boutique/boutique_screens.h"
#include "core/dialog/samples.h"
#include "net/push/receive_push.h"

namespace racer::athletes {
namespace {

void OpenBoutique() {
  // Pushed before opening, so the dialog starts with a balance of 1240.
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"801": 1240}})");
  core::Open<BoutiqueDialog>(BoutiqueCtx{});
}

}  // namespace

RACER_OPENING_TIME(BoutiqueDialog, 7);
RACER_SAMPLE(BoutiqueDialog) { OpenBoutique(); }
RACER_SAMPLE(BoutiqueDialog, Hat) {
  OpenBoutique();
  net::ReceivePush("game.item.change",
                   R"({"rewardType": 22, "changes": [{"itemId": 13220, "itemCnt": 1}]})");
}
RACER_SAMPLE(BoutiqueDialog, Skin) {
  OpenBoutique();
  net::ReceivePush("game.item.change",
                   R"({"rewardType": 22, "changes": [{"itemId": 2020232, "itemCnt": 1}]})");
}
// The drawn item 13220 was converted into 60 of item 801, which leads through the exchange in
// ShowRewardAnim.
RACER_SAMPLE(BoutiqueDialog, Repeated) {
  OpenBoutique();
  net::ReceivePush("game.item.change",
                   R"({"rewardType": 22, "changes": [{"itemId": 801, "itemCnt": 60}],
                       "transformItems": [{"index": 0, "before": {"itemId": 13220, "itemCnt": 1},
                                           "after": {"itemId": 801, "itemCnt": 60}}]})");
}
RACER_SAMPLE(BoutiqueRateDialog) { core::Open<BoutiqueRateDialog>(); }

}  // namespace racer::athletes
