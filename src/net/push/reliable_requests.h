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
// server has acknowledged it. If a request may have been lost with a connection, it is resent once
// the server has sent its state again. Later requests wait for it, because the request that arrives
// last counts.
//
//   results.Send(WsClientEvents::HubGameFinish, report, {[=] { return Knows(report); }});
class ReliableRequests : public engine::Tracked {
 public:
  struct Outcome {
    // Called after a reconnect, when the server has sent its state. Returns whether the state shows
    // the outcome, so that the request need not be resent. Leave it empty if the state never shows
    // the outcome; the server may then receive the request twice.
    std::function<bool()> hasArrived;
    std::function<void()> rollBack;  // called if the server refuses the request
    std::function<void()> onSent;    // called once, when it is sent or waits for earlier requests
  };

  ReliableRequests();

  // From now on, the requests persist across restarts. All of them must be of that event. Requests
  // that the server did not acknowledge in the last run are resent once it has sent its state;
  // getOutcome(request) must return the Outcome for each.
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
    bool isInState;  // whether the state shows the outcome of the request
  };
  bool SendWaiting(Waiting& one);
  bool SendNewest();
  void OnSent(const SentRequest& request);
  void OnStateReceived(const core::EventStateReceived&);
  std::vector<Kept> Load() const;
  void Store() const;

  std::string_view keptEvent;
  std::deque<Waiting> waiting;  // with the last acknowledged request, which may still be refused
};

}  // namespace racer::net
