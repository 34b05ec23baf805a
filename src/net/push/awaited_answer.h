#pragma once

#include <functional>
#include <string>

#include "core/events/launch_events.h"
#include "engine/task/task.h"
#include "net/push/sent_requests.h"

namespace racer::net {

// Follows a request of the player until its outcome is known, and tells the player if it fails.
// While a request is under way, a second tap sends nothing, so buttons need no lock.
//
// Use Order if the player's state, which the server stores and pushes, shows the result. The order
// is done once `isDone` returns true. It also counts as done shortly after the server has answered
// without refusing it, because the result may differ from the request.
//
//   saving.Order(
//       *this, WsClientEvents::GroupInfoSet, [&] { return clans.SetCard(card); },
//       [card] { return GetClan().Bears(card); },
//       [this](bool isDone) { if (isDone) Close(); });
//
// Use Begin if the screen shows the answer itself, and call End in the handler of the answer:
//
//   awaited.Begin(*this, WsClientEvents::AthUpAttrReq, [this] { lockMask->SetActive(false); });
//   …
//   if (awaited.End()) Show(result);
//
// If the server refuses a request, the player is told why. The screen only reverts what it has
// already shown.
//
// If there is no answer after AnswerTime, the player is told so and may leave the screen. The
// request stays under way. After LongestSilence, the game reconnects, because the server then sends
// the player's state again. If this state shows the result, the request has succeeded. If it does
// not, the request has failed.
//
// The server may also send only a part of the state. The outcome then stays unknown. The player can
// repeat a free request. After a paid request, the next tap offers a relaunch, which loads the
// complete state.
//
// An AwaitedAnswer keeps waiting while another screen covers the sender. It stops without callbacks
// when it is destroyed. If a request costs something, let the manager own the AwaitedAnswer.
// Otherwise a player who leaves the screen and returns could pay twice.
//
// Use Orders if several screens send the same order, PaidOrder for a purchase whose result is
// shown, such as a draw, and ReliableRequests if the server need not answer.
class AwaitedAnswer : public engine::Tracked {
 public:
  static constexpr float AnswerTime = 10, LongestSilence = 30;  // seconds since the request
  enum class Price { Free, Paid };

  explicit AwaitedAnswer(Price price = Price::Free) : price(price) {}

  // Sends an order with `send`. Calls `onEnd` once when the order is done or has failed. Returns
  // false if an earlier order is still under way, or if `send` returns false because nothing could
  // be sent. In the second case, `onEnd` has been called, and the player has been told.
  bool Order(engine::Component& screen, std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(&screen, request, send, std::move(isDone), std::move(onEnd));
  }
  // Sends an order that belongs to no screen. `onEnd` is called whichever screen is open.
  bool Order(std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(nullptr, request, send, std::move(isDone), std::move(onEnd));
  }

  // Call right after sending the request. An earlier request that is still under way fails.
  // `onStopWaiting` is called once if the answer is late or will not come, so that the screen stops
  // waiting. It may call End to give up the request.
  void Begin(engine::Component& screen, std::string_view request,
             std::function<void()> onStopWaiting) {
    Begin(&screen, request, std::move(onStopWaiting));
    isScreenWaiting = true;
  }
  // Sets a function that looks for the result in the player's state. It is called after a
  // reconnect, once the server has sent the state, even if the screen is gone. If it finds the
  // result, it must show it and return true. If it returns false although the state is complete,
  // the request has failed.
  void FindAfterReconnect(std::function<bool()> find) { findResult = std::move(find); }
  // Sets a function that repeats the request after a reconnect. Use it only for requests whose
  // result the player's state never shows. The server may then receive the request twice.
  void ResendAfterReconnect(std::function<bool()> send) { resend = std::move(send); }
  // Call when the answer has arrived. Returns false if no request was under way.
  virtual bool End();
  bool IsUnderWay() const { return sent != nullptr; }
  // Whether a request is under way and its answer is not late yet. A screen may only make the
  // player wait while this is true.
  bool IsExpected() const { return IsUnderWay() && !isLate; }
  // Returns whether a request is under way. A tap must then not send another one. If the answer is
  // late, tells the player so. If only a relaunch can show the outcome, offers one.
  bool WarnIfUnderWay() const;

 private:
  bool Order(engine::Component* screen, std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd);
  void Begin(engine::Component* screen, std::string_view request, std::function<void()> onFailure);
  static engine::Task<> EndOnceDone(engine::Ref<AwaitedAnswer> answer);
  static engine::Task<> WatchSilence(engine::Ref<AwaitedAnswer> answer);
  static engine::Task<> WaitWhileConnected(engine::Ref<AwaitedAnswer> answer, float seconds);
  void FollowNewest(std::string_view request);
  void RestartSilence();
  bool IsSenderAlive() const { return !hasSender || sender; }
  bool IsLost() const { return sent && sent->state == SentRequest::Lost; }
  bool IsDone() const;
  bool IsSenderShown() const { return !sender || sender->IsActiveAndEnabled(); }
  void OnLate();
  void Conclude(bool isStateComplete);
  void Fail();
  void OnSent(const SentRequest& request);
  void OnStateReceived(const core::EventStateReceived& state);

  const Price price;
  engine::Ref<engine::Component> sender;
  bool hasSender = true;
  SentRequests::Ticket sent;
  std::function<void()> onFailure;
  std::function<bool()> isDone, findResult, resend;
  bool isScreenWaiting = false;
  bool isLate = false;
  bool isUnknown = false;  // the player's state after a reconnect did not show the outcome
  double doneBy = 0;       // from this time on, an answered order counts as done; seconds
  engine::TaskId silence = 0, ending = 0;
  bool isListening = false;
};

}  // namespace racer::net
