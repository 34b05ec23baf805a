#pragma once

#include <deque>

#include "core/dialog/open.h"
#include "economy/payment/payment_executor.h"
#include "engine/base/singleton.h"
#include "net/push/sent_requests.h"
#include "net/ws/pb.h"

namespace racer::core {
struct EventHomeLoadEnd;
struct EventStateReceived;
}  // namespace racer::core

namespace racer::economy {

// Connects PaymentHandler to the game: the game server creates the orders and verifies the
// receipts, and the loading panel is up while the player waits. Exists for the whole process,
// across logins.
class GamePayment : public engine::Singleton<GamePayment>, public IPaymentExecutor {
 public:
  // Called when the application starts.
  void OnInit();

  void CreateOrder(const PaymentArgs& args, std::function<void(const std::string&)> onSuccess,
                   OnFailure onFailure) override;
  void VerifyPurchase(const PaymentParams& receipt, OnVerified onSuccess,
                      OnFailure onFailure) override;
  void RequestPayFail(const std::string& orderId, std::int32_t code) override;
  void OperationTimeout(std::function<void()> retry) override;
  void ShowFailure() override;
  void ShowRefusal(const PaymentParams& receipt, bool isAwaited) override;
  bool IsRefusalShown(const std::string& transactionId) const override;
  void FireLog(const std::string& event, const std::string& log) override;
  std::string GetSkuByPlatform(const std::string& sku) const override { return sku; }
  bool IsSignedIn() const override;
  void OnHandleBegin() override;
  void OnHandleEnd() override;

  // Shows refusals that arrived while the player was busy. Called when the lobby is free.
  void ShowLateRefusals();

 private:
  friend Singleton;
  GamePayment() = default;

  // A request to the server. The server answers all requests in order, so each answer belongs to
  // the oldest request. SentRequests cannot match answers to orders: after the refusal of a
  // repeated order, it still expects an answer to this order, and would mistake the next purchase's
  // answer for it.
  template <class OnSuccess>
  struct Request {
    OnSuccess onSuccess;
    OnFailure onFailure;
    double time = 0;
    std::string transactionId;        // empty for an order
    net::SentRequests::Ticket order;  // null for a receipt
  };
  template <class OnSuccess>
  using Requests = std::deque<Request<OnSuccess>>;
  template <class OnSuccess>
  static Request<OnSuccess> TakeOldest(Requests<OnSuccess>& requests);

  void CreateOrderResp(const pb::GeneralMsgData& push);
  void VerifyPurchaseResp(const pb::GeneralMsgData& push);
  void OnConnectionLost();
  void OnHomeLoadEnd(const core::EventHomeLoadEnd&);
  void OnStateReceived(const core::EventStateReceived&);
  void CloseQuestion();

  bool isListening = false;
  bool isHeld = false;          // the loading panel is up, because the player waits
  bool isInputBlocked = false;  // the interface ignores touches, because the player waits
  int connectionNumber = 0;     // CountOpenings() at the latest request
  Requests<std::function<void(const std::string&)>> orders;
  Requests<OnVerified> verifications;
  std::vector<std::string> lateRefusals;     // transactions whose refusal is still to be shown
  engine::Ref<core::Dialog<void>> question;  // asks whether to keep waiting
};

}  // namespace racer::economy
