#pragma once

#include <functional>
#include <string>

#include "core/events/launch_events.h"
#include "engine/task/task.h"
#include "net/push/sent_requests.h"

namespace racer::net {

// An order that a screen has given to the server, which promises news of it, from the tap to its
// one outcome, of which the player hears. While it is under way, a second tap orders nothing, and
// no button needs a lock. What the server need not answer is no order: sure_requests.h.
//
// Most orders are done when the state says so, for which Order looks in each frame. They also are
// when the server has answered them without a refusal: what it then tells need not be what was
// wanted, letter by letter.
//
//   saving.Order(
//       *this, WsClientEvents::GroupInfoSet, [&] { return clans.SetCard(card); },
//       [card] { return GetClan().Bears(card); },
//       [this](bool isDone) { if (isDone) Close(); });
//
// Where the answer brings something to show, the screen's own handler takes it:
//
//   awaited.Begin(*this, WsClientEvents::AthUpAttrReq, [this] { lockMask->SetActive(false); });
//   …
//   if (awaited.End()) Show(result);
//
// A refusal tells by itself why it has failed; the screen only takes back what it has shown.
//
// Silence is no failure. After AnswerTime the player hears that there is no answer yet, and no
// screen holds him any longer, but the order stays under way. After LongestSilence the game has the
// server tell its state anew, as after a lost connection, which may have swallowed the answer. That
// state decides: Order looks there, too, and Begin is followed by FindWhenLost. Only when the
// server has told all that it knows, what is not there has failed. Else nobody knows. What was free
// may then be ordered again. What is paid may not: the next tap offers a new launch, which brings
// all.
//
// Ends silently with its owner, and waits on while another screen hides the one that ordered. What
// costs something is therefore awaited by its manager: who leaves the screen and comes back must
// not pay twice. So is what several screens order: orders.h. What a player has paid for and would
// like to see is a PaidOrder: paid_order.h.
class AwaitedAnswer : public engine::Tracked {
 public:
  static constexpr float AnswerTime = 10, LongestSilence = 30;
  enum class Price { Free, Paid };

  explicit AwaitedAnswer(Price price = Price::Free) : price(price) {}

  // send gives false when nothing could be sent: then it has failed at once. False also when one is
  // under way already.
  bool Order(engine::Component& screen, std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(&screen, request, send, std::move(isDone), std::move(onEnd));
  }
  // Of no screen: it goes on whatever the player looks at.
  bool Order(std::string_view request, const std::function<bool()>& send,
             std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {}) {
    return Order(nullptr, request, send, std::move(isDone), std::move(onEnd));
  }

  // The request must have gone out. One that is under way already fails first. letGo is called once
  // when the screen has waited in vain: the answer is late, or there will be none. It may give up
  // waiting with End.
  void Begin(engine::Component& screen, std::string_view request, std::function<void()> letGo) {
    Begin(&screen, request, std::move(letGo));
    holdsScreen = true;
  }
  // It shows what was asked for, as the answer would have, or gives false: then the request has
  // failed, if the server has told all that it knows. Called when it has told its state after a
  // lost connection, also when the screen is gone.
  void FindWhenLost(std::function<bool()> find) { findLost = std::move(find); }
  // The state that is told anew says nothing of it, and the server may hear it twice: after a lost
  // connection it is sent once more.
  void SendAgainWhenLost(std::function<bool()> send) { sendAgain = std::move(send); }
  // The answer is here. False when nothing was awaited.
  virtual bool End();
  bool IsUnderWay() const { return sent != nullptr; }
  // Under way, and not late yet: so long a screen may hold the player.
  bool IsExpected() const { return IsUnderWay() && !isLate; }
  // For a tap that would order once more: true when it must not. If the answer is late, the player
  // hears so; if it will never come, he may launch the game anew.
  bool HoldsBack() const;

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
  void OnStateTold(const core::EventStateTold& state);

  const Price price;
  engine::Ref<engine::Component> asking;
  bool isOfScreen = true;
  SentRequests::Ticket sent;
  std::function<void()> onFailure;
  std::function<bool()> isDone, findLost, sendAgain;
  bool holdsScreen = false;
  bool isLate = false;
  bool isUnknown = false;  // the state that was told anew does not say
  double newsBy = 0;       // when an order that was answered is done in any case, in seconds
  engine::TaskId clock = 0, look = 0;
  bool isListening = false;
};

}  // namespace racer::net
