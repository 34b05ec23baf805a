/*
 * Presents the offer of the paid pass: its texts, rewards, price and time left. Show reads the
 * current season from BattlePassManager, and OnConfirmClick hands the goods to the payment and
 * goes back to the pass. The season must have a configuration, which BattlePassManager::ShowOffer
 * checks before it opens the dialog.
 */
#include "progression/battle_pass/battle_pass_pay_dialog.h"

#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "economy/payment/payment_handler.h"
#include "economy/resources/resource_cost_tips.h"
#include "economy/shop/goods_manager.h"
#include "engine/data/localisation.h"
#include "engine/scene/copy.h"
#include "net/analytics/page_open_report.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/widgets/animated_button.h"
#include "ui/widgets/face.h"

namespace racer::progression {

using core::Context;
using engine::Localise;
using ui::CountDownCenter;

RACER_COMPONENT(BpGoodsItem);
RACER_COMPONENT(BattlePassPayDialog);

namespace {

const BattlePassManager& GetManager() { return Context::Services<BattlePassManager>(); }

// Looks the goods up anew on each call. The result can be empty, so callers test it first.
economy::Goods FindGoods() {
  return Context::Services<economy::GoodsManager>().GetGoodsViewModel(
      GetManager().GetConfig()->GoodId);
}

}  // namespace

// Only the item's id is used, so the amount of the reward is not passed on.
void BpGoodsItem::Setup(const core::RewardData& reward, const std::string& face) {
  display->Setup(reward.ItemId);
  ui::ApplyFace(*bg, face);
  nameText->SetText(ui::ResDisplayHandler::GetNameText(reward.ItemId));
}

void BattlePassPayDialog::Show() {
  Dialog::Show();
  const BattlePassConfig& season = *GetManager().GetConfig();
  titleText->SetText(Localise(season.TitleKey));
  Line1->SetText(Localise(season.DecKey));
  Line2->SetText(Localise("label_bp_confirm_subtitle"));
  ShowRewards();
  // Without goods the dialog still opens, but leaves the price unset and sends no report.
  if (const economy::Goods goods = FindGoods()) {
    net::PageOpenReport::Report(net::PageOpenEvent::Pack, goods->GoodsId, goods->StyleId);
    resource->Setup(*goods);
  }
  // The prefix keeps this countdown apart from that of BattlePassDialog, whose key is the bare end
  // time of the same season.
  battlePassTimeKey = fmt::format("BattlePassPayDialog_{}", season.endTime);
  CountDownCenter::DefaultCenter().JoinCountDown(
      season.endTime - core::TimeKit::GetServerTime(), battlePassTimeKey,
      engine::Bind<&BattlePassPayDialog::ShowTimeLeft>(this));
}

void BattlePassPayDialog::ShowRewards() {
  const BpStyleAsset& style = GetManager().GetNowBpStyleCfg();
  if (const auto* art = engine::FindOptionalTemplate(style.PopupBanner)) {
    const engine::SceneObject& picture = engine::Instantiate(*art, popupBanner.Get());
    // Hides the image's athletes, because the top rewards take their place.
    for (const char* athlete : {"one", "two"}) {
      // Banners without these children are fine, since the result of Find is checked.
      if (auto* const seat = picture.Find(athlete)) seat->SetActive(false);
    }
  }
  closeBtn->SetFace(style.CloseIcon);
  const BattlePassConfig& season = *GetManager().GetConfig();
  for (const core::RewardData& reward : season.MainDisplay) {
    engine::Instantiate(*mainItemPre, mainParent.Get()).Setup(reward, style.MainRewardBg);
  }
  // Reverses the configured order: A, B, C is set up as C, B, A. The faces follow Setup, so that
  // they go to the cells of this list.
  subRewards->Setup({season.SubDisplay.rbegin(), season.SubDisplay.rend()});
  for (auto* const cell : subRewards->GetDisplayItems()) cell->ApplyFace(style.SubRewardBg);
}

void BattlePassPayDialog::ShowTimeLeft(std::int32_t seconds) {
  timeDown->SetText(seconds < 1 ? "--" : core::TimeKit::TimeLeftFormat(seconds));
}

// Starts the purchase and returns to the pass, which updates when the purchase succeeds.
void BattlePassPayDialog::OnConfirmClick() {
  if (const economy::Goods goods = FindGoods()) {
    economy::PaymentHandler::Instance().GotoPayment({goods->Sku, goods->GoodsId});
  }
  // Runs even if no goods were found; then the player returns to the pass without a payment.
  Close();
  GetManager().ShowPass();
}

void BattlePassPayDialog::OnDestroyed() {
  // Show sets the key just before it joins the countdown, so an empty key means there is nothing
  // to leave.
  if (battlePassTimeKey.empty()) return;
  CountDownCenter::DefaultCenter().ExitCountDown(
      battlePassTimeKey, engine::Bind<&BattlePassPayDialog::ShowTimeLeft>(this));
}

}  // namespace racer::progression
