#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/base/singleton.h"

namespace racer::net {

// A request that was sent over the main socket.
struct SentRequest {
  enum State {
    Pending,
    Acknowledged,  // the server has received it, but may never answer
    Answered,
    Refused,
    Lost  // with its connection, or not sent because there was no connection
  };
  // Whether the server has certainly received the request. An answer does not prove this, because
  // it may belong to another request with this event.
  bool HasArrived() const { return state == Acknowledged || state == Refused; }

  std::string event;
  State state = Pending;
  int ackRequest = 0;               // number of the acknowledgment request sent after it; 0 if none
  double openUntil = 0;             // until this time, the server may still answer it; seconds
  double doneUntil = 0;             // until this time, SentRequests::IsDone counts it; seconds
  engine::Delegate<bool()> isDone;  // set by the AwaitedAnswer that follows the request
  engine::Event<const SentRequest&> followers;
};

// Matches answers with requests. An answer only names the event of its request, and several
// requests may have this event.
//
// An answer belongs to the oldest request with its event that is still pending on the current
// connection. A refusal skips requests whose result the player's state already shows. If no pending
// request is left, the answer or refusal belongs to the last one that was acknowledged or answered
// in the last few seconds.
//
// To follow a request, keep its Ticket. The Follower is called whenever SentRequest::state changes.
class SentRequests : public engine::Singleton<SentRequests>, public engine::Tracked {
 public:
  using Ticket = std::shared_ptr<const SentRequest>;
  using Follower = engine::Delegate<void(const SentRequest&)>;

  // Called by WsClient for each request, even if it could not be sent.
  void Note(std::string_view event, bool isSent);

  // Follows the request that was sent last.
  Ticket Follow(Follower follower = {});
  // Like Follow, but also asks the server to acknowledge the request. For requests that the server
  // need not answer.
  Ticket FollowUntilAcknowledged(Follower follower = {});
  // For AwaitedAnswer. Follows the latest request with this event that no other AwaitedAnswer
  // follows.
  Ticket Order(std::string_view event, Follower follower, engine::Delegate<bool()> isDone);
  // Stops following the request. An answer that arrives within half a second still belongs to it.
  void Leave(Ticket& ticket);
  // The server sends the player's state on each new connection. Returns whether the last state may
  // lack the result of the request.
  static bool IsStateOlderThan(const Ticket& ticket);

  // Called by PushMsgController for each push; `handle` calls the push's handler.
  void Answer(std::string_view event, bool isRefused, const std::function<void()>& handle);
  // Whether the player has received the results of all recent orders with this event. A refusal
  // then only means that they have ordered something twice, and is not shown. For example, they
  // claim the gift of one mail, and then the gifts of all mails.
  bool IsDone(std::string_view event) const;
  // For handlers of pushes. Returns the request that the current push answers, or null. If the
  // message itself identifies the request, its handler must pass this request to SetAnswered.
  const Ticket& GetAnswered() const { return answered; }
  void SetAnswered(const Ticket& ticket) { answered = ticket; }

 private:
  friend Singleton;
  using Request = std::shared_ptr<SentRequest>;

  SentRequests();
  Request Add(std::string_view event);
  Request FindAnswered(std::string_view event, bool isRefused) const;
  static void SetState(const Request& request, SentRequest::State state);
  void OnAcknowledged(int first, int last);
  void OnConnectionLost();

  std::vector<Request> requests{std::make_shared<SentRequest>()};  // never empty
  Ticket answered;
};

}  // namespace racer::net
