/*
 * Joins a connection and a reliable message layer into the game's main socket. Launch creates both
 * and binds their callbacks to this object. OnUpdate dispatches the frames that have arrived to
 * the message layer, which calls back with pushes, finished topics and other responses, and these
 * are raised as events. Requests take the opposite way: each SendEvent ends in the overload for
 * pb::Req, which the message layer also uses for its own requests. The message layer is started on
 * each opening and stopped on a close or an error.
 */
#include "net/ws/ws_client.h"

#include <fmt/core.h>

#include "core/log/game_log.h"
#include "engine/base/log.h"
#include "engine/net/url.h"
#include "engine/net/web_socket.h"
#include "net/push/resp_code.h"
#include "net/push/sent_requests.h"
#include "net/push/ws_client_events.h"
#include "net/ws/conn_client.h"
#include "net/ws/reliable_msg.h"
#include "net/ws/ws_request_helper.h"
#include "proto/event_catalogue.h"
#include "proto/parse_message.h"

namespace racer::net {
namespace {

constexpr float SeqInterval = 10;

void Log(std::string_view text) {
  core::GameLogManager::Instance().Log(text, core::LogType::Log, core::LogOrigin::Socket);
}

}  // namespace

void WsClient::Launch(const std::string& token, const std::string& urlWs, const std::string& appId,
                      const std::string& basicInfo) {
  isKickedOut = false;
  reliableMsg = std::make_shared<ReliableMsg>(SeqInterval);
  reliableMsg->callbackMsg = engine::Bind<&WsClient::OnReceivedMsg>(this);
  reliableMsg->callbackResp = engine::Bind<&WsClient::OnReceivedResp>(this);
  reliableMsg->callbackTopicFinish = engine::Bind<&WsClient::OnTopicFinished>(this);
  reliableMsg->callbackAcknowledged = engine::Bind<&WsClient::OnAcknowledged>(this);
  reliableMsg->send =
      engine::Bind<static_cast<bool (WsClient::*)(const pb::Req&)>(&WsClient::SendEvent)>(this);
  const ConnConfig config{
      .url = urlWs,
      .appId = appId,
      .basicInfo = basicInfo,
      .param = {{"token", engine::EscapeUrl(token)}, {"platformID", "1"}},
  };
  // Connects last, because the callbacks of reliableMsg must be set before the first frame
  // arrives.
  connClient = ConnClient::Conn(config, engine::Bind<&WsClient::OnMessageCallback>(this),
                                engine::Bind<&WsClient::OnConned>(this),
                                engine::Bind<&WsClient::OnClose>(this),
                                engine::Bind<&WsClient::OnEventError>(this));
}

bool WsClient::SendEvent(std::string_view eventName) {
  return SendEvent(WsRequestHelper::Wrap(eventName));
}
bool WsClient::SendEvent(std::string_view eventName, const Message& message) {
  const EventInfo* event = FindMainEvent(eventName);
  // Compares the end of the type name including the dot, so for a request "ShopBuyReq" a type
  // "x.ShopBuyReq" passes, but "x.MyShopBuyReq" throws. Events that are not in the catalogue, or
  // have no request listed there, are sent unchecked.
  if (event && event->request && !event->request->empty() &&
      !message.GetTypeName().ends_with("." + std::string(*event->request))) {
    throw std::logic_error(fmt::format("\"{}\" is sent with a {}, not a {}", eventName,
                                       *event->request, message.GetTypeName()));
  }
  return SendEvent(WsRequestHelper::Wrap(eventName, &message));
}
bool WsClient::SendEvent(const pb::Req& req) {
  const bool isOpen = IsConnected();  // false until OnConned, even if the socket is already open
  // Notes named requests even if the socket is not open, together with that state, although such a
  // request is not sent.
  if (req.has_sendmsgreq()) SentRequests::Instance().Note(req.sendmsgreq().event(), isOpen);
  if (isOpen) connClient->Send(req.SerializeAsString());
  return isOpen;
}

void WsClient::OnUpdate() {
  // The copy keeps the connection alive during the dispatch, because a handler may replace or
  // reset connClient.
  const std::shared_ptr<ConnClient> current = connClient;
  if (current) current->DispatchMessageQueue();
}

engine::Completion<bool> WsClient::InsureConnect() {
  // After a kick-out, or without a connection, the result is false at once and no attempt is made.
  if (connClient && !isKickedOut) return connClient->Reconnect(1, false);
  engine::Completion<bool> never;
  never.Set(false);
  return never;
}

void WsClient::Renew() {
  if (connClient) connClient->Renew();
}

void WsClient::Close() {
  if (connClient) connClient->Close();
  if (reliableMsg) reliableMsg->Close();
}

void WsClient::CloseForGood() {
  Close();
  // Without a connection InsureConnect can only return false. reliableMsg stays, so
  // ReliableMsgSave still works after this.
  connClient.reset();
}

bool WsClient::WasKickedOut() const {
  // Only looks at frames and changes no state here. isKickedOut is set later, when OnReceivedResp
  // handles the same message.
  return connClient && connClient->HasReceived(+[](const std::string& frame) {
    pb::Resp resp;
    return ParseMessage(frame, resp) && resp.identifier() == RespCode::Kick_2002;
  });
}

void WsClient::ReliableMsgSave() {
  if (reliableMsg) reliableMsg->Save();
}

bool WsClient::IsConnected() const {
  return connClient && connClient->GetState() == ConnStates::Open;
}
bool WsClient::IsReconnecting() const {
  return connClient && connClient->GetState() == ConnStates::Reconnecting;
}

int WsClient::RequestAck() { return reliableMsg ? reliableMsg->RequestAck() : 0; }

bool WsClient::IsStateOlderThan(int ackRequest) const {
  // Before Launch no state has arrived, so it counts as older.
  return !reliableMsg || reliableMsg->IsStateOlderThan(ackRequest);
}

void WsClient::OnMessageCallback(const std::string& frame) {
  // Holds the message layer while it handles the frame, because a handler may call Launch, which
  // replaces reliableMsg.
  const std::shared_ptr<ReliableMsg> current = reliableMsg;
  if (current->OnReceivedData(frame)) return;
  engine::LogError("The server sent a malformed envelope");
  // Single bad frames are only logged. The connection is given up at the 21st unreadable one in a
  // row.
  if (current->HasTooManyUnreadableFrames()) connClient->Abandon();
}

void WsClient::OnConned() {
  Log("sdk ws connected");
  ++openings;
  reliableMsg->Run();
}

int WsClient::GetRefusal() const { return connClient ? connClient->GetRefusal() : 0; }

void WsClient::OnEventError(const std::string& error) {
  // Stops the message layer before raising events. A handler may call Launch, and a later Close
  // would then stop the new layer instead.
  reliableMsg->Close();
  Log("ws error -> " + error);
  EventNetworkError.Raise(error);
  EventConnectionLost.Raise();
}

void WsClient::OnClose(int code) {
  Log("ws closed");
  reliableMsg->Close();
  // Reports a normal close as an error, too, because the game cannot go on without its server. Any
  // other close has been reported by OnEventError.
  if (code != engine::WebSocket::Normal) return;
  EventNetworkError.Raise("Normal");
  EventConnectionLost.Raise();
}

void WsClient::OnReceivedResp(const pb::Resp& resp) {
  if (resp.identifier() == RespCode::Kick_2002) {
    // Closes the socket and sets the flag before the events, so that a handler that calls
    // InsureConnect gets false, and one that calls Launch or AllowReconnect doesn't have its reset
    // of the flag overwritten.
    Close();
    isKickedOut = true;
    EventKickOut.Raise();
    EventConnectionLost.Raise();
  } else if (resp.has_syncservertimeresp()) {
    EventTimestampSynced.Raise(resp.syncservertimeresp().timestamp());
  }
}

void WsClient::OnTopicFinished(pb::TopicType topic) {
  Log(fmt::format("[Receive Bytes] OnTopicFinished -> {}", static_cast<int>(topic)));
  EventPullSeqFinish.Raise(topic);
}

void WsClient::OnReceivedMsg(const pb::GeneralMsgData& push) { EventReceiveBytesMsg.Raise(push); }

}  // namespace racer::net
