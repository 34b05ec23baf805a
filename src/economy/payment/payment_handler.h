#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "economy/payment/payment_executor.h"
#include "engine/base/singleton.h"
#include "engine/task/task.h"

namespace racer::economy {

// Buys products in the app store. The game server creates an order, the store sells the product,
// the server verifies the receipt and delivers the goods, and the store is notified of the outcome.
//
//   PaymentHandler::Instance().GotoPayment({goods.Sku, goods.GoodsId});
class PaymentHandler : public engine::Singleton<PaymentHandler> {
 public:
  static constexpr const char* DefaultDisplayPrice = "$ -";  // until the store has sent the price

  // The executor must outlive this.
  void Setup(IPaymentExecutor& paymentExecutor, PaySettings paySettings);

  // Starts a purchase, which replaces the purchase in progress.
  void GotoPayment(PaymentArgs args);
  // Whether the player is waiting for a purchase, or the server is verifying a receipt.
  bool IsUnderWay() const { return (purchase && !purchase->isGivenUp) || verifying; }
  // Returns false while a purchase is waiting for its order. If it returns true, a refused order
  // request was only a repetition, so the purchase has not failed.
  bool HasOrder() const { return !purchase || !purchase->orderId.empty(); }
  // Ask the store to report paid purchases that were never delivered, or active subscriptions.
  void ReverifyUnconsumedPurchase();
  void RestorePay();
  // Stops waiting for the server, whose answers are lost with the connection. Paid purchases stay
  // in the store until it is asked for them again.
  void AbandonPendingRequests();
  // Called when the player stops waiting for a late answer. The answer still counts.
  void StopWaiting();
  // Call after a relaunch. Ends the purchase that was in progress before it. If the player has
  // paid, the store reports the purchase again.
  void AbandonStorePurchase();

  // Passes the price, as formatted by the store, to `action`: at once, or when the store has
  // answered. The request is dropped if the owner is destroyed or asks for another price.
  void GetDisplayPrice(const std::string& sku, engine::Tracked& owner,
                       std::function<void(const std::string& price)> action);

 private:
  friend Singleton;
  PaymentHandler() = default;

  struct Purchase {
    PaymentArgs args;
    std::string orderId;                       // empty until the server has created the order
    bool isGivenUp = false;                    // the player has stopped waiting for the server
    bool hasFailed = false;                    // the store says so, but may have charged the player
    std::optional<std::string> transactionId;  // set once it is paid
    engine::TaskId clock = 0;
  };
  using PurchaseRef = std::shared_ptr<Purchase>;
  struct Verification {
    PaymentParams receipt;
    bool isAwaited = false;  // the player is waiting for the result
    engine::TaskId clock = 0;
    bool isDone = false;
  };
  using VerificationRef = std::shared_ptr<Verification>;
  struct PriceRequest {
    engine::Ref<engine::Tracked> owner;
    std::string sku;
    std::function<void(const std::string&)> action;
  };

  void RequestPayCreate(const PurchaseRef& order);
  void OnOrderCreated(const PurchaseRef& order, const std::string& orderId);
  void OnOrderRefused(const PurchaseRef& order, std::int32_t code);

  void OnPurchaseSuccessAction(const std::string& sku, const std::string& token,
                               const std::string& transactionId);
  void OnVerifyUnconsumedPurchaseAction(const std::string& sku, const std::string& token,
                                        const std::string& transactionId);
  void OnRestorePurchase(const std::string& sku, const std::string& token,
                         const std::string& transactionId);
  void OnPurchaseFailureAction(std::int32_t code);
  void OnPurchaseCancelAction(std::int32_t code);
  bool IsAwaitingStore() const;
  void PaymentFailure(const std::string& reason);

  void RequestPayVerify(PaymentParams receipt, bool isAwaited);
  VerificationRef FindVerification(const std::string& transactionId) const;
  void VerifyNext();
  void SendVerification(const VerificationRef& verification);
  void OnVerifyTimeout(const VerificationRef& verification);
  void EndVerification(const VerificationRef& verification, std::optional<std::int32_t> failure,
                       bool isSure);
  void EndPaidPurchase(const std::string& transactionId);

  void OnSkuPrice(const std::string& sku, const std::string& price);
  void PurchaseLog(const char* event, const std::string& sku, std::int32_t goodsId,
                   const std::string& extra = {});

  IPaymentExecutor* executor = nullptr;
  PaySettings settings;
  PurchaseRef purchase;  // null if none is in progress
  std::deque<VerificationRef> waiting;
  VerificationRef verifying;
  std::vector<PriceRequest> priceRequests;
};

}  // namespace racer::economy
