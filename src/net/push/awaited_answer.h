#pragma once

#include <functional>
#include <string>

#include "core/events/launch_events.h"
#include "engine/task/task.h"
#include "net/push/sent_requests.h"

namespace racer::net {

// Follows a request of the player from the tap to its outcome, and tells the player if it fails.
// While it is under way, a second tap sends nothing, so no button needs a lock. For requests that
// the server need not answer, use ReliableRequests.
//
// An order is done when the player's state shows its result, which Order checks in each frame. It
// is also done once the server has answered without a refusal, because the result may differ from
// the request.
//
//   saving.Order(
//       *this, WsClientEvents::GroupInfoSet, [&] { return clans.SetCard(card); },
//       [card] { return GetClan().Bears(card); },
//       [this](bool isDone) { if (isDone) Close(); });
//
// If the screen shows the answer itself, call Begin, and End in the handler of the answer:
//
//   awaited.Begin(*this, WsClientEvents::AthUpAttrReq, [this] { lockMask->SetActive(false); });
//   …
//   if (awaited.End()) Show(result);
//
// If the server refuses a request, the player is told why. The screen only has to revert what it
// has already shown.
//
// Silence is not a failure. After AnswerTime the player is told that there is no answer yet, and
// may leave the screen, but the order stays under way. After LongestSilence the game reconnects,
// because the server then sends its state again. That state decides: Order checks `isDone` again,
// and Begin relies on the function set with FindAfterReconnect. If the state is complete and does
// not show the result, the order has failed. If the state is incomplete, the outcome is unknown. A
// free order can then be repeated. After a paid order, the next tap offers a relaunch, which loads
// the complete state.
//
// Stops without callbacks when its owner is destroyed. Keeps waiting while another screen hides the
// screen that sent the order. If an order costs something, its manager should therefore own the
// AwaitedAnswer, so that a player who leaves the screen and comes back cannot pay twice. For orders
// that several screens send, use Orders. For a purchase whose result is shown, such as a draw, use
// PaidOrder.
class AwaitedAnswer : public engine::Tracked {
 public:
  static constexpr float AnswerTime = 10, LongestSilence = 30;
  enum class Price { Free, Paid };

  explicit AwaitedAnswer(Price price = Price::Free) : price(price) {}

  // Returns false if an order is already under way, or if `send` returns false because nothing
  // could be sent. In the second case the order has failed: `onEnd` has been called, and the player
  // has been told.
  bool Order(engine::Component& screen, std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(&screen, request, send, std::move(isDone), std::move(onEnd));
  }
  // For an order that belongs to no screen. It continues whichever screen is open.
  bool Order(std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(nullptr, request, send, std::move(isDone), std::move(onEnd));
  }

  // Call right after sending the request. If an earlier request is still under way, it fails first.
  // `onStopWaiting` is called once when the screen should stop waiting, because the answer is late
  // or will not come. It may call End to give up the request.
  void Begin(engine::Component& screen, std::string_view request,
             std::function<void()> onStopWaiting) {
    Begin(&screen, request, std::move(onStopWaiting));
    holdsScreen = true;
  }
  // `find` is called after a reconnect, when the server has sent its state, even if the screen is
  // gone. If the state contains the result, `find` must show it and return true. If it returns
  // false and the state was complete, the request has failed.
  void FindAfterReconnect(std::function<bool()> find) { findResult = std::move(find); }
  // `send` is called after a reconnect to repeat the request. Use it if the state never shows the
  // result and the server may receive the request twice.
  void ResendAfterReconnect(std::function<bool()> send) { resend = std::move(send); }
  // Call when the answer has arrived. Returns false if no request was under way.
  virtual bool End();
  bool IsUnderWay() const { return sent != nullptr; }
  // Whether a request is under way and its answer is not late yet. A screen may block the player
  // only while this is true.
  bool IsExpected() const { return IsUnderWay() && !isLate; }
  // Returns true if an order is still under way, so that a tap must not send another order. Also
  // tells the player if the answer is late, or offers a relaunch if only that can show the outcome.
  bool IsBlocked() const;

 private:
  bool Order(engine::Component* screen, std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd);
  void Begin(engine::Component* screen, std::string_view request, std::function<void()> onFailure);
  static engine::Task<> LookFor(engine::Ref<AwaitedAnswer> answer);
  static engine::Task<> Follow(engine::Ref<AwaitedAnswer> answer);
  static engine::Task<> Pass(engine::Ref<AwaitedAnswer> answer, float seconds);
  void Await(std::string_view request);
  void StartClock();
  bool IsWanted() const { return !isOfScreen || asking; }
  bool IsLost() const { return sent && sent->state == SentRequest::Lost; }
  bool IsDone() const;
  bool IsShown() const { return !asking || asking->IsActiveAndEnabled(); }
  void OnLate();
  void Find(bool isSure);
  void Fail();
  void OnSent(const SentRequest& request);
  void OnStateReceived(const core::EventStateReceived& state);

  const Price price;
  engine::Ref<engine::Component> asking;
  bool isOfScreen = true;
  SentRequests::Ticket sent;
  std::function<void()> onFailure;
  std::function<bool()> isDone, findResult, resend;
  bool holdsScreen = false;
  bool isLate = false;
  bool isUnknown = false;  // the state sent after a reconnect did not show the outcome
  double doneBy = 0;       // when an answered order is done even if isDone() is false; seconds
  engine::TaskId clock = 0, look = 0;
  bool isListening = false;
};

}  // namespace racer::net
