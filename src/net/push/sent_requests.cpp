#include "net/push/sent_requests.h"

#include <algorithm>

#include "engine/loop/time.h"
#include "net/ws/ws_client.h"

namespace racer::net {
namespace {

constexpr double AnswerTime = 0.5;  // seconds by which an answer may follow the state
constexpr double ChangeTime = 10;   // seconds for which an accepted request can still be refused

bool IsHeld(const std::shared_ptr<SentRequest>& request) { return request.use_count() > 1; }
bool IsOpen(const SentRequest& request) { return engine::Time::SinceStart() < request.openUntil; }
bool IsOver(const SentRequest& request) {
  return engine::Time::SinceStart() >= std::max(request.openUntil, request.doneUntil);
}

}  // namespace

SentRequests::SentRequests() {
  WsClient::Instance().EventHeard += engine::Bind<&SentRequests::OnHeard>(this);
  WsClient::Instance().EventLineLost += engine::Bind<&SentRequests::OnLineLost>(this);
}

void SentRequests::Note(std::string_view event, bool isSent) {
  std::erase_if(requests, [](const Request& one) { return !IsHeld(one) && IsOver(*one); });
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

SentRequests::Ticket SentRequests::FollowUntilHeard(Follower follower) {
  const Ticket last = Follow(std::move(follower));
  if (last->state != SentRequest::Lost)
    requests.back()->question = WsClient::Instance().AskWhetherHeard();
  return last;
}

SentRequests::Ticket SentRequests::Order(std::string_view event, Follower follower,
                                         engine::Delegate<bool()> isDone) {
  const auto last = std::find_if(requests.rbegin(), requests.rend(), [&](const Request& one) {
    return one->event == event && one->state == SentRequest::OnItsWay && !one->isDone;
  });
  const Request request = last == requests.rend() ? Add(event) : *last;
  request->isDone = std::move(isDone);
  request->followers += std::move(follower);
  return request;
}

void SentRequests::Leave(Ticket& ticket) {
  const auto one = std::ranges::find(requests, ticket);
  if (one != requests.end()) {
    const double now = engine::Time::SinceStart();
    (*one)->openUntil = now + AnswerTime;
    if ((*one)->state == SentRequest::OnItsWay && (*one)->isDone())
      (*one)->doneUntil = now + ChangeTime;
  }
  ticket.reset();
}

bool SentRequests::IsDone(std::string_view event) const {
  bool isAnyDone = false;
  for (const Request& one : requests) {
    if (one->event != event) continue;
    const bool isAwaited = one->state == SentRequest::OnItsWay && IsHeld(one);
    if (isAwaited && !one->isDone()) return false;
    isAnyDone = isAnyDone || isAwaited || engine::Time::SinceStart() < one->doneUntil;
  }
  return isAnyDone;
}

bool SentRequests::MayBeMissed(const Ticket& ticket) {
  return !ticket || ticket->question == 0 ||
         WsClient::Instance().IsStateOlderThan(ticket->question);
}

SentRequests::Request SentRequests::FindAnswered(std::string_view event, bool isRefused) const {
  Request last;
  for (const Request& one : requests) {
    if (one->event != event) continue;
    const bool mayBe = isRefused ? IsHeld(one) && !one->isDone() : IsHeld(one) || IsOpen(*one);
    if (one->state == SentRequest::OnItsWay && mayBe) return one;
    if (one->state != SentRequest::Lost && IsOpen(*one)) last = one;
  }
  return last;
}

void SentRequests::Answer(std::string_view event, bool isRefused,
                          const std::function<void()>& handle) {
  const Ticket outer = std::exchange(answered, FindAnswered(event, isRefused));
  handle();
  const auto one = std::ranges::find(requests, std::exchange(answered, outer));
  if (one != requests.end())
    Tell(Request(*one), isRefused ? SentRequest::Refused : SentRequest::Answered);
}

void SentRequests::Tell(const Request& request, SentRequest::State state) {
  request->state = state;
  const bool mayChange = state == SentRequest::Heard || state == SentRequest::Answered;
  request->openUntil = mayChange ? engine::Time::SinceStart() + ChangeTime : 0;
  request->followers.Raise(*request);
}

void SentRequests::OnHeard(int first, int last) {
  for (const Request& one : std::vector(requests)) {
    const bool isAsked = first <= one->question && one->question <= last;
    if (isAsked && !one->HasArrived()) Tell(one, SentRequest::Heard);
  }
}

void SentRequests::OnLineLost() {
  for (const Request& one : std::vector(requests)) {
    if (one->HasArrived()) {
      one->openUntil = 0;
    } else {
      Tell(one, SentRequest::Lost);
    }
  }
}

}  // namespace racer::net
