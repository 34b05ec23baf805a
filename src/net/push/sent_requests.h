#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/base/singleton.h"

namespace racer::net {

// A request of the main socket, and how it stands.
struct SentRequest {
  enum State {
    OnItsWay,
    Heard,  // surely, by a server that need not answer it
    Answered,
    Refused,
    Lost  // with the connection, or there was none
  };
  // Surely, whatever may still become of it.
  bool HasArrived() const { return state == Heard || state == Refused; }

  std::string event;
  State state = OnItsWay;
  int question = 0;      // whose answer shows that the server has heard it; 0: none was asked
  double openUntil = 0;  // in seconds: an answer may still come, though nobody waits for it
  double doneUntil = 0;  // in seconds: the state has shown it, whatever is still said of it
  engine::Delegate<bool()> isDone;  // of an AwaitedAnswer, which has the request for itself
  engine::Event<const SentRequest&> followers;
};

// Whose is an answer? Answers and refusals name no request, only its event. This list of what has
// gone out, in that order, decides it for everybody:
//
//   An answer is that of the oldest request of its name that is on its way over the line that
//   stands. A refusal passes over those that are done: servers need not answer them. When there is
//   none, it still takes back the last one, for some seconds.
//
// Whoever has just sent something follows it to hear what becomes of it: he is told when its state
// changes, as long as he keeps the ticket.
class SentRequests : public engine::Singleton<SentRequests>, public engine::Tracked {
 public:
  using Ticket = std::shared_ptr<const SentRequest>;
  using Follower = engine::Delegate<void(const SentRequest&)>;

  // WsClient tells each request, also one that can't go out.
  void Note(std::string_view event, bool isSent);

  // What has just been sent.
  Ticket Follow(Follower follower = {});
  // The same, of what the server need not answer: it is asked whether it has heard it.
  Ticket FollowUntilHeard(Follower follower = {});
  // The last one of that name that is nobody's order yet.
  Ticket Order(std::string_view event, Follower follower, engine::Delegate<bool()> isDone);
  // He waits no longer. An answer that comes within a moment is still its own, no refusal.
  void Leave(Ticket& ticket);
  // Whether the state that a new connection brings may be from before that request.
  static bool MayBeMissed(const Ticket& ticket);

  // PushMsgController brings each push to its handler by this.
  void Answer(std::string_view event, bool isRefused, const std::function<void()>& handle);
  // Whether the state shows all that was ordered under that name of late: then a refusal is of what
  // was ordered twice, such as a letter's gift and those of all letters, and nothing has failed.
  bool IsDone(std::string_view event) const;
  // For that handler: the request which the push answers, if any; and if the push names another one
  // itself, that.
  const Ticket& GetAnswered() const { return answered; }
  void SetAnswered(const Ticket& ticket) { answered = ticket; }

 private:
  friend Singleton;
  using Request = std::shared_ptr<SentRequest>;

  SentRequests();
  Request Add(std::string_view event);
  Request FindAnswered(std::string_view event, bool isRefused) const;
  static void Tell(const Request& request, SentRequest::State state);
  void OnHeard(int first, int last);
  void OnLineLost();

  std::vector<Request> requests{std::make_shared<SentRequest>()};  // never empty
  Ticket answered;
};

}  // namespace racer::net
