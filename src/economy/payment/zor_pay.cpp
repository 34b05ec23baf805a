/*
 * Passes purchase requests to the native store class and turns the store's text replies into
 * events. Requests return at once, and their outcome arrives later through one of the methods that
 * the store calls. Those split the text at '@' or read a code from it, then raise the matching
 * event. After handling a receipt, the game reports back with a Notify method or ConsumePurchase.
 * OnCreated has to run first, because without the class it looks up, requests do nothing.
 */
#include "economy/payment/zor_pay.h"

#include <boost/algorithm/string/split.hpp>

#include "core/platform/native_class.h"
#include "core/platform/reg.h"
#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/text_form.h"

namespace racer::economy {

RACER_COMPONENT(ZorPay);

namespace {

constexpr std::string_view Subscription = "premium_account";

// Gives at least one piece, even for empty text, so callers may use front(). Empty pieces are
// kept: "a@@c" gives "a", "" and "c".
std::vector<std::string> Split(const std::string& text) {
  std::vector<std::string> pieces;
  boost::split(pieces, text, [](char c) { return c == '@'; });
  return pieces;
}

void Raise(const ZorPay::Receipt& action, const std::string& receipt) {
  const std::vector<std::string> pieces = Split(receipt);
  // With fewer than three pieces no event is raised, and pieces after the third are ignored: "a@b"
  // raises nothing, "a@b@c@d" passes a, b and c.
  if (pieces.size() >= 3) action(pieces[0], pieces[1], pieces[2]);
}

std::int32_t ReadCode(const std::string& text) {
  std::int32_t code = 0;
  // Text that is not a number gives 0, so the event is still raised.
  return engine::ParseText(text, code) ? code : 0;
}

}  // namespace

void ZorPayLog::LogDebugInfo(std::string_view message) {
  // The flag is checked only here, so callers build their text even when the log is off.
  if (IsDebugLog) engine::LogError(fmt::format("===ZorPay=== {}", message));
}

void ZorPay::OnCreated() {
  MonoSingleton::OnCreated();
  const auto& classes = core::NativeClass::All();
  // Looked up once, so the native class must be registered before this object is created.
  iabCarrierClass = engine::FindValue(classes, core::Reg::GetJavaClassName("iab.IabCarrier"));
}

bool ZorPay::MakePurchase(const std::string& sku, const std::string& orderId) {
  if (sku.empty() || !iabCarrierClass) return false;
  // The name may stand anywhere in the product ID: "premium_account_month" starts a subscription,
  // "gems_500" an ordinary purchase.
  const bool isSubscription = sku.find(Subscription) != sku.npos;
  iabCarrierClass->Call(isSubscription ? "startSubscription" : "makePurchase", sku, orderId);
  // True means only that the request was passed on, not that anything was paid.
  return true;
}

void ZorPay::NotifyPayVerifySuccess(const std::string& sku, const std::string& token,
                                    const std::string& transactionId) {
  if (iabCarrierClass) iabCarrierClass->Call("onPurchaseSuccess", sku, token, transactionId);
  ZorPayLog::LogDebugInfo(fmt::format("NotifyPayVerifySuccess {} {}", sku, transactionId));
}

void ZorPay::NotifyPayVerifyFailure(const std::string& sku, const std::string& token,
                                    const std::string& transactionId) {
  // Passes no transaction ID, so the store has to find the receipt by its token.
  if (iabCarrierClass) iabCarrierClass->Call("onPurchaseFailure", sku, token);
  ZorPayLog::LogDebugInfo(fmt::format("NotifyPayVerifyFailure {} {}", sku, transactionId));
}

void ZorPay::ConsumePurchase(const std::string& transactionId) {
  if (iabCarrierClass) iabCarrierClass->Call("consumePurchase", transactionId);
}

void ZorPay::ReverifyUnconsumedPurchase() {
  if (iabCarrierClass) iabCarrierClass->Call("reverifyUnconsumedPurchase");
}

void ZorPay::RestorePay() {
  if (iabCarrierClass) iabCarrierClass->Call("restoreVipSubscription");
}

std::string ZorPay::GetSkuPrice(const std::string& sku) {
  // Without a store the price is empty, just as for a price that is not known yet.
  return iabCarrierClass ? iabCarrierClass->Call<std::string>("getSkuPrice", sku) : std::string();
}

void ZorPay::VerifyPurchase(const std::string& receipt) {
  // Logs the product only, and does so even for a receipt too short to raise the event.
  ZorPayLog::LogDebugInfo("VerifyPurchase " + Split(receipt).front());
  Raise(PurchaseSuccessAction, receipt);
}

void ZorPay::VerifyUnconsumedPurchase(const std::string& receipt) {
  ZorPayLog::LogDebugInfo("VerifyUnconsumedPurchase " + Split(receipt).front());
  Raise(VerifyUnconsumedPurchaseAction, receipt);
}

void ZorPay::VerifyRestorePurchase(const std::string& receipt) {
  Raise(PurchaseRestoreAction, receipt);
}

void ZorPay::PaymentFailure(const std::string& code) {
  // Listeners get the code as a number, so "6" arrives as 6.
  PurchaseFailureAction(ReadCode(code));
  ZorPayLog::LogDebugInfo("PaymentFailure " + code);
}

void ZorPay::CancelPayment(const std::string& code) {
  PurchaseCancelAction(ReadCode(code));
  ZorPayLog::LogDebugInfo("CancelPayment " + code);
}

void ZorPay::RefreshPriceText(const std::string& price) {
  const std::vector<std::string> pieces = Split(price);
  // "gems@$4.99" passes "gems" and "$4.99". Text without '@' is ignored.
  if (pieces.size() >= 2) QuerySkuPriceAction(pieces[0], pieces[1]);
}

}  // namespace racer::economy
