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

// The main socket of the game. Features send their requests here, by event name. Answers and
// updates arrive as pushes, which PushMsgController dispatches to their handlers:
//
//   pb::ShopBuyReq request;
//   request.set_goodsid(id);
//   WsClient::Instance().SendEvent(WsClientEvents::ShopBuy, request);
//
// SendEvent returns false if the socket is not open. The request is then lost.
class WsClient : public engine::Singleton<WsClient> {
 public:
  using Message = google::protobuf::MessageLite;

  // Opens the socket for a login.
  void Launch(const std::string& token, const std::string& urlWs, const std::string& appId,
              const std::string& basicInfo);

  template <class Request, class Push, class Sent>
  bool SendEvent(const SocketEvent<Request, Push>& event, const Sent& message) {
    static_assert(Carries<Request, Sent>, "the event is sent with another message");
    return SendEvent(event.name, static_cast<const Message&>(message));
  }
  template <class Request, class Push, class... Sent>
  bool SendEvent(const OrderEvent<Request, Push>&, const Sent&...) {
    static_assert(std::is_void_v<Request>, "this event is an order: send it with net::Orders");
    return false;
  }
  bool SendEvent(std::string_view eventName);
  bool SendEvent(std::string_view eventName, const Message& message);
  bool SendEvent(const pb::Req& req);  // made by WsRequestHelper

  // Call once a frame. Raises the events below.
  void OnUpdate();
  // Makes one attempt to reconnect, unless the socket is open or reconnecting. The result can be
  // ignored.
  engine::Completion<bool> InsureConnect();
  // Reconnects so that the server sends its state again, which it does only on a new connection.
  void Renew();
  // Whether the player has logged in on another device, which closes this socket. It stays closed
  // until AllowReconnect is called.
  bool IsKickedOut() const { return isKickedOut; }
  // Whether the player has logged in on another device while this device was asleep. EventKickOut
  // is raised later.
  bool WasKickedOut() const;
  void AllowReconnect() { isKickedOut = false; }
  void Close();
  void CloseForGood();  // after a logout; only Launch opens the socket again
  // Stores the progress of all topics for the next start.
  void ReliableMsgSave();
  bool IsConnected() const;
  bool IsReconnecting() const;
  // Asks the server to acknowledge everything sent so far. Returns the number of this
  // acknowledgment request. EventAcknowledged reports it later, or never if the connection ends
  // first.
  int RequestAck();
  // Whether the server may have sent its state, on connecting, before it received the
  // acknowledgment request with that number.
  bool IsStateOlderThan(int question) const;
  // How often the socket has opened.
  int CountOpenings() const { return openings; }
  // The HTTP status with which the server refused the last attempt to connect, or 0.
  int GetRefusal() const;

  engine::Event<const pb::GeneralMsgData&> EventReceiveBytesMsg;  // each push, in its topic's order
  engine::Event<pb::TopicType> EventPullSeqFinish;                // once a topic has caught up
  engine::Event<int, int> EventAcknowledged;                      // RequestAck numbers: first, last
  engine::Event<std::int64_t> EventTimestampSynced;               // the server's Unix seconds
  engine::Event<const std::string&> EventNetworkError;            // the close code's name
  engine::Event<> EventKickOut;                                   // logged out by the server
  engine::Event<> EventConnectionLost;                            // after an error or a kick-out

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
  void OnAcknowledged(int first, int last) { EventAcknowledged.Raise(first, last); }

  // Shared, so that a handler may call Launch while the old objects are still in use.
  std::shared_ptr<ConnClient> connClient;
  std::shared_ptr<ReliableMsg> reliableMsg;
  bool isKickedOut = false;
  int openings = 0;
};

}  // namespace racer::net
