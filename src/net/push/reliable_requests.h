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

// Sends requests that must reach the server but need no answer, such as the result of a mini-game.
// The caller shows the outcome at once, and reverts it if the server refuses the request.
//
// Each request is kept until the server has acknowledged it. After a reconnect, requests that may
// have been lost are resent. Newer requests wait for them, because the server applies them in order
// of arrival.
//
//   results.Send(WsClientEvents::HubGameFinish, report, {[=] { return Knows(report); }});
class ReliableRequests : public engine::Tracked {
 public:
  struct Outcome {
    // Returns whether the player's state shows that the request has arrived. It is then not resent.
    // Called after a reconnect, once the server has sent the state. Leave this empty if the state
    // never shows it; the server may then receive the request twice.
    std::function<bool()> hasArrived;
    std::function<void()> rollBack;  // called if the server refuses the request
    std::function<void()> onSent;    // called once, when the request is sent or queued
  };

  ReliableRequests();

  // Stores the requests on the device, so that they survive a restart. All of them must have this
  // event. Loads those that the server did not acknowledge in the last run, and resends them once
  // the server has sent the player's state. `getOutcome` must return the Outcome of a loaded
  // request.
  template <class Request, class Push, class GetOutcome>
  void Persist(const SocketEvent<Request, Push>& event, const GetOutcome& getOutcome) {
    storedEvent = event.name;
    waiting.clear();
    for (const auto& [bytes, isOutcomeVisible] : Load()) {
      Request request;
      if (!ParseMessage(bytes, request)) continue;
      Outcome outcome = getOutcome(request);
      if (!isOutcomeVisible) outcome.hasArrived = nullptr;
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
  struct Stored {
    std::string bytes;
    bool isOutcomeVisible;  // whether the player's state shows that the request has arrived
  };
  bool SendWaiting(Waiting& one);
  bool SendNewest();
  void OnSent(const SentRequest& request);
  void OnStateReceived(const core::EventStateReceived&);
  std::vector<Stored> Load() const;
  void Store() const;

  std::string_view storedEvent;
  // The requests that are not acknowledged yet, and the last acknowledged one, because the server
  // may still refuse it.
  std::deque<Waiting> waiting;
};

}  // namespace racer::net
