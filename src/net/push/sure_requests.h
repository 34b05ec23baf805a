#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "core/events/launch_events.h"
#include "net/push/sent_requests.h"
#include "net/ws/ws_client.h"
#include "net/ws/ws_request_helper.h"
#include "proto/parse_message.h"

namespace racer::net {

// Requests that must arrive, and that the server need not answer, such as results: who has sent one
// shows at once what comes of it, and takes that back when the server refuses. Each is kept until
// the server has surely heard it. What a lost connection may have swallowed is sent again once the
// server has told its state anew, and what follows waits with it: the last one counts.
//
//   results.Send(WsClientEvents::HubGameFinish, report, {[=] { return Knows(report); }});
class SureRequests : public engine::Tracked {
 public:
  struct Outcome {
    // Looks for it in the state that is told anew: the request may have arrived, though its answer
    // is lost. Empty for what no state tells; the server may hear that twice.
    std::function<bool()> hasArrived;
    std::function<void()> takeBack;  // the server has refused it
    std::function<void()> onSent;    // it has gone out for the first time
  };

  SureRequests();

  // From now on its requests, all of that event, outlive the game. What an earlier start has left
  // unheard is sent once the server has told its state; getOutcome(request) says what becomes of
  // it.
  template <class Request, class Push, class GetOutcome>
  void Keep(const SocketEvent<Request, Push>& event, const GetOutcome& getOutcome) {
    keptEvent = event.name;
    waiting.clear();
    for (const auto& [bytes, isTold] : Load()) {
      Request request;
      if (!ParseMessage(bytes, request)) continue;
      Outcome outcome = getOutcome(request);
      if (!isTold) outcome.hasArrived = nullptr;
      waiting.push_back({WsRequestHelper::Wrap(event.name, &request), std::move(outcome)});
    }
  }
  // Gives false when the request has to wait for the connection.
  template <class Request, class Push, class Sent>
  bool Send(const SocketEvent<Request, Push>& event, const Sent& message, Outcome outcome) {
    static_assert(Carries<Request, Sent>, "the event is sent with another message");
    waiting.push_back({WsRequestHelper::Wrap(event.name, &message), std::move(outcome)});
    Store();
    return TellNewest();
  }
  // What it may not have heard yet, the oldest first.
  template <class Request>
  std::vector<Request> GetWaiting() const {
    std::vector<Request> requests;
    for (const Waiting& one : waiting) {
      if (!one.IsHeard()) ParseMessage(one.request.sendmsgreq().data(), requests.emplace_back());
    }
    return requests;
  }

 private:
  struct Waiting {
    pb::Req request;
    Outcome outcome;
    SentRequests::Ticket sent;

    bool IsMissed() const { return !sent || sent->state == SentRequest::Lost; }
    bool IsHeard() const { return sent && sent->state == SentRequest::Heard; }
  };
  struct Kept {
    std::string bytes;
    bool isTold;  // by the state, once it has arrived
  };
  bool Tell(Waiting& one);
  bool TellNewest();
  void OnSent(const SentRequest& request);
  void OnStateTold(const core::EventStateTold&);
  std::vector<Kept> Load() const;
  void Store() const;

  std::string_view keptEvent;
  std::deque<Waiting> waiting;  // also what was heard, as long as it may still be refused
};

}  // namespace racer::net
