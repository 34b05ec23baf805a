#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/base/singleton.h"

namespace racer::net {

// A request that was sent over the main socket, and its state.
struct SentRequest {
  enum State {
    Pending,
    Acknowledged,  // received by the server, which need not answer
    Answered,
    Refused,
    Lost  // with its connection, or not sent because there was no connection
  };
  // Whether the server has certainly received the request. An answer is no proof, because it may
  // belong to another request.
  bool HasArrived() const { return state == Acknowledged || state == Refused; }

  std::string event;
  State state = Pending;
  int question = 0;                 // number of the acknowledgment request sent after it; 0 if none
  double openUntil = 0;             // in seconds; until then an answer may still belong to it
  double doneUntil = 0;             // in seconds; until then it counts as done, even if refused
  engine::Delegate<bool()> isDone;  // set by the AwaitedAnswer that owns the request
  engine::Event<const SentRequest&> followers;
};

// Matches answers to requests. An answer or refusal names only the event, not the request. This
// list of all sent requests, oldest first, decides which request it belongs to:
//
//   An answer belongs to the oldest request of its name that is still pending on the current
//   connection. A refusal skips requests whose result the state already shows, because servers need
//   not answer them. If no request is left, the answer or refusal belongs to the last request of
//   its name that was acknowledged or answered in the last few seconds.
//
// A caller that follows its request is notified when SentRequest::state changes, for as long as the
// caller keeps the ticket.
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
  // Claims the last request of that name that no AwaitedAnswer owns yet, and follows it.
  Ticket Order(std::string_view event, Follower follower, engine::Delegate<bool()> isDone);
  // Stops waiting for the request. An answer that arrives within half a second still belongs to it.
  void Leave(Ticket& ticket);
  // Whether the server may have sent its state, on connecting, before it received the request.
  static bool IsStateOlderThan(const Ticket& ticket);

  // Called by PushMsgController for each push; `handle` calls the push's handler.
  void Answer(std::string_view event, bool isRefused, const std::function<void()>& handle);
  // Whether the state shows that all recent orders of that name are done. A refusal is then not a
  // failure, because the player ordered the same thing twice, such as the gift of one mail and then
  // the gifts of all mails.
  bool IsDone(std::string_view event) const;
  // Returns the request that the current push answers, or null. Called by the handlers of pushes.
  // If the message itself identifies its request, the handler corrects the match with SetAnswered.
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
