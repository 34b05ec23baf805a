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
// Use Order if the server pushes the result as a part of the player's state:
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
// If there is no answer after AnswerTime, the player is told so and may leave the screen. After
// LongestSilence, the game reconnects. The server then sends the player's state again, which shows
// whether the request has succeeded.
//
// Destroying an AwaitedAnswer stops it without callbacks. If a request costs something, let the
// manager own the AwaitedAnswer. Otherwise, a player who leaves the screen and returns could pay
// twice.
//
// src/net/README.md says when to use Orders, PaidOrder or ReliableRequests instead.
class AwaitedAnswer : public engine::Tracked {
 public:
  static constexpr float AnswerTime = 10, LongestSilence = 30;  // seconds since the request
  // After a reconnect, the server may send only a part of the player's state, which may not show
  // the outcome. The player can then repeat a free request. After a paid request, the next tap
  // offers to relaunch the game, because the server then sends the complete state.
  enum class Price { Free, Paid };

  explicit AwaitedAnswer(Price price = Price::Free) : price(price) {}

  // Sends an order with `send`, and calls `onEnd` when the order is done or has failed. It is done
  // when `isDone` returns true. It also counts as done shortly after the server has accepted it,
  // because `isDone` may never return true if the result differs from the request.
  //
  // Returns false if an earlier order is still under way; `onEnd` is then not called. If `send`
  // returns false, calls `onEnd`, shows the player a message and returns false, too.
  bool Order(engine::Component& screen, std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(&screen, request, send, std::move(isDone), std::move(onEnd));
  }
  // Sends an order that belongs to no screen. `onEnd` is called whichever screen is open.
  bool Order(std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(nullptr, request, send, std::move(isDone), std::move(onEnd));
  }

  // Call right after sending the request. An earlier request that is still under way counts as
  // failed. `onStopWaiting` is called once if the answer is late or will not come. It must unlock
  // the screen, and may call End to give up the request.
  void Begin(engine::Component& screen, std::string_view request,
             std::function<void()> onStopWaiting) {
    Begin(&screen, request, std::move(onStopWaiting));
    isScreenWaiting = true;
  }
  // `find` is called when the server has sent the player's state after a reconnect, even if the
  // screen is gone. If the state contains the result, `find` must show it and return true.
  void FindAfterReconnect(std::function<bool()> find) { findResult = std::move(find); }
  // `send` is called after a reconnect, and must repeat the request. The server may then receive it
  // twice, so use this only if the player's state never shows the result.
  void ResendAfterReconnect(std::function<bool()> send) { resend = std::move(send); }
  // Call when the answer has arrived. Returns false if no request was under way.
  virtual bool End();
  bool IsUnderWay() const { return sent != nullptr; }
  // Whether a request is under way and its answer is not late yet. A screen may only make the
  // player wait while this is true.
  bool IsExpected() const { return IsUnderWay() && !isLate; }
  // Call before sending a request. Returns true if an earlier one is still under way; then send
  // nothing. Tells the player if its answer is late, or offers a relaunch if only that can show the
  // outcome.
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
