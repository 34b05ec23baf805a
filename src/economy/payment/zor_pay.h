#pragma once

#include <string>

#include "engine/base/delegate.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::core {
class NativeClass;
}

namespace racer::economy {

// Debug log of the bridge, for troubleshooting.
struct ZorPayLog {
  static inline bool IsDebugLog = false;
  static void LogDebugInfo(std::string_view message);
};

// The bridge to the app store. The native side calls the methods below "From the store" by name,
// with one string argument. Without a native side, nothing can be bought.
class ZorPay : public ui::PersistentSingleton<ZorPay> {
 public:
  using Receipt = engine::Event<const std::string&, const std::string&, const std::string&>;

  // Each with product, token and transaction ID.
  Receipt PurchaseSuccessAction, VerifyUnconsumedPurchaseAction, PurchaseRestoreAction;
  engine::Event<std::int32_t> PurchaseFailureAction, PurchaseCancelAction;
  engine::Event<const std::string&, const std::string&> QuerySkuPriceAction;  // product, price

  void OnCreated() override;

  // Opens the store's purchase screen. Returns false if there is no store or no product.
  bool MakePurchase(const std::string& sku, const std::string& orderId);
  // Tell the store that the purchase was delivered, or never will be.
  void NotifyPayVerifySuccess(const std::string& sku, const std::string& token,
                              const std::string& transactionId);
  void NotifyPayVerifyFailure(const std::string& sku, const std::string& token,
                              const std::string& transactionId);
  void ConsumePurchase(const std::string& transactionId);
  // Ask the store to report paid purchases that were never delivered, or active subscriptions.
  void ReverifyUnconsumedPurchase();
  void RestorePay();
  // The price as formatted by the store, or empty if not known yet.
  std::string GetSkuPrice(const std::string& sku);

  // Called by the store, with "product@token@transaction", an error code, or "product@price".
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
