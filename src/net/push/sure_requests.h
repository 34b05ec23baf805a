#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "core/events/launch_events.h"
#include "net/push/push_msg_controller.h"
#include "net/ws/ws_client.h"
#include "net/ws/ws_request_helper.h"
#include "proto/parse_message.h"

namespace racer::net {

// Reports that must arrive although no screen waits for them, such as results: each is kept until
// the server has answered it. What a lost connection may have swallowed is sent again once the
// server has told its state anew.
//
//   results.Send(WsClientEvents::HubGameFinish, report, [this, report] { return Knows(report); });
//   …
//   void HubManager::MiniGameRecordSync(const pb::HomeGameRecordSync& message) { results.End(); }
class SureRequests : public engine::Tracked {
 public:
  SureRequests();

  // From now on its reports, all of that event, outlive the game. What an earlier start has left
  // unanswered is sent once the server has told its state, unless that shows that it had arrived.
  template <class Request, class Push, class HasArrived>
  void Keep(const SocketEvent<Request, Push>& event, HasArrived hasArrived) {
    keptEvent = event.name;
    for (const std::string& stored : Load()) {
      Request report;
      if (!ParseMessage(stored, report)) continue;
      waiting.push_back({event.name, WsRequestHelper::Wrap(event.name, &report),
                         [report, hasArrived] { return hasArrived(report); }});
    }
    isLost = !waiting.empty();
  }
  // The state that is told anew may show that a report had arrived, though its answer is lost:
  // hasArrived looks for it. Gives false when the report has to wait for the connection.
  template <class Request, class Push, class Sent>
  bool Send(const SocketEvent<Request, Push>& event, const Sent& message,
            std::function<bool()> hasArrived) {
    static_assert(Carries<Request, Sent>, "the event is sent with another message");
    waiting.push_back(
        {event.name, WsRequestHelper::Wrap(event.name, &message), std::move(hasArrived)});
    Store();
    return WsClient::Instance().SendEvent(waiting.back().request);
  }
  // The server has answered the first one. What it tells after a lost connection answers none.
  void End();
  // The connection was lost, and the server has not told all of its state since then.
  bool IsLost() const { return isLost; }

 private:
  struct Waiting {
    std::string_view event;
    pb::Req request;
    std::function<bool()> hasArrived;
  };
  void OnNetworkError(const std::string&) { isLost = true; }
  void OnRefused(const EventPushRefused& refusal);
  void OnStateTold(const core::EventStateTold&);
  std::vector<std::string> Load() const;
  void Store() const;

  std::string_view keptEvent;
  std::deque<Waiting> waiting;
  bool isLost = false;
};

}  // namespace racer::net
