/*
 * Keeps a record of each request in `requests`, oldest first, and moves it through its states.
 * Note adds the record, and Follow or Order hands out a ticket to it. Answers, acknowledgments and
 * lost connections then reach SetState, which tells the followers. Records without a ticket are
 * dropped in Note once their time limits have passed, so the limits decide how long a late answer
 * can still find its request.
 */
#include "net/push/sent_requests.h"

#include <algorithm>

#include "engine/loop/time.h"
#include "net/ws/ws_client.h"

namespace racer::net {
namespace {

// An answer may arrive this many seconds after the push that shows the result; see Leave.
constexpr double AnswerTime = 0.5;
// The server can still refuse a request this many seconds after acknowledging or answering it.
constexpr double ChangeTime = 10;

// The list itself holds one reference, so a second one means that someone keeps a ticket.
bool IsFollowed(const std::shared_ptr<SentRequest>& request) { return request.use_count() > 1; }
bool CanStillAnswer(const SentRequest& request) {
  return engine::Time::SinceStart() < request.openUntil;
}
bool IsForgettable(const SentRequest& request) {
  return engine::Time::SinceStart() >= std::max(request.openUntil, request.doneUntil);
}

}  // namespace

SentRequests::SentRequests() {
  WsClient::Instance().EventAcknowledged += engine::Bind<&SentRequests::OnAcknowledged>(this);
  WsClient::Instance().EventConnectionLost += engine::Bind<&SentRequests::OnConnectionLost>(this);
}

void SentRequests::Note(std::string_view event, bool isSent) {
  // Clearing out comes before Add, so the list ends with the new request, which Follow relies on.
  std::erase_if(requests,
                [](const Request& one) { return !IsFollowed(one) && IsForgettable(*one); });
  const Request request = Add(event);
  if (!isSent) request->state = SentRequest::Lost;
}

SentRequests::Request SentRequests::Add(std::string_view event) {
  return requests.emplace_back(std::make_shared<SentRequest>(SentRequest{std::string(event)}));
}

SentRequests::Ticket SentRequests::Follow(Follower follower) {
  requests.back()->followers += std::move(follower);
  return requests.back();
}

SentRequests::Ticket SentRequests::FollowUntilAcknowledged(Follower follower) {
  const Ticket last = Follow(std::move(follower));
  // A lost request gets no acknowledgment number, so IsStateOlderThan stays true for it.
  if (last->state != SentRequest::Lost)
    requests.back()->ackRequest = WsClient::Instance().RequestAck();
  return last;
}

SentRequests::Ticket SentRequests::Order(std::string_view event, Follower follower,
                                         engine::Delegate<bool()> isDone) {
  // A record whose isDone is set already belongs to another order. Two orders of one event thus
  // take two records, the newest free one first.
  const auto last = std::find_if(requests.rbegin(), requests.rend(), [&](const Request& one) {
    return one->event == event && one->state == SentRequest::Pending && !one->isDone;
  });
  const Request request = last == requests.rend() ? Add(event) : *last;
  request->isDone = std::move(isDone);
  request->followers += std::move(follower);
  return request;
}

void SentRequests::Leave(Ticket& ticket) {
  const auto one = std::ranges::find(requests, ticket);
  if (one != requests.end()) {
    // If the ticket is left at 20 s, an answer can match until 20.5 s. If the result was visible
    // by then, IsDone counts the request until 30 s.
    const double now = engine::Time::SinceStart();
    (*one)->openUntil = now + AnswerTime;
    if ((*one)->state == SentRequest::Pending && (*one)->isDone())
      (*one)->doneUntil = now + ChangeTime;
  }
  ticket.reset();
}

bool SentRequests::IsDone(std::string_view event) const {
  bool isAnyDone = false;
  for (const Request& one : requests) {
    if (one->event != event) continue;
    const bool isAwaited = one->state == SentRequest::Pending && IsFollowed(one);
    // One awaited order without its result outweighs all finished ones. With no matching record at
    // all, the result is false too.
    if (isAwaited && !one->isDone()) return false;
    isAnyDone = isAnyDone || isAwaited || engine::Time::SinceStart() < one->doneUntil;
  }
  return isAnyDone;
}

bool SentRequests::IsStateOlderThan(const Ticket& ticket) {
  // Without an acknowledgment number nothing proves that the state includes the request, so the
  // answer is the cautious one.
  return !ticket || ticket->ackRequest == 0 ||
         WsClient::Instance().IsStateOlderThan(ticket->ackRequest);
}

SentRequests::Request SentRequests::FindAnswered(std::string_view event, bool isRefused) const {
  Request last;
  for (const Request& one : requests) {
    if (one->event != event) continue;
    // If two followed requests are pending and the first is done, a refusal goes to the second,
    // but a normal answer goes to the first.
    const bool mayBe =
        isRefused ? IsFollowed(one) && !one->isDone() : IsFollowed(one) || CanStillAnswer(*one);
    if (one->state == SentRequest::Pending && mayBe) return one;
    // This is only a fallback, so the search goes on: a later pending request still wins, and
    // otherwise the newest open one is returned.
    if (one->state != SentRequest::Lost && CanStillAnswer(*one)) last = one;
  }
  return last;
}

void SentRequests::Answer(std::string_view event, bool isRefused,
                          const std::function<void()>& handle) {
  // The previous value is put back after the handler, so a push handled inside another one does
  // not disturb the outer push.
  const Ticket outer = std::exchange(answered, FindAnswered(event, isRefused));
  handle();
  // Read only after the handler has run, because it may have chosen another request with
  // SetAnswered. A null ticket matches no record, and no state changes.
  const auto one = std::ranges::find(requests, std::exchange(answered, outer));
  if (one != requests.end())
    SetState(Request(*one), isRefused ? SentRequest::Refused : SentRequest::Answered);
}

void SentRequests::SetState(const Request& request, SentRequest::State state) {
  request->state = state;
  const bool mayChange = state == SentRequest::Acknowledged || state == SentRequest::Answered;
  // Set before the followers are called, so they see a consistent record. After a refusal or a
  // loss it is 0, and no further answer matches through the time limit.
  request->openUntil = mayChange ? engine::Time::SinceStart() + ChangeTime : 0;
  request->followers.Raise(*request);
}

void SentRequests::OnAcknowledged(int first, int last) {
  // Loops over a copy, because a follower may send a request and so change the list.
  for (const Request& one : std::vector(requests)) {
    // Both ends are included: 4 to 6 covers the numbers 4, 5 and 6. A refused request keeps its
    // state, while an answered one becomes acknowledged.
    const bool isAsked = first <= one->ackRequest && one->ackRequest <= last;
    if (isAsked && !one->HasArrived()) SetState(one, SentRequest::Acknowledged);
  }
}

void SentRequests::OnConnectionLost() {
  for (const Request& one : std::vector(requests)) {
    // Requests that have arrived keep their state but can get no answer on the next connection. An
    // answered one becomes lost, since its answer may have belonged to another request.
    if (one->HasArrived()) {
      one->openUntil = 0;
    } else {
      SetState(one, SentRequest::Lost);
    }
  }
}

}  // namespace racer::net
