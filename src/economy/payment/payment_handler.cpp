#include "economy/payment/payment_handler.h"

#include "economy/payment/zor_pay.h"
#include "engine/base/log.h"
#include "engine/task/waits.h"

namespace racer::economy {

using engine::Bind;

namespace {

constexpr std::int32_t NoStore = 400;

engine::Task<> RunAfter(float seconds, std::function<void()> action) {
  co_await engine::Seconds(seconds);
  action();
}

engine::TaskId StartClock(float seconds, std::function<void()> action) {
  return engine::StartTask(RunAfter(seconds, std::move(action)));
}

// A start of the game that is tried again must not make everything happen twice.
template <class... Args>
void Listen(engine::Event<Args...>& event, engine::Delegate<void(Args...)> handler) {
  event -= handler;
  event += handler;
}

}  // namespace

void PaymentHandler::Setup(IPaymentExecutor& paymentExecutor, PaySettings paySettings) {
  executor = &paymentExecutor;
  settings = paySettings;
  ZorPay& store = ZorPay::Instance();
  Listen(store.PurchaseSuccessAction, Bind<&PaymentHandler::OnPurchaseSuccessAction>(this));
  Listen(store.VerifyUnconsumedPurchaseAction,
         Bind<&PaymentHandler::OnVerifyUnconsumedPurchaseAction>(this));
  Listen(store.PurchaseFailureAction, Bind<&PaymentHandler::OnPurchaseFailureAction>(this));
  Listen(store.PurchaseCancelAction, Bind<&PaymentHandler::OnPurchaseCancelAction>(this));
  Listen(store.PurchaseRestoreAction, Bind<&PaymentHandler::OnRestorePurchase>(this));
  Listen(store.QuerySkuPriceAction, Bind<&PaymentHandler::OnSkuPrice>(this));
}

void PaymentHandler::GotoPayment(PaymentArgs args) {
  if (!executor) return engine::LogError("[Payment]: executor is null");
  PurchaseLog("purchase_create_order", args.Sku, args.GoodsId);
  purchase = std::make_shared<Purchase>(Purchase{std::move(args)});
  RequestPayCreate(purchase);
}

void PaymentHandler::RequestPayCreate(const PurchaseRef& order) {
  // An answer came while the player was asked whether to go on, or he buys something else by now.
  if (purchase != order || !order->orderId.empty()) return;
  executor->OnHandleBegin();
  order->clock = StartClock(settings.timeout, [this, order] {
    if (purchase == order) executor->OperationTimeout([this, order] { RequestPayCreate(order); });
  });
  executor->CreateOrder(
      order->args, [this, order](const std::string& orderId) { OnOrderCreated(order, orderId); },
      [this, order](std::int32_t code) { OnOrderRefused(order, code); });
}

void PaymentHandler::OnOrderCreated(const PurchaseRef& order, const std::string& orderId) {
  if (purchase != order || !order->orderId.empty()) return;
  engine::StopTask(order->clock);
  order->orderId = orderId;
  PurchaseLog("purchase_order_success", order->args.Sku, order->args.GoodsId);
  const std::string sku = executor->GetSkuByPlatform(order->args.Sku);
  if (!ZorPay::Instance().MakePurchase(sku, orderId)) OnPurchaseFailureAction(NoStore);
}

void PaymentHandler::OnOrderRefused(const PurchaseRef& order, std::int32_t code) {
  if (purchase != order || !order->orderId.empty()) return;
  engine::StopTask(order->clock);
  PurchaseLog("purchase_order_failed", order->args.Sku, order->args.GoodsId);
  PaymentFailure(fmt::format("order_fail_{}", code));
}

void PaymentHandler::OnPurchaseSuccessAction(const std::string& sku, const std::string& token,
                                             const std::string& transactionId) {
  if (!purchase || purchase->args.Sku != sku) return;
  RequestPayVerify({PayType::Normal, purchase->args.GoodsId, sku, token, transactionId}, purchase);
}

// Before somebody is signed in nobody could get it; the store is asked again then.
void PaymentHandler::OnVerifyUnconsumedPurchaseAction(const std::string& sku,
                                                      const std::string& token,
                                                      const std::string& transactionId) {
  if (!executor->IsSignedIn()) return;
  RequestPayVerify({PayType::ReVerify, 0, sku, token, transactionId}, nullptr);
}

void PaymentHandler::OnRestorePurchase(const std::string& sku, const std::string& token,
                                       const std::string& transactionId) {
  RequestPayVerify({PayType::Normal, 0, sku, token, transactionId}, nullptr);
}

void PaymentHandler::OnPurchaseFailureAction(std::int32_t code) {
  OnStoreFailed(code, std::to_string(code));
  if (!IsUnderWay()) executor->TellFailure(false);
}
void PaymentHandler::OnPurchaseCancelAction(std::int32_t code) {
  OnStoreFailed(code, "CancelPayment");
}

// It may have taken the money all the same, or still keep what was paid before.
void PaymentHandler::OnStoreFailed(std::int32_t code, const std::string& reason) {
  if (purchase && !purchase->orderId.empty()) executor->RequestPayFail(purchase->orderId, code);
  PaymentFailure(reason);
  ReverifyUnconsumedPurchase();
}

void PaymentHandler::PaymentFailure(const std::string& reason) {
  executor->OnHandleEnd();
  if (const PurchaseRef ended = std::exchange(purchase, nullptr)) {
    PurchaseLog("purchase_cancel", ended->args.Sku, ended->args.GoodsId, reason);
  }
}

void PaymentHandler::RequestPayVerify(PaymentParams receipt, PurchaseRef of) {
  const auto isSame = [&](const VerificationRef& other) {
    return other && other->receipt.TransactionId == receipt.TransactionId;
  };
  if (isSame(verifying) || std::any_of(waiting.begin(), waiting.end(), isSame)) return;
  const bool isNew = receipt.PayType == PayType::Normal;
  PurchaseLog(isNew ? "purchase_success" : "purchase_retry", receipt.Sku, receipt.GoodsId);
  if (isNew) executor->OnHandleBegin();
  auto verification =
      std::make_shared<Verification>(Verification{std::move(receipt), std::move(of)});
  // The player waits for a new one.
  isNew ? waiting.push_front(verification) : waiting.push_back(verification);
  VerifyNext();
}

// One at a time: the answers do not tell which receipt they are about.
void PaymentHandler::VerifyNext() {
  if (verifying || waiting.empty()) return;
  verifying = waiting.front();
  waiting.pop_front();
  SendVerification(verifying);
}

void PaymentHandler::SendVerification(const VerificationRef& verification) {
  if (verification->isDone) return;
  if (verification->receipt.PayType == PayType::Normal) executor->OnHandleBegin();
  verification->clock =
      StartClock(settings.timeout, [this, verification] { OnVerifyTimeout(verification); });
  executor->VerifyPurchase(
      verification->receipt, [this, verification] { EndVerification(verification, {}); },
      [this, verification](std::int32_t code) { EndVerification(verification, code); });
}

// A late answer still counts, but nobody waits for it: the store reports earlier purchases again.
void PaymentHandler::OnVerifyTimeout(const VerificationRef& verification) {
  if (verifying == verification) verifying.reset();
  if (verification->receipt.PayType == PayType::Normal) {
    executor->OperationTimeout([this, verification] { SendVerification(verification); });
  }
  VerifyNext();
}

// What was paid earlier is used up only once it was handed out.
void PaymentHandler::EndVerification(const VerificationRef& verification,
                                     std::optional<std::int32_t> failure) {
  if (std::exchange(verification->isDone, true)) return;
  engine::StopTask(verification->clock);
  // The same receipt may have been sent once more meanwhile.
  if (verifying && verifying->receipt.TransactionId == verification->receipt.TransactionId) {
    engine::StopTask(verifying->clock);
    std::exchange(verifying, nullptr)->isDone = true;
  }
  const auto& [type, goodsId, sku, token, transactionId] = verification->receipt;
  const bool isNew = type == PayType::Normal;
  const std::string retry = isNew ? "0" : "1";
  ZorPay& store = ZorPay::Instance();
  if (failure) {
    if (isNew) store.NotifyPayVerifyFailure(sku, token, transactionId);
    PurchaseLog("purchase_failed", sku, goodsId, fmt::format("{}@{}", retry, *failure));
  } else {
    isNew ? store.NotifyPayVerifySuccess(sku, token, transactionId)
          : store.ConsumePurchase(transactionId);
    PurchaseLog("purchase_ok", sku, goodsId, retry);
  }
  if (verification->purchase && purchase == verification->purchase) purchase.reset();
  if (isNew) executor->OnHandleEnd();
  if (isNew && failure) executor->TellFailure(true);
  VerifyNext();
}

void PaymentHandler::GiveUpAnswers() {
  if (purchase && purchase->orderId.empty()) {
    engine::StopTask(purchase->clock);
    PaymentFailure("connection");
    executor->TellFailure(false);
  }
  const VerificationRef lost = std::exchange(verifying, nullptr);
  waiting.clear();
  if (!lost) return;
  lost->isDone = true;
  engine::StopTask(lost->clock);
  if (purchase == lost->purchase) purchase.reset();
  executor->OnHandleEnd();
}

void PaymentHandler::ReverifyUnconsumedPurchase() {
  ZorPay::Instance().ReverifyUnconsumedPurchase();
}
void PaymentHandler::RestorePay() { ZorPay::Instance().RestorePay(); }

void PaymentHandler::GetDisplayPrice(const std::string& sku, engine::Tracked& owner,
                                     std::function<void(const std::string&)> action) {
  std::erase_if(priceRequests, [&](const PriceRequest& request) {
    return !request.owner || request.owner == &owner;
  });
  if (sku.empty()) return action(DefaultDisplayPrice);
  const std::string product = executor ? executor->GetSkuByPlatform(sku) : sku;
  const std::string price = ZorPay::Instance().GetSkuPrice(product);
  if (!price.empty()) return action(price);
  priceRequests.push_back({&owner, product, std::move(action)});
}

void PaymentHandler::OnSkuPrice(const std::string& sku, const std::string& price) {
  const auto others =
      std::stable_partition(priceRequests.begin(), priceRequests.end(),
                            [&](const PriceRequest& request) { return request.sku != sku; });
  const std::vector<PriceRequest> answered(std::make_move_iterator(others),
                                           std::make_move_iterator(priceRequests.end()));
  priceRequests.erase(others, priceRequests.end());
  for (const PriceRequest& request : answered) {
    if (request.owner) request.action(price.empty() ? DefaultDisplayPrice : price);
  }
}

void PaymentHandler::PurchaseLog(const char* event, const std::string& sku, std::int32_t goodsId,
                                 const std::string& extra) {
  const std::string basic = fmt::format("{}@{}", executor->GetSkuByPlatform(sku), goodsId);
  executor->FireLog(event, extra.empty() ? basic : basic + "@" + extra);
}

}  // namespace racer::economy
