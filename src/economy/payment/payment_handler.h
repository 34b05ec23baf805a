#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "economy/payment/payment_executor.h"
#include "engine/base/singleton.h"
#include "engine/task/task.h"

namespace racer::economy {

// Buys products of the phone's store: the game's server takes an order, the store sells, the server
// looks at the receipt and hands out the goods, and the store hears how it ended.
//
//   PaymentHandler::Instance().GotoPayment({goods.Sku, goods.GoodsId});
class PaymentHandler : public engine::Singleton<PaymentHandler> {
 public:
  static constexpr const char* DefaultDisplayPrice = "$ -";  // until the store has told its own

  // The executor must outlive this.
  void Setup(IPaymentExecutor& paymentExecutor, PaySettings paySettings);

  // One after the other: a new purchase takes the place of one that is under way.
  void GotoPayment(PaymentArgs args);
  // Something that the player or the store waits for.
  bool IsUnderWay() const { return (purchase && !purchase->isGivenUp) || verifying; }
  // The store is asked again for what was paid and never handed out, or for running subscriptions.
  void ReverifyUnconsumedPurchase();
  void RestorePay();
  // The server's answers are lost with the connection: nobody waits for them. What was paid stays
  // with the store until it is asked again.
  void GiveUpAnswers();
  // The player does not wait for a late answer, which still counts.
  void StopWaiting();
  // After a new launch nobody waits for the store, which reports what it has sold.
  void LeaveStore();

  // The action gets the price as the store writes it: at once, or when the store has answered. It
  // is dropped when the owner ends or asks for another price.
  void GetDisplayPrice(const std::string& sku, engine::Tracked& owner,
                       std::function<void(const std::string& price)> action);

 private:
  friend Singleton;
  PaymentHandler() = default;

  struct Purchase {
    PaymentArgs args;
    std::string orderId;     // empty until the server has taken the order
    bool isGivenUp = false;  // by the player, while the server takes it
    bool hasFailed = false;  // as the store says, which may have taken the money all the same
    std::optional<std::string> transactionId;  // once it was paid
    engine::TaskId clock = 0;
  };
  using PurchaseRef = std::shared_ptr<Purchase>;
  struct Verification {
    PaymentParams receipt;
    bool isAwaited = false;  // by the player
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
  bool IsInStore() const;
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
  PurchaseRef purchase;  // under way; null when none is
  std::deque<VerificationRef> waiting;
  VerificationRef verifying;
  std::vector<PriceRequest> priceRequests;
};

}  // namespace racer::economy
