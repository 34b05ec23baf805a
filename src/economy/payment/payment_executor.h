#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::economy {

// What the player wants to buy in the app store.
struct PaymentArgs {
  std::string Sku;  // product ID in the app store
  std::int32_t GoodsId = 0;
  std::string Ext;
  std::vector<std::int32_t> Values;
};
BOOST_DESCRIBE_STRUCT(PaymentArgs, (), (Sku, GoodsId, Ext, Values))

// Normal: just bought or restored. ReVerify: paid earlier but never delivered.
enum class PayType { Normal = 1, ReVerify = 2 };

// A receipt from the store. Never log its token.
struct PaymentParams {
  economy::PayType PayType = PayType::Normal;
  std::int32_t GoodsId = 0;  // 0 for receipts of earlier purchases
  std::string Sku, Token, TransactionId;
};

struct PaySettings {
  float timeout = 12;  // seconds to wait for an answer from the server
};

// What PaymentHandler needs from the game. A request calls at most one of its callbacks, once, and
// none if the answer is lost.
class IPaymentExecutor {
 public:
  using OnFailure = std::function<void(std::int32_t code)>;
  // If `isSure` is false, the answer may be about another receipt.
  using OnVerified = std::function<void(bool isSure)>;

  virtual ~IPaymentExecutor() = default;
  virtual void CreateOrder(const PaymentArgs& args,
                           std::function<void(const std::string& orderId)> onSuccess,
                           OnFailure onFailure) = 0;
  virtual void VerifyPurchase(const PaymentParams& receipt, OnVerified onSuccess,
                              OnFailure onFailure) = 0;
  // Reports that the store did not sell what was ordered.
  virtual void RequestPayFail(const std::string& orderId, std::int32_t code) = 0;
  // Called when no answer came in time. `retry` sends the request again.
  virtual void OperationTimeout(std::function<void()> retry) = 0;
  // Tells the player that the purchase failed without a charge and that they may try again. Not
  // called if the player canceled.
  virtual void ShowFailure() = 0;
  // Tells the player that the server refused to deliver a paid purchase. Shown once, however often
  // the store reports the receipt: at once if the player is waiting, otherwise when the lobby is
  // free.
  virtual void ShowRefusal(const PaymentParams& receipt, bool isAwaited) = 0;
  virtual bool IsRefusalShown(const std::string& transactionId) const = 0;
  virtual void FireLog(const std::string& event, const std::string& log) = 0;
  virtual std::string GetSkuByPlatform(const std::string& sku) const = 0;
  // Whether a player is signed in who can receive purchases.
  virtual bool IsSignedIn() const = 0;
  // Called when the player starts and stops waiting. OnHandleBegin() may be called repeatedly.
  virtual void OnHandleBegin() = 0;
  virtual void OnHandleEnd() = 0;
};

}  // namespace racer::economy
