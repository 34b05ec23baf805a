#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/delegate.h"
#include "engine/base/singleton.h"
#include "engine/task/completion.h"
#include "net/ws/pb.h"
#include "proto/socket_event.h"

namespace racer::net {

class ConnClient;
class ReliableMsg;

// The main socket of the game. Features send their requests here, by event name; answers and news
// arrive as pushes, which PushMsgController brings to their handlers:
//
//   pb::ShopBuyReq request;
//   request.set_goodsid(id);
//   WsClient::Instance().SendEvent(WsClientEvents::ShopBuy, request);
//
// A request sent while the socket is not open is lost: SendEvent then gives false.
class WsClient : public engine::Singleton<WsClient> {
 public:
  using Message = google::protobuf::MessageLite;

  // Opens the socket of a login.
  void Launch(const std::string& token, const std::string& urlWs, const std::string& appId,
              const std::string& basicInfo);

  template <class Request, class Push, class Sent>
  bool SendEvent(const SocketEvent<Request, Push>& event, const Sent& message) {
    static_assert(Carries<Request, Sent>, "the event is sent with another message");
    return SendEvent(event.name, static_cast<const Message&>(message));
  }
  template <class Request, class Push, class... Sent>
  bool SendEvent(const OrderEvent<Request, Push>&, const Sent&...) {
    static_assert(std::is_void_v<Request>, "an order of the player: give it to net::Orders");
    return false;
  }
  bool SendEvent(std::string_view eventName);
  bool SendEvent(std::string_view eventName, const Message& message);
  bool SendEvent(const pb::Req& req);  // made by WsRequestHelper

  // Once a frame: everything below is raised inside this call.
  void OnUpdate();
  // One attempt to open the socket again; tells whether it is open then. It need not be awaited.
  engine::Completion<bool> InsureConnect();
  // Has the server tell all its state, which it does on each new connection and never else.
  void Renew();
  // The player's other device has taken his place. Nothing opens the socket again until he wants to
  // play here.
  bool IsKickedOut() const { return isKickedOut; }
  // After the game has slept: that has happened meanwhile, and is yet to be raised.
  bool WasKickedOut() const;
  void ComeBack() { isKickedOut = false; }
  void Close();
  void Forget();  // closes for good, after a logout: nothing opens this socket again
  // Keeps how far each topic has come for the next start.
  void ReliableMsgSave();
  bool IsConnected() const;
  bool IsReconnecting() const;
  // Asks the server whether it has heard all that was sent until now: the number of the question,
  // of which EventHeard tells once that is sure. Never, when the connection ends before.
  int AskWhetherHeard();
  // Whether the state that each new connection brings may be from before that question.
  bool IsStateOlderThan(int question) const;
  // So many times it has opened.
  int CountOpenings() const { return openings; }
  // The HTTP status with which the server refused the last attempt to connect, or 0.
  int GetRefusal() const;

  engine::Event<const pb::GeneralMsgData&> EventReceiveBytesMsg;  // each push, in its topic's order
  engine::Event<pb::TopicType> EventPullSeqFinish;                // a topic has caught up, once
  engine::Event<int, int> EventHeard;                             // first and last such question
  engine::Event<std::int64_t> EventTimestampSynced;               // the server's Unix seconds
  engine::Event<const std::string&> EventNetworkError;            // the close code's name
  engine::Event<> EventKickOut;                                   // logged out by the server
  engine::Event<> EventLineLost;                                  // after each of these two

 private:
  friend Singleton;
  WsClient() = default;
  void OnMessageCallback(const std::string& frame);
  void OnConned();
  void OnClose(int code);
  void OnEventError(const std::string& error);
  void OnReceivedResp(const pb::Resp& resp);
  void OnTopicFinished(pb::TopicType topic);
  void OnReceivedMsg(const pb::GeneralMsgData& record);
  void OnHeard(int first, int last) { EventHeard.Raise(first, last); }

  // Shared, so that a handler may launch anew while the old ones are at work.
  std::shared_ptr<ConnClient> connClient;
  std::shared_ptr<ReliableMsg> reliableMsg;
  bool isKickedOut = false;
  int openings = 0;
};

}  // namespace racer::net
