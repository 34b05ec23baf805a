/*
 * Sends order and receipt requests to the game server and turns its pushes into the callbacks that
 * PaymentHandler passed in. Sent requests wait in two queues, and each answer is matched to the
 * oldest entry that is not too old. PaymentHandler decides what follows, and calls back here for
 * the loading panel, the timeout question and refusal notices. Requests die with their connection,
 * so its number is noted at each send to detect a loss later. OnInit() must run first, because it
 * hands this object to PaymentHandler and registers the push handlers.
 */
#include "economy/payment/game_payment.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/loading/loading_panel.h"
#include "core/log/game_log.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "core/settings/game_settings.h"
#include "core/settings/player_prefs.h"
#include "economy/payment/payment_handler.h"
#include "economy/payment/zor_pay.h"
#include "economy/shop/goods_manager.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "engine/loop/time.h"
#include "engine/ui/pointer_events.h"
#include "net/push/push_msg_controller.h"
#include "net/push/refusals.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "ui/home/home_ui.h"

namespace racer::economy {

using engine::Bind;
using net::WsClient;
using net::WsClientEvents;

namespace {

// Passed to onFailure when an answer is no refusal but holds no usable order. PaymentHandler then
// logs the reason "order_fail_400".
constexpr std::int32_t NoAnswer = 400;
constexpr double ForgottenAfter = 60;  // seconds without an answer, while the game runs
constexpr core::PlayerKey ShownRefusalsKey{"refused_receipts"};

// Transactions whose refusal the player has already seen.
std::vector<std::string> GetShownRefusals() {
  std::vector<std::string> shown;
  const std::string text = core::CPlayerPrefs::GetString(ShownRefusalsKey);
  if (!text.empty()) engine::ReadJsonOrLog(text, shown, ShownRefusalsKey.name);
  return shown;
}

// Adds to the stored list instead of replacing it, so refusals shown in earlier sessions stay
// known. The list is saved before the dialog opens, so a receipt reported again while it is open
// counts as shown.
void Notice(const char* term, const std::vector<std::string>& refused) {
  std::vector<std::string> shown = GetShownRefusals();
  shown.insert(shown.end(), refused.begin(), refused.end());
  core::CPlayerPrefs::SetString(ShownRefusalsKey, engine::WriteJson(shown));
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise("label_notice");
  ctx.Msg = engine::Localise(term);
  ctx.BtnTxtPositive = engine::Localise("button_ok");
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

}  // namespace

void GamePayment::OnInit() {
  PaymentHandler::Instance().Setup(*this, PaySettings());
  ZorPayLog::IsDebugLog = core::GameSettings::DebugMode;
  const auto onHome = Bind<&GamePayment::OnHomeLoadEnd>(this);
  const auto onState = Bind<&GamePayment::OnStateReceived>(this);
  core::Bus().Unsubscribe<core::EventHomeLoadEnd>(onHome);  // left over from a failed startup
  core::Bus().Unsubscribe<core::EventStateReceived>(onState);
  core::Bus().Subscribe<core::EventHomeLoadEnd>(onHome);
  core::Bus().Subscribe<core::EventStateReceived>(onState);
  // The bus subscriptions above are renewed on each call, but the handlers below are added only on
  // the first one. A repeated startup would otherwise register them twice.
  if (std::exchange(isListening, true)) return;
  auto& pushes = net::PushMsgController::Instance();
  pushes.AddHandler(WsClientEvents::IapOrderCreate, Bind<&GamePayment::CreateOrderResp>(this));
  pushes.AddHandler(WsClientEvents::IapOrderVerify, Bind<&GamePayment::VerifyPurchaseResp>(this));
  WsClient::Instance().EventConnectionLost += Bind<&GamePayment::OnConnectionLost>(this);
}

void GamePayment::OnHomeLoadEnd(const core::EventHomeLoadEnd&) {
  // The old purchase must end before the store is asked. Otherwise a reported receipt could be
  // taken for that purchase, and the player would be made to wait for it.
  PaymentHandler::Instance().AbandonStorePurchase();
  PaymentHandler::Instance().ReverifyUnconsumedPurchase();
}

// Delivers what was paid while the connection was down. At launch, OnHomeLoadEnd does this.
void GamePayment::OnStateReceived(const core::EventStateReceived&) {
  // A relaunch closes the connection without EventConnectionLost, so the loss is handled here.
  if (connectionNumber != WsClient::Instance().CountOpenings()) OnConnectionLost();
  if (ui::HomeUI::InsHome()) PaymentHandler::Instance().ReverifyUnconsumedPurchase();
}

bool GamePayment::IsSignedIn() const {
  return core::Context::FindService<GoodsManager>() && WsClient::Instance().IsConnected();
}

void GamePayment::CreateOrder(const PaymentArgs& args,
                              std::function<void(const std::string&)> onSuccess,
                              OnFailure onFailure) {
  pb::IapCreateRep request;
  request.set_goodid(args.GoodsId);
  if (!WsClient::Instance().SendEvent(WsClientEvents::IapOrderCreate, request)) {
    // Neither callback is called in this case. PaymentHandler ends the purchase itself and stops
    // its clock.
    return PaymentHandler::Instance().AbandonPendingRequests();
  }
  connectionNumber = WsClient::Instance().CountOpenings();
  auto order = net::SentRequests::Instance().Order(
      WsClientEvents::IapOrderCreate, {},
      Bind<&PaymentHandler::HasOrder>(&PaymentHandler::Instance()));
  orders.push_back({std::move(onSuccess),
                    std::move(onFailure),
                    engine::Time::UnscaledNow(),
                    {},
                    std::move(order)});
  core::GameLogManager::Instance().Log("[client payment log]: create order request sent " +
                                       engine::WriteJson(args));
}

void GamePayment::VerifyPurchase(const PaymentParams& receipt, OnVerified onSuccess,
                                 OnFailure onFailure) {
  // The server is about to decide on this receipt again, so an earlier refusal that has not been
  // shown no longer counts. If it is refused again, ShowRefusal() adds it back, without a
  // duplicate.
  std::erase(lateRefusals, receipt.TransactionId);
  pb::IapVerifyRep request;
  request.set_ordertype(static_cast<std::int32_t>(receipt.PayType));
  request.set_sku(receipt.Sku);
  request.set_token(receipt.Token);
  request.set_transactionid(receipt.TransactionId);
  if (!WsClient::Instance().SendEvent(WsClientEvents::IapOrderVerify, request)) {
    return PaymentHandler::Instance().AbandonPendingRequests();
  }
  connectionNumber = WsClient::Instance().CountOpenings();
  verifications.push_back({std::move(onSuccess), std::move(onFailure), engine::Time::UnscaledNow(),
                           receipt.TransactionId});
}

void GamePayment::RequestPayFail(const std::string& orderId, std::int32_t code) {
  pb::IapFailRep request;
  request.set_orderid(orderId);
  request.set_err_no(std::to_string(code));
  WsClient::Instance().SendEvent(WsClientEvents::IapPaymentFail, request);
}

// Drops entries that have waited 60 seconds or more, then returns the first younger one. With
// requests sent at 0 and 50, an answer at 65 skips the first (65 old) and takes the second (15
// old). If nothing is left, the result has callbacks that do nothing, so callers need no check.
template <class OnSuccess>
GamePayment::Request<OnSuccess> GamePayment::TakeOldest(Requests<OnSuccess>& requests) {
  const double now = engine::Time::UnscaledNow();
  while (!requests.empty()) {
    Request<OnSuccess> oldest = std::move(requests.front());
    requests.pop_front();
    if (now - oldest.time < ForgottenAfter) return oldest;
  }
  return {[](const auto&...) {}, [](std::int32_t) {}};
}

void GamePayment::CreateOrderResp(const pb::GeneralMsgData& push) {
  CloseQuestion();
  const auto request = TakeOldest(orders);
  if (net::IsRefusal(push.errcode())) return request.onFailure(push.errcode());
  pb::IapCreateResp order;
  if (!ParseMessage(push.data(), order) || order.orderid().empty()) {
    // The player must be told here, because PaymentHandler only logs a failed order request and
    // stops the waiting.
    net::ShowFailure(push.event());
    return request.onFailure(NoAnswer);
  }
  // Prevents an automatic relaunch, because the store's screen may keep the game in the background
  // for a long time.
  core::Bus().Publish(core::EventBlockAutoReLaunch{});
  request.onSuccess(order.orderid());
}

void GamePayment::VerifyPurchaseResp(const pb::GeneralMsgData& push) {
  CloseQuestion();
  const auto request = TakeOldest(verifications);
  if (net::IsRefusal(push.errcode())) return request.onFailure(push.errcode());
  // The answer does not say which receipt it is about. If an earlier request has gone unanswered,
  // this answer may be for a later one. It is only sure if no other receipt is waiting.
  const bool isSure = std::ranges::all_of(verifications, [&](const auto& other) {
    return other.transactionId == request.transactionId;
  });
  request.onSuccess(isSure);
}

void GamePayment::OnConnectionLost() {
  // The callbacks are dropped without being called. Entries kept here would be matched to answers
  // on the next connection, which belong to newer requests.
  orders.clear();
  verifications.clear();
  lateRefusals.clear();  // the store reports them again
  CloseQuestion();
  PaymentHandler::Instance().AbandonPendingRequests();
}

void GamePayment::OperationTimeout(std::function<void()> retry) {
  // Takes down the loading panel and the input block first, so that the player can answer the
  // question. A retry puts them up again through OnHandleBegin(). The unanswered request stays in
  // its queue, so a late answer still finds it.
  OnHandleEnd();
  core::CommonMsgDialogCtx ctx;
  ctx.Msg = engine::Localise("info_connect_timeout");
  ctx.BtnTxtPositive = engine::Localise("label_continue");
  ctx.BtnTxtNegative = engine::Localise("label_cancel");
  ctx.PositiveAction = std::move(retry);
  ctx.NegativeAction = [] { PaymentHandler::Instance().StopWaiting(); };
  question = core::Open<core::CommonMsgDialog>(std::move(ctx));
}

void GamePayment::CloseQuestion() {
  if (const auto open = std::exchange(question, {})) open->Close();
}

void GamePayment::ShowFailure() { net::ShowFailure(WsClientEvents::IapOrderCreate); }

// Tells the player that the store refunds a new purchase, or that it keeps an earlier purchase,
// which may still be delivered.
void GamePayment::ShowRefusal(const PaymentParams& receipt, bool isAwaited) {
  if (IsRefusalShown(receipt.TransactionId)) return;
  if (isAwaited) {
    Notice(receipt.PayType == PayType::Normal ? "ui_receipt_refused" : "ui_receipt_kept",
           {receipt.TransactionId});
  } else {
    // Not recorded as shown yet, since Notice() does that when the dialog opens. If the connection
    // is lost before then, the refusal is not mistaken for one the player has seen.
    lateRefusals.push_back(receipt.TransactionId);
    core::Bus().Publish(core::AdvertiseShowNext{});
  }
}

void GamePayment::ShowLateRefusals() {
  // One dialog covers all queued refusals. The exchange empties the list, so the next call shows
  // nothing unless new ones have arrived.
  if (!lateRefusals.empty()) Notice("ui_receipt_kept", std::exchange(lateRefusals, {}));
}

bool GamePayment::IsRefusalShown(const std::string& transactionId) const {
  return std::ranges::count(GetShownRefusals(), transactionId) > 0;
}

void GamePayment::FireLog(const std::string& event, const std::string& log) {
  core::Reg::PlatformAPI().ReportEvent(event, log);
}

void GamePayment::OnHandleBegin() {
  isHeld = true;
  core::LoadingPanel::StartLoading();
  // If input is already off, the flag keeps its value. It stays false if something else turned
  // input off, so OnHandleEnd() will not turn it on. It stays true on a repeated call, so a single
  // OnHandleEnd() still restores input.
  if (!engine::IsInterfaceInputOn()) return;
  engine::SetIsInterfaceInputOn(false);
  isInputBlocked = true;
}

// Leaves the loading panel open if something else has opened it.
void GamePayment::OnHandleEnd() {
  if (!std::exchange(isHeld, false)) return;
  core::LoadingPanel::EndLoading();
  if (std::exchange(isInputBlocked, false)) engine::SetIsInterfaceInputOn(true);
}

}  // namespace racer::economy
