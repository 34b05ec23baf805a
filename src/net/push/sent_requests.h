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
    Acknowledged,  // received by the server, which need not answer
    Answered,
    Refused,
    Lost  // with its connection, or not sent because there was no connection
  };
  // Whether the server has certainly received the request. An answer does not prove this, because
  // it may belong to another request of the same name.
  bool HasArrived() const { return state == Acknowledged || state == Refused; }

  std::string event;
  State state = Pending;
  int ackRequest = 0;               // number of the acknowledgment request sent after it; 0 if none
  double openUntil = 0;             // until this time, an answer may belong to the request; seconds
  double doneUntil = 0;             // until this time, a refusal is no failure; see IsDone; seconds
  engine::Delegate<bool()> isDone;  // set by the AwaitedAnswer that owns the request
  engine::Event<const SentRequest&> followers;
};

// Finds out which request an answer belongs to, because answers and refusals only name the event of
// their request. Callers follow a request with a ticket. While they keep the ticket, they are
// notified whenever SentRequest::state changes.
//
// An answer belongs to the oldest request of its name that is still pending on the current
// connection. A refusal skips requests whose result the player's state already shows. If no such
// request is left, the answer or refusal belongs to the last request of its name that was
// acknowledged or answered in the last few seconds.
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
  // For AwaitedAnswer. Follows the latest request of that name that no other AwaitedAnswer follows.
  Ticket Order(std::string_view event, Follower follower, engine::Delegate<bool()> isDone);
  // Stops waiting for the request. An answer that arrives within half a second still belongs to it.
  void Leave(Ticket& ticket);
  // Whether the player's state that the server sent on connecting may be older than the request.
  static bool IsStateOlderThan(const Ticket& ticket);

  // Called by PushMsgController for each push; `handle` calls the push's handler.
  void Answer(std::string_view event, bool isRefused, const std::function<void()>& handle);
  // Whether the player has received the results of all recent orders of that name. If so, a refusal
  // is no failure, because the player has only ordered something twice. For example, they claim the
  // gift of one mail, and then the gifts of all mails.
  bool IsDone(std::string_view event) const;
  // Returns the request that the current push answers, or null. For handlers of pushes. If the
  // message says which request it answers, its handler corrects the match with SetAnswered.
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
