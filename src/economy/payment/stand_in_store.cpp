/*
 * Registers handlers under the native class name that ZorPay looks up, so that the bridge's calls
 * end up here. A purchase opens the sheet, and its answer decides whether a receipt is stored and
 * which ZorPay method hears of it. Stored receipts live in the player preferences until ZorPay
 * reports success or failure by token, or consumes them by transaction ID. Until then, each
 * request to reverify reports them again.
 */
#include <boost/json.hpp>

#include "core/platform/native_class.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "core/settings/player_prefs.h"
#include "economy/payment/store_screens.h"
#include "economy/payment/zor_pay.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "engine/data/asset_json.h"
#include "engine/data/json.h"
#include "engine/math/random.h"
#include "engine/task/waits.h"

// Replaces the app store on machines without one. Answers like a store but takes no money. Its
// products are defined with the local server's goods, and that server accepts its receipts.
namespace racer::economy {
namespace {

namespace json = boost::json;
using Text = std::string;

constexpr core::DeviceKey KeptKey{"stand_in_store"};
constexpr double LateSeconds = 20;
// Result codes of the phones' billing library.
constexpr const char* Canceled = "1";
constexpr const char* Unavailable = "4";
constexpr const char* Failed = "6";

// Written as "Sku@Token@TransactionId", which ZorPay splits at '@'. No field may contain that
// character, or the pieces would shift.
struct StoreReceipt {
  Text Sku, Token, TransactionId;
  Text Write() const { return fmt::format("{}@{}@{}", Sku, Token, TransactionId); }
};
BOOST_DESCRIBE_STRUCT(StoreReceipt, (), (Sku, Token, TransactionId))
using Receipts = std::vector<StoreReceipt>;

// Receipts that are paid but not yet consumed.
Receipts GetUnconsumedReceipts() {
  Receipts kept;
  const Text text = core::CPlayerPrefs::GetString(KeptKey);
  // Empty text counts as no receipts and is not parsed.
  if (!text.empty()) engine::ReadJsonOrLog(text, kept, KeptKey.name);
  return kept;
}
void StoreReceipts(const Receipts& receipts) {
  core::CPlayerPrefs::SetString(KeptKey, engine::WriteJson(receipts));
}
template <class Condition>
void ConsumeReceipts(Condition isUsedUp) {
  Receipts kept = GetUnconsumedReceipts();
  // Saves only if something was removed, so an unknown or repeated token leaves the stored list
  // untouched.
  if (std::erase_if(kept, isUsedUp) > 0) StoreReceipts(kept);
}

// The formatted price, or empty if the product is not on sale.
Text GetSkuPrice(const Text& sku) {
  // The asset is parsed on the first call and kept for the rest of the run.
  static const json::value shelf = engine::ParseAsset("server/shop.json");
  const json::value* product = shelf.at("storePrice").as_object().if_contains(sku);
  if (!product) return {};
  const Text currency(product->at("currency").as_string()), price(product->at("price").as_string());
  // A price of 4.99 reads "$4.99" in USD and "4.99 EUR" in EUR.
  return currency == "USD" ? "$" + price : price + " " + currency;
}

// The name under which the player has seen the product in the shop.
Text GetName(const Text& sku) {
  for (const auto& [id, goods] : core::Context::Services<GoodsManager>().ViewModelDict) {
    if (goods->Sku == sku) return ShopHandler::GetTitle(*goods);
  }
  // A product that is not in the shop is shown under its ID.
  return sku;
}

// Stores the receipt before anyone is told of the sale, so a purchase whose report never arrives
// can still be delivered later.
StoreReceipt Sell(const Text& sku, const Text& orderId) {
  engine::Random& random = engine::Random::Shared();
  const auto part = [&] { return random.Range(0, std::numeric_limits<int>::max()); };
  // Each part is not negative and is padded to eight hex digits, so the token has 16: parts 255
  // and 1 give "000000ff00000001". Order "17" gets the transaction ID "GPA.17".
  const StoreReceipt receipt{sku, fmt::format("{:08x}{:08x}", part(), part()), "GPA." + orderId};
  Receipts kept = GetUnconsumedReceipts();
  kept.push_back(receipt);
  StoreReceipts(kept);
  return receipt;
}

// Takes the text by value, because the coroutine goes on after the caller's temporary is gone.
engine::Task<> ReportLate(Text receipt) {
  co_await engine::RealSeconds(LateSeconds);
  ZorPay::Instance().VerifyPurchase(receipt);
}

void OnAnswer(const Text& sku, const Text& orderId, StoreAnswer answer) {
  ZorPay& game = ZorPay::Instance();
  switch (answer) {
    case StoreAnswer::Buy:
      return game.VerifyPurchase(Sell(sku, orderId).Write());
    case StoreAnswer::BuyLate:
      // The receipt is stored at once and only the report waits.
      engine::StartTask(ReportLate(Sell(sku, orderId).Write()));
      return;
    case StoreAnswer::BuyUnseen:
      // The receipt is dropped here but stays in the preferences, where ReportKept finds it.
      Sell(sku, orderId);
      return game.PaymentFailure(Failed);
    case StoreAnswer::Fail:
      return game.PaymentFailure(Failed);
    case StoreAnswer::Cancel:
      return game.CancelPayment(Canceled);
  }
}

void MakePurchase(const Text& sku, const Text& orderId) {
  StoreSheetCtx ctx;
  ctx.Name = GetName(sku);
  ctx.Price = GetSkuPrice(sku);
  // A product without a price opens no sheet. The game gets a failure instead, so its request
  // still has an outcome.
  if (ctx.Price.empty()) return ZorPay::Instance().PaymentFailure(Unavailable);
  // Captures copies, because the sheet answers after this function has returned and its references
  // may be gone.
  ctx.OnAnswer = [sku, orderId](StoreAnswer answer) { OnAnswer(sku, orderId, answer); };
  core::Open<StoreSheetDialog>(std::move(ctx));
}

void ReportKept() {
  // Loops over a copy read beforehand, so a listener that consumes a receipt during the loop
  // changes only the stored list.
  for (const StoreReceipt& receipt : GetUnconsumedReceipts()) {
    ZorPay::Instance().VerifyUnconsumedPurchase(receipt.Write());
  }
}

// Initialising this constant does the registration, so no other code has to call it.
[[maybe_unused]] const bool isDefined = [] {
  // The names must match those that ZorPay calls. Subscriptions go through the same sheet as
  // purchases, and restoring them reports nothing.
  core::NativeClass::All()[core::Reg::GetJavaClassName("iab.IabCarrier")]
      .Add("makePurchase", &MakePurchase)
      .Add("startSubscription", &MakePurchase)
      .Add("restoreVipSubscription", [] {})
      .Add("reverifyUnconsumedPurchase", &ReportKept)
      .Add("getSkuPrice", &GetSkuPrice)
      .Add("consumePurchase",
           [](const Text& transactionId) {
             ConsumeReceipts(
                 [&](const StoreReceipt& kept) { return kept.TransactionId == transactionId; });
           })
      .Add("onPurchaseSuccess",
           [](const Text&, const Text& token, const Text&) {
             // The token alone identifies the receipt; product and transaction ID are ignored.
             ConsumeReceipts([&](const StoreReceipt& kept) { return kept.Token == token; });
           })
      // Drops the receipt, because the store refunds the player.
      .Add("onPurchaseFailure", [](const Text&, const Text& token) {
        // Takes two arguments, because NotifyPayVerifyFailure does not pass the transaction ID.
        ConsumeReceipts([&](const StoreReceipt& kept) { return kept.Token == token; });
      });
  return true;
}();

}  // namespace
}  // namespace racer::economy
