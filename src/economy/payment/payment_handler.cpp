#include "economy/payment/payment_handler.h"

#include "economy/payment/zor_pay.h"
#include "engine/base/log.h"
#include "engine/task/waits.h"

namespace racer::economy {

using engine::Bind;

namespace {

constexpr std::int32_t NoStore = 400;
constexpr float ReportTime = 2;  // seconds in which the store reports what it has sold

engine::Task<> RunAfter(float seconds, std::function<void()> action) {
  co_await engine::Seconds(seconds);
  action();
}

engine::TaskId StartClock(float seconds, std::function<void()> action) {
  return engine::StartTask(RunAfter(seconds, std::move(action)));
}

// Subscribes the handler once, even if the startup is retried.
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
  // Stops if the order was created while the player was asked whether to retry, or if another
  // purchase has replaced this one.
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
  order->isGivenUp = false;
  PurchaseLog("purchase_order_success", order->args.Sku, order->args.GoodsId);
  const std::string sku = executor->GetSkuByPlatform(order->args.Sku);
  if (ZorPay::Instance().MakePurchase(sku, orderId)) return;
  executor->RequestPayFail(orderId, NoStore);
  PaymentFailure(std::to_string(NoStore));
  executor->ShowFailure();
}

void PaymentHandler::OnOrderRefused(const PurchaseRef& order, std::int32_t code) {
  if (purchase != order || !order->orderId.empty()) return;
  engine::StopTask(order->clock);
  PurchaseLog("purchase_order_failed", order->args.Sku, order->args.GoodsId);
  PaymentFailure(fmt::format("order_fail_{}", code));
}

// If the purchase is no longer in progress, it is delivered like any purchase from an earlier
// session.
void PaymentHandler::OnPurchaseSuccessAction(const std::string& sku, const std::string& token,
                                             const std::string& transactionId) {
  if (!purchase || purchase->args.Sku != sku) return ReverifyUnconsumedPurchase();
  purchase->transactionId = transactionId;
  RequestPayVerify({PayType::Normal, purchase->args.GoodsId, sku, token, transactionId}, true);
}

// Ignores earlier receipts if no player is signed in, because the goods cannot be delivered. The
// store is asked again after login.
void PaymentHandler::OnVerifyUnconsumedPurchaseAction(const std::string& sku,
                                                      const std::string& token,
                                                      const std::string& transactionId) {
  const bool isOfFailed = purchase && purchase->hasFailed && !purchase->transactionId &&
                          purchase->args.Sku == sku && !executor->IsRefusalShown(transactionId);
  if (isOfFailed) {
    purchase->transactionId = transactionId;
  } else if (!executor->IsSignedIn()) {
    return;
  }
  RequestPayVerify({PayType::ReVerify, 0, sku, token, transactionId}, isOfFailed);
}

void PaymentHandler::OnRestorePurchase(const std::string& sku, const std::string& token,
                                       const std::string& transactionId) {
  RequestPayVerify({PayType::Normal, 0, sku, token, transactionId}, true);
}

// Asks the store for paid purchases, because it may have charged the player despite the failure.
// The player waits for the result, so that they do not pay twice.
void PaymentHandler::OnPurchaseFailureAction(std::int32_t code) {
  if (!IsAwaitingStore()) return;
  executor->OnHandleBegin();
  executor->RequestPayFail(purchase->orderId, code);
  purchase->hasFailed = true;
  purchase->clock = StartClock(ReportTime, [this, failed = purchase, code] {
    if (purchase != failed || failed->transactionId) return;
    PaymentFailure(std::to_string(code));
    executor->ShowFailure();
  });
  ReverifyUnconsumedPurchase();
}

void PaymentHandler::OnPurchaseCancelAction(std::int32_t code) {
  if (!IsAwaitingStore()) return;
  executor->RequestPayFail(purchase->orderId, code);
  PaymentFailure("CancelPayment");
  ReverifyUnconsumedPurchase();  // the store may still hold an earlier paid purchase
}

// Whether the store has yet to report the end of the purchase. It may report it twice, and the
// second report must be ignored.
bool PaymentHandler::IsAwaitingStore() const {
  return purchase && !purchase->orderId.empty() && !purchase->hasFailed && !purchase->transactionId;
}

void PaymentHandler::PaymentFailure(const std::string& reason) {
  executor->OnHandleEnd();
  const PurchaseRef ended = std::exchange(purchase, nullptr);
  PurchaseLog("purchase_cancel", ended->args.Sku, ended->args.GoodsId, reason);
}

void PaymentHandler::RequestPayVerify(PaymentParams receipt, bool isAwaited) {
  if (isAwaited) executor->OnHandleBegin();
  if (const VerificationRef same = FindVerification(receipt.TransactionId)) {
    same->isAwaited |= isAwaited;
    return;
  }
  const bool isNew = receipt.PayType == PayType::Normal;
  PurchaseLog(isNew ? "purchase_success" : "purchase_retry", receipt.Sku, receipt.GoodsId);
  auto verification = std::make_shared<Verification>(Verification{std::move(receipt), isAwaited});
  isAwaited ? waiting.push_front(verification) : waiting.push_back(verification);
  VerifyNext();
}

PaymentHandler::VerificationRef PaymentHandler::FindVerification(
    const std::string& transactionId) const {
  const auto isSame = [&](const VerificationRef& one) {
    return one && one->receipt.TransactionId == transactionId;
  };
  if (isSame(verifying)) return verifying;
  const auto found = std::ranges::find_if(waiting, isSame);
  return found == waiting.end() ? nullptr : *found;
}

// Receipts are verified one at a time because the answers do not say which receipt they are about.
void PaymentHandler::VerifyNext() {
  if (verifying || waiting.empty()) return;
  const VerificationRef next = waiting.front();
  waiting.pop_front();
  SendVerification(next);
}

void PaymentHandler::SendVerification(const VerificationRef& verification) {
  verifying = verification;
  if (verification->isAwaited) executor->OnHandleBegin();
  verification->clock =
      StartClock(settings.timeout, [this, verification] { OnVerifyTimeout(verification); });
  executor->VerifyPurchase(
      verification->receipt,
      [this, verification](bool isSure) { EndVerification(verification, {}, isSure); },
      [this, verification](std::int32_t code) { EndVerification(verification, code, true); });
}

// Continues with the next receipt. A late answer still counts. If none arrives, the store reports
// the purchase again when the game next asks for paid purchases.
void PaymentHandler::OnVerifyTimeout(const VerificationRef& verification) {
  if (verifying == verification) verifying.reset();
  if (verification->isAwaited) {
    EndPaidPurchase(verification->receipt.TransactionId);
    executor->OperationTimeout([this, verification] {
      if (!verification->isDone) SendVerification(verification);
    });
  }
  VerifyNext();
}

// A purchase is consumed in the store only when its delivery is certain.
void PaymentHandler::EndVerification(const VerificationRef& verification,
                                     std::optional<std::int32_t> failure, bool isSure) {
  if (std::exchange(verification->isDone, true)) return;
  engine::StopTask(verification->clock);
  const auto& [type, goodsId, sku, token, transactionId] = verification->receipt;
  bool isAwaited = verification->isAwaited;
  // The store may have reported the receipt again in the meantime. Ends that verification, too.
  if (const VerificationRef again = FindVerification(transactionId)) {
    isAwaited = again->isAwaited;
    again->isDone = true;
    engine::StopTask(again->clock);
    if (again == verifying) verifying.reset();
    std::erase(waiting, again);
  }
  EndPaidPurchase(transactionId);
  if (isAwaited && !purchase) executor->OnHandleEnd();
  const bool isNew = type == PayType::Normal;
  const std::string retry = isNew ? "0" : "1";
  ZorPay& store = ZorPay::Instance();
  if (failure) {
    if (isNew) store.NotifyPayVerifyFailure(sku, token, transactionId);
    PurchaseLog("purchase_failed", sku, goodsId, fmt::format("{}@{}", retry, *failure));
    executor->ShowRefusal(verification->receipt, isAwaited);
  } else {
    if (isSure) {
      isNew ? store.NotifyPayVerifySuccess(sku, token, transactionId)
            : store.ConsumePurchase(transactionId);
    }
    PurchaseLog("purchase_ok", sku, goodsId, retry);
  }
  VerifyNext();
}

void PaymentHandler::EndPaidPurchase(const std::string& transactionId) {
  if (purchase && purchase->transactionId == transactionId) purchase.reset();
}

void PaymentHandler::AbandonPendingRequests() {
  if (purchase && purchase->orderId.empty()) {
    const bool isAwaited = !purchase->isGivenUp;
    engine::StopTask(purchase->clock);
    PaymentFailure("connection");
    if (isAwaited) executor->ShowFailure();
  }
  if (verifying) waiting.push_front(std::exchange(verifying, nullptr));
  for (const VerificationRef& lost : std::exchange(waiting, {})) {
    lost->isDone = true;
    engine::StopTask(lost->clock);
    EndPaidPurchase(lost->receipt.TransactionId);
    if (lost->isAwaited) executor->OnHandleEnd();
  }
}

// Asks the store again, because a purchase that was paid must still be delivered.
void PaymentHandler::StopWaiting() {
  if (purchase) purchase->isGivenUp = true;
  ReverifyUnconsumedPurchase();
}

void PaymentHandler::AbandonStorePurchase() {
  if (purchase) PaymentFailure("new launch");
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
