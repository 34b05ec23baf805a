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
// Most orders are done when the player's state shows it, which Order checks in each frame. They are
// also done once the server has answered without a refusal, because the state need not match the
// request exactly.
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
// The player is told why a request is refused. The screen only reverts what it has already shown.
//
// Silence is not a failure. After AnswerTime the player is told that there is no answer yet, and
// may leave the screen, but the order stays under way. After LongestSilence the game reconnects,
// because the server then sends its state again. That state decides: Order checks its condition,
// and Begin relies on FindAfterReconnect. An order that a complete state does not show has failed.
// If the state was incomplete, the outcome is unknown: a free order can then be repeated, while for
// a paid one the next tap offers a relaunch, which loads the complete state.
//
// Ends silently with its owner, and keeps waiting while another screen hides the one that ordered.
// If an order costs something, its manager should therefore own the AwaitedAnswer, so that a player
// who leaves the screen and comes back cannot pay twice. For orders that several screens give, use
// Orders; for a purchase whose result is shown, such as a draw, PaidOrder.
class AwaitedAnswer : public engine::Tracked {
 public:
  static constexpr float AnswerTime = 10, LongestSilence = 30;
  enum class Price { Free, Paid };

  explicit AwaitedAnswer(Price price = Price::Free) : price(price) {}

  // Returns false if an order is already under way, or if `send` returns false because nothing
  // could be sent. In the latter case the order has failed at once.
  bool Order(engine::Component& screen, std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(&screen, request, send, std::move(isDone), std::move(onEnd));
  }
  // For an order that belongs to no screen: it goes on whatever the player opens.
  bool Order(std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(nullptr, request, send, std::move(isDone), std::move(onEnd));
  }

  // Call right after sending the request. A request that is still under way fails first.
  // `onStopWaiting` is called once when the screen should stop waiting, because the answer is late
  // or will not come. It may call End to give up the request.
  void Begin(engine::Component& screen, std::string_view request,
             std::function<void()> onStopWaiting) {
    Begin(&screen, request, std::move(onStopWaiting));
    holdsScreen = true;
  }
  // Sets what looks for the result in the state that the server sends after a dropped connection.
  // `find` shows the result as the answer would have, or returns false if there is none; the
  // request has then failed if the state was complete. Called even if the screen is gone.
  void FindAfterReconnect(std::function<bool()> find) { findResult = std::move(find); }
  // For a request whose result no state shows and that the server may receive twice: `send` repeats
  // it after a dropped connection.
  void ResendAfterReconnect(std::function<bool()> send) { resend = std::move(send); }
  // Call when the answer has arrived. False if nothing was awaited.
  virtual bool End();
  bool IsUnderWay() const { return sent != nullptr; }
  // Under way and not late yet. Only for this long may a screen block the player.
  bool IsExpected() const { return IsUnderWay() && !isLate; }
  // Whether a tap must not order again, because an order is still under way. If so, tells the
  // player when the answer is late, or offers a relaunch when only that can show the outcome.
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
  double doneBy = 0;       // when an answered order counts as done in any case, in seconds
  engine::TaskId clock = 0, look = 0;
  bool isListening = false;
};

}  // namespace racer::net
