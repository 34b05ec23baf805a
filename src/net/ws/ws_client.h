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

// The main socket of the game. Features send their requests here. Answers and updates arrive as
// pushes, which PushMsgController passes to their handlers.
//
//   pb::ShopBuyReq request;
//   request.set_goodsid(id);
//   WsClient::Instance().SendEvent(WsClientEvents::ShopBuy, request);
//
// SendEvent returns false if the socket is not open. The request is then lost.
class WsClient : public engine::Singleton<WsClient> {
 public:
  using Message = google::protobuf::MessageLite;

  // Opens the socket for a player who has signed in.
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
  bool SendEvent(const pb::Req& req);  // `req` comes from WsRequestHelper

  // Call once a frame. Raises the events below.
  void OnUpdate();
  // Makes one attempt to reconnect, unless the socket is open or reconnecting. Returns whether the
  // socket is open afterwards.
  engine::Completion<bool> InsureConnect();
  // Opens a new connection. The server then sends the player's state again.
  void Renew();
  // Whether the player has logged in on another device, which closes this socket. It stays closed
  // until AllowReconnect is called.
  bool IsKickedOut() const { return isKickedOut; }
  // Whether the player has logged in on another device while this device was asleep. EventKickOut
  // is raised later, by OnUpdate.
  bool WasKickedOut() const;
  void AllowReconnect() { isKickedOut = false; }
  void Close();
  void CloseForGood();  // after a logout; only Launch opens the socket again
  // Stores which pushes have arrived, so that the next start only requests newer ones.
  void ReliableMsgSave();
  bool IsConnected() const;
  bool IsReconnecting() const;
  // Asks the server to acknowledge everything that was sent so far. Returns the number of this
  // acknowledgment request. EventAcknowledged reports this number when the server has answered, or
  // never if the connection ends first.
  int RequestAck();
  // The server sends the player's state on each new connection. Returns whether that state may lack
  // changes that the game sent before this acknowledgment request.
  bool IsStateOlderThan(int ackRequest) const;
  // Returns how often the socket has opened since the start of the game.
  int CountOpenings() const { return openings; }
  // Returns the HTTP status with which the server refused the last attempt to connect, or 0.
  int GetRefusal() const;

  engine::Event<const pb::GeneralMsgData&> EventReceiveBytesMsg;  // for each push
  engine::Event<pb::TopicType> EventPullSeqFinish;      // when all pushes of a topic have arrived
  engine::Event<int, int> EventAcknowledged;            // answered RequestAck numbers: first, last
  engine::Event<std::int64_t> EventTimestampSynced;     // the server's Unix seconds
  engine::Event<const std::string&> EventNetworkError;  // name of the WebSocket close code
  engine::Event<> EventKickOut;                         // logged out by the server
  engine::Event<> EventConnectionLost;                  // after an error or a kick-out

 private:
  friend Singleton;
  WsClient() = default;
  void OnMessageCallback(const std::string& frame);
  void OnConned();
  void OnClose(int code);
  void OnEventError(const std::string& error);
  void OnReceivedResp(const pb::Resp& resp);
  void OnTopicFinished(pb::TopicType topic);
  void OnReceivedMsg(const pb::GeneralMsgData& push);
  void OnAcknowledged(int first, int last) { EventAcknowledged.Raise(first, last); }

  // Shared, so that a handler may call Launch while the old objects are still in use.
  std::shared_ptr<ConnClient> connClient;
  std::shared_ptr<ReliableMsg> reliableMsg;
  bool isKickedOut = false;
  int openings = 0;
};

}  // namespace racer::net
