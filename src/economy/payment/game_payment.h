#pragma once

#include <deque>

#include "core/dialog/open.h"
#include "economy/payment/payment_executor.h"
#include "engine/base/singleton.h"
#include "net/ws/pb.h"

namespace racer::core {
struct EventHomeLoadEnd;
struct EventStateTold;
}  // namespace racer::core

namespace racer::economy {

// Purchases as this game makes them: its own server takes the orders and looks at the receipts, and
// the player waits behind the loading picture. Works for the whole process, whoever is signed in.
class GamePayment : public engine::Singleton<GamePayment>, public IPaymentExecutor {
 public:
  // When the application starts.
  void OnInit();

  void CreateOrder(const PaymentArgs& args, std::function<void(const std::string&)> onSuccess,
                   OnFailure onFailure) override;
  void VerifyPurchase(const PaymentParams& receipt, OnVerified onSuccess,
                      OnFailure onFailure) override;
  void RequestPayFail(const std::string& orderId, std::int32_t code) override;
  void OperationTimeout(std::function<void()> retry) override;
  void TellFailure() override;
  void TellRefusal(const PaymentParams& receipt, bool isAwaited) override;
  bool IsRefusalTold(const std::string& transactionId) const override;
  void FireLog(const std::string& event, const std::string& log) override;
  std::string GetSkuByPlatform(const std::string& sku) const override { return sku; }
  bool IsSignedIn() const override;
  void OnHandleBegin() override;
  void OnHandleEnd() override;

  // Those that came while the player did something else, once the lobby stands free.
  void TellLateRefusals();

 private:
  friend Singleton;
  GamePayment() = default;

  // Answers come in the order of the requests, and say nothing else about them.
  template <class OnSuccess>
  struct Request {
    OnSuccess onSuccess;
    OnFailure onFailure;
    double time = 0;
    std::string transactionId;  // of a receipt
  };
  template <class OnSuccess>
  using Requests = std::deque<Request<OnSuccess>>;
  template <class OnSuccess>
  static Request<OnSuccess> TakeOldest(Requests<OnSuccess>& requests);

  void CreateOrderResp(const pb::GeneralMsgData& record);
  void VerifyPurchaseResp(const pb::GeneralMsgData& record);
  void OnLineLost();
  void OnHomeLoadEnd(const core::EventHomeLoadEnd&);
  void OnStateTold(const core::EventStateTold&);
  void CloseQuestion();

  bool isListening = false;
  bool isHeld = false, isInputBlocked = false;  // while the player waits
  int line = 0;                                 // on which the latest request went out
  Requests<std::function<void(const std::string&)>> orders;
  Requests<OnVerified> verifications;
  std::vector<std::string> lateRefusals;     // transactions that the player has not heard of yet
  engine::Ref<core::Dialog<void>> question;  // whether to wait on
};

}  // namespace racer::economy
