#pragma once

#include <string>

#include "engine/base/delegate.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::core {
class NativeClass;
}

namespace racer::economy {

// The bridge's own lines in the log, for those who look for a fault in it.
struct ZorPayLog {
  static inline bool IsDebugLog = false;
  static void LogDebugInfo(std::string_view message);
};

// The bridge to the phone's store. The native side calls the methods below "From the store" by name
// with one text. Without such a side nothing can be bought.
class ZorPay : public ui::PersistentSingleton<ZorPay> {
 public:
  using Receipt = engine::Event<const std::string&, const std::string&, const std::string&>;

  // Each with product, token and transaction.
  Receipt PurchaseSuccessAction, VerifyUnconsumedPurchaseAction, PurchaseRestoreAction;
  engine::Event<std::int32_t> PurchaseFailureAction, PurchaseCancelAction;
  engine::Event<const std::string&, const std::string&> QuerySkuPriceAction;  // product, price

  void OnCreated() override;

  // Opens the store's own screen. False when there is nothing to open: no store, or no product.
  bool MakePurchase(const std::string& sku, const std::string& orderId);
  // The purchase is handed out, or will never be.
  void NotifyPayVerifySuccess(const std::string& sku, const std::string& token,
                              const std::string& transactionId);
  void NotifyPayVerifyFailure(const std::string& sku, const std::string& token,
                              const std::string& transactionId);
  void ConsumePurchase(const std::string& transactionId);
  // The store tells again what was paid and never handed out, or which subscriptions run.
  void ReverifyUnconsumedPurchase();
  void RestorePay();
  // As the store writes it; empty while it does not know.
  std::string GetSkuPrice(const std::string& sku);

  // From the store: "product@token@transaction", a code, "product@price".
  void VerifyPurchase(const std::string& receipt);
  void VerifyUnconsumedPurchase(const std::string& receipt);
  void VerifyRestorePurchase(const std::string& receipt);
  void PaymentFailure(const std::string& code);
  void CancelPayment(const std::string& code);
  void RefreshPriceText(const std::string& price);

 private:
  const core::NativeClass* iabCarrierClass = nullptr;

  BOOST_DESCRIBE_CLASS(ZorPay, (Component), (), (), ())
};

}  // namespace racer::economy
