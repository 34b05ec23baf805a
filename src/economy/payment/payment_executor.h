#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::economy {

// What the player wants to buy in the phone's store.
struct PaymentArgs {
  std::string Sku;  // the store's product
  std::int32_t GoodsId = 0;
  std::string Ext;
  std::vector<std::int32_t> Values;
};
BOOST_DESCRIBE_STRUCT(PaymentArgs, (), (Sku, GoodsId, Ext, Values))

// Just bought or restored, or paid some time ago and never handed out.
enum class PayType { Normal = 1, ReVerify = 2 };

// A receipt of the store. Never log its token.
struct PaymentParams {
  economy::PayType PayType = PayType::Normal;
  std::int32_t GoodsId = 0;  // 0 for receipts of earlier purchases
  std::string Sku, Token, TransactionId;
};

struct PaySettings {
  float timeout = 12;  // seconds for an answer of the server
};

// What the payment asks of the game. Each action runs at most once; neither does when the answer is
// lost.
class IPaymentExecutor {
 public:
  using OnFailure = std::function<void(std::int32_t code)>;
  // Not sure: the answer may be about another receipt.
  using OnVerified = std::function<void(bool isSure)>;

  virtual ~IPaymentExecutor() = default;
  virtual void CreateOrder(const PaymentArgs& args,
                           std::function<void(const std::string& orderId)> onSuccess,
                           OnFailure onFailure) = 0;
  virtual void VerifyPurchase(const PaymentParams& receipt, OnVerified onSuccess,
                              OnFailure onFailure) = 0;
  // The store did not sell what was ordered.
  virtual void RequestPayFail(const std::string& orderId, std::int32_t code) = 0;
  // There was no answer in time; `retry` asks again.
  virtual void OperationTimeout(std::function<void()> retry) = 0;
  // Nothing was sold or paid, though the player has not given it up: he may try again.
  virtual void TellFailure() = 0;
  // The server does not hand out what was paid. The player hears it once, however often the store
  // reports the receipt: now when he waits for it, else when he is at rest.
  virtual void TellRefusal(const PaymentParams& receipt, bool isAwaited) = 0;
  virtual bool IsRefusalTold(const std::string& transactionId) const = 0;
  virtual void FireLog(const std::string& event, const std::string& log) = 0;
  virtual std::string GetSkuByPlatform(const std::string& sku) const = 0;
  // Whether there is a player whom receipts belong to.
  virtual bool IsSignedIn() const = 0;
  // From the first to the last the player waits.
  virtual void OnHandleBegin() = 0;
  virtual void OnHandleEnd() = 0;
};

}  // namespace racer::economy
