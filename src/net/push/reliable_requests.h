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

// Sends requests that must arrive and that the server need not answer, such as results. The caller
// shows the outcome at once, and reverts it if the server refuses. Each request is kept until the
// server has acknowledged it. If a dropped connection may have swallowed one, it is resent once the
// server has sent its state again. Later requests wait behind it, because the last one counts.
//
//   results.Send(WsClientEvents::HubGameFinish, report, {[=] { return Knows(report); }});
class ReliableRequests : public engine::Tracked {
 public:
  struct Outcome {
    // Looks for the outcome in the state that the server sends after a reconnect, since the request
    // may have arrived. Empty if no state shows it; the server may then receive the request twice.
    std::function<bool()> hasArrived;
    std::function<void()> rollBack;  // called if the server refuses the request
    std::function<void()> onSent;    // called once, when it is sent or only waits for earlier ones
  };

  ReliableRequests();

  // From now on the requests, which must all be of that event, persist across restarts. Those that
  // the last run has left unacknowledged are sent once the server has sent its state;
  // getOutcome(request) returns their Outcome.
  template <class Request, class Push, class GetOutcome>
  void Keep(const SocketEvent<Request, Push>& event, const GetOutcome& getOutcome) {
    keptEvent = event.name;
    waiting.clear();
    for (const auto& [bytes, isInState] : Load()) {
      Request request;
      if (!ParseMessage(bytes, request)) continue;
      Outcome outcome = getOutcome(request);
      if (!isInState) outcome.hasArrived = nullptr;
      waiting.push_back({WsRequestHelper::Wrap(event.name, &request), std::move(outcome)});
    }
  }
  // Returns false if the request has to wait for the connection.
  template <class Request, class Push, class Sent>
  bool Send(const SocketEvent<Request, Push>& event, const Sent& message, Outcome outcome) {
    static_assert(Carries<Request, Sent>, "the event is sent with another message");
    waiting.push_back({WsRequestHelper::Wrap(event.name, &message), std::move(outcome)});
    Store();
    return SendNewest();
  }
  // The requests that the server may not have received yet, the oldest first.
  template <class Request>
  std::vector<Request> GetWaiting() const {
    std::vector<Request> requests;
    for (const Waiting& one : waiting) {
      if (!one.IsAcknowledged())
        ParseMessage(one.request.sendmsgreq().data(), requests.emplace_back());
    }
    return requests;
  }

 private:
  struct Waiting {
    pb::Req request;
    Outcome outcome;
    SentRequests::Ticket sent;

    bool IsLost() const { return !sent || sent->state == SentRequest::Lost; }
    bool IsAcknowledged() const { return sent && sent->state == SentRequest::Acknowledged; }
  };
  struct Kept {
    std::string bytes;
    bool isInState;  // whether the state shows it once it has arrived
  };
  bool SendWaiting(Waiting& one);
  bool SendNewest();
  void OnSent(const SentRequest& request);
  void OnStateReceived(const core::EventStateReceived&);
  std::vector<Kept> Load() const;
  void Store() const;

  std::string_view keptEvent;
  std::deque<Waiting> waiting;  // includes acknowledged ones that may still be refused
};

}  // namespace racer::net
