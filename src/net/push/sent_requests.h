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
    Acknowledged,  // acknowledged by the server, which need not answer
    Answered,
    Refused,
    Lost  // with its connection, or not sent because there was none
  };
  // Whether it has certainly arrived. An answer is no proof, because it may be for another request.
  bool HasArrived() const { return state == Acknowledged || state == Refused; }

  std::string event;
  State state = Pending;
  int question = 0;      // the question whose answer acknowledges it; 0 if none was asked
  double openUntil = 0;  // in seconds; until then an answer is still matched to it
  double doneUntil = 0;  // in seconds; until then it counts as done, whatever is answered
  engine::Delegate<bool()> isDone;  // set by the AwaitedAnswer that owns the request
  engine::Event<const SentRequest&> followers;
};

// Matches answers to requests. An answer or refusal names only the event, not the request. This
// list of all sent requests, oldest first, decides which one it belongs to:
//
//   An answer belongs to the oldest request of its name that is still on its way over the current
//   connection. A refusal skips requests that are already done, because servers need not answer
//   those. An answer or refusal that finds no such request belongs to the last one for some
//   seconds.
//
// A caller that follows its request is notified when the state changes, for as long as it keeps the
// ticket.
class SentRequests : public engine::Singleton<SentRequests>, public engine::Tracked {
 public:
  using Ticket = std::shared_ptr<const SentRequest>;
  using Follower = engine::Delegate<void(const SentRequest&)>;

  // Called by WsClient for each request, even if it could not be sent.
  void Note(std::string_view event, bool isSent);

  // Follows the request that was sent last.
  Ticket Follow(Follower follower = {});
  // Like Follow, but also asks the server to acknowledge the request, which it need not answer.
  Ticket FollowUntilAcknowledged(Follower follower = {});
  // Claims the last request of that name that no AwaitedAnswer owns yet, and follows it.
  Ticket Order(std::string_view event, Follower follower, engine::Delegate<bool()> isDone);
  // Stops waiting. For half a second, an answer still belongs to this request.
  void Leave(Ticket& ticket);
  // Whether the state that the server sent on connecting may not reflect the request yet.
  static bool IsStateOlderThan(const Ticket& ticket);

  // Called by PushMsgController for each push; `handle` calls the push's handler.
  void Answer(std::string_view event, bool isRefused, const std::function<void()>& handle);
  // Whether the state shows that all recent orders of that name are done. A refusal is then not a
  // failure: something was ordered twice, such as the gift of one mail and those of all mails.
  bool IsDone(std::string_view event) const;
  // For the handler of a push: the request that the push answers, if any. A handler that knows
  // better, because the message identifies its request, corrects it with SetAnswered.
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
