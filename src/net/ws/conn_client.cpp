/*
 * Keeps one connection for its owner over a series of sockets. The first attempt and each retry go
 * through Open, which creates a socket and a completion for that attempt. Socket events update the
 * state, notify the owner and then set the completion, which lets the retry loop go on. Close
 * stops this loop through the token and does not notify the owner.
 */
#include "net/ws/conn_client.h"

#include <fmt/core.h>

#include "engine/base/log.h"
#include "engine/net/web_socket.h"
#include "engine/task/waits.h"

namespace racer::net {
namespace {

// The longest time per frame of the game that is spent on received messages.
constexpr auto LongestDispatch = std::chrono::milliseconds(5);

std::string GetCodeName(int code) {
  switch (code) {
    case 0:
      return "NotSet";
    case 1000:
      return "Normal";
    case 1001:
      return "Away";
    case 1002:
      return "ProtocolError";
    case 1003:
      return "UnsupportedData";
    case 1004:
      return "Undefined";
    case 1005:
      return "NoStatus";
    case 1006:
      return "Abnormal";
    case 1007:
      return "InvalidData";
    case 1008:
      return "PolicyViolation";
    case 1009:
      return "TooBig";
    case 1010:
      return "MandatoryExtension";
    case 1011:
      return "ServerError";
    case 1015:
      return "TlsHandshakeFailure";
    default:
      return std::to_string(code);
  }
}

}  // namespace

// An empty value leaves only its key: a=1 and an empty b give /?a=1&b.
std::string AddParams(const std::string& url, const ConnConfig::Params& params) {
  std::string query;
  for (const auto& [key, value] : params) {
    query += query.empty() ? "/?" : "&";
    query += value.empty() ? key : key + "=" + value;
  }
  return url + query;
}

std::string ReconnectTag(const ConnConfig& config) {
  return config.param.empty() ? "?reconnect=1" : "&reconnect=1";
}

ConnClient::ConnClient(ConnConfig config, OnMessage onMessage, OnConned onConned, OnClosed onClosed,
                       OnError onError)
    : connConfig(std::move(config)),
      onMessageCallback(std::move(onMessage)),
      onConned(std::move(onConned)),
      onClosed(std::move(onClosed)),
      onError(std::move(onError)) {}

ConnClient::~ConnClient() { Close(); }

std::shared_ptr<ConnClient> ConnClient::Conn(ConnConfig config, OnMessage onMessageCallback,
                                             OnConned onConned, OnClosed onClosed,
                                             OnError onError) {
  const std::shared_ptr<ConnClient> client(
      new ConnClient(std::move(config), std::move(onMessageCallback), std::move(onConned),
                     std::move(onClosed), std::move(onError)));
  engine::Guard("connection", [&] { client->Open({}); });
  return client;
}

engine::Completion<> ConnClient::Open(const std::string& tag) {
  // Each attempt needs a fresh completion, since that of the previous one may already be set.
  connectCompletion = {};
  websocket = std::make_unique<engine::WebSocket>(
      AddParams(connConfig.url, connConfig.param) + tag,
      engine::WebSocket::Headers{{"Cookie", "Basic-Info=" + connConfig.basicInfo},
                                 {"appId", connConfig.appId}});
  websocket->SetKeepAlive(std::chrono::milliseconds(connConfig.pingInterval));
  websocket->Opened += engine::Bind<&ConnClient::OnSocketOpen>(this);
  websocket->Received += onMessageCallback;
  websocket->Closed += engine::Bind<&ConnClient::OnSocketClose>(this);
  websocket->Connect();
  return connectCompletion;
}

void ConnClient::OnSocketOpen() {
  // Holds on to this attempt's completion, because onConned may call Renew, whose new attempt
  // replaces the member.
  engine::Completion<> attempt = connectCompletion;
  state = ConnStates::Open;
  onConned();
  attempt.Set();
}

void ConnClient::OnSocketClose(int code) {
  engine::Completion<> attempt = connectCompletion;
  // Must be read before the state changes. A muted failure skips both callbacks but still
  // completes the attempt.
  const bool isMute = state == ConnStates::MuteReconnecting;
  state = stateAfterEnd;
  if (!isMute) {
    if (code != engine::WebSocket::Normal) onError(GetCodeName(code));
    onClosed(code);
  }
  attempt.Set();
}

// A socket that failed to connect is kept until the next attempt, so its refusal can still be
// read.
int ConnClient::GetRefusal() const { return websocket ? websocket->GetRefusal() : 0; }

void ConnClient::Send(std::string frame) {
  if (websocket) websocket->Send(std::move(frame));
}

void ConnClient::DispatchMessageQueue() { Dispatch(LongestDispatch); }

void ConnClient::Dispatch(std::chrono::nanoseconds longest) {
  const std::shared_ptr<ConnClient> self = shared_from_this();  // a handler may drop this client
  // Ignores calls from inside a callback, because the next frame must wait until the current one is
  // handled.
  if (!websocket || std::exchange(isDispatching, true)) return;
  websocket->Dispatch(longest);
  isDispatching = false;
}

void ConnClient::Close() {
  // Comes before the check of the state, because the state is also Closed during the pause after a
  // failed attempt.
  tokenSource.request_stop();
  if (state == ConnStates::Closing || state == ConnStates::Closed) return;
  state = ConnStates::Closing;
  websocket.reset();
  // Wakes a retry loop that waits for this attempt, so that it can see the stopped token and end.
  connectCompletion.Set();
}

void ConnClient::Abandon() {
  if (state != ConnStates::Open) return;
  websocket.reset();
  // The socket is already gone, so the owner's callbacks are run from here, first onError and then
  // onClosed.
  OnSocketClose(engine::WebSocket::InvalidData);
}

void ConnClient::Renew() {
  if (state != ConnStates::Open) return;
  websocket.reset();
  // The owner sees Reconnecting in its callbacks, so a Reconnect called there returns true at once
  // instead of starting a second loop.
  stateAfterEnd = ConnStates::Reconnecting;
  OnSocketClose(engine::WebSocket::Abnormal);
  stateAfterEnd = ConnStates::Closed;
  // The state is Closing if the owner called Close in a callback. Nothing is reopened then.
  if (IsReconnecting()) engine::StartTask(RunReconnect(1, false, {}));
}

bool ConnClient::HasReceived(bool (*matches)(const std::string& frame)) const {
  if (state != ConnStates::Open) return false;
  websocket->CatchUp();
  return websocket->HasQueuedFrame(matches);
}

engine::Completion<bool> ConnClient::Reconnect(int maxRetryTimes, bool mute) {
  const std::shared_ptr<ConnClient> self = shared_from_this();
  engine::Completion<bool> result;
  // True if the close event has arrived but has not been dispatched. Inside a callback the
  // connection still counts as open, because a nested Dispatch would return at once.
  const bool hasEnded = state == ConnStates::Open && websocket->IsCloseQueued() && !isDispatching;
  if (IsReconnecting() || (state == ConnStates::Open && !hasEnded)) {
    result.Set(true);
    return result;
  }
  if (hasEnded) {
    stateAfterEnd = ConnStates::Reconnecting;
    // Has no practical time limit, so that waiting messages and the close event reach the owner
    // before the socket is replaced.
    Dispatch(std::chrono::nanoseconds::max());
    stateAfterEnd = ConnStates::Closed;
  }
  if (hasEnded && state == ConnStates::Closing) {
    result.Set(false);  // the owner closed the connection in a callback
  } else {
    engine::StartTask(RunReconnect(maxRetryTimes, mute, result));
  }
  return result;
}

engine::Task<> ConnClient::RunReconnect(int maxRetryTimes, bool mute,
                                        engine::Completion<bool> result) {
  const engine::Ref<ConnClient> self(this);
  // This copy of the token can still be read after the client is destroyed, when its members
  // cannot.
  const std::stop_token token = tokenSource.get_token();
  double wait = ConnConfig::DefaultWaitTime;
  try {
    // The limit is checked after an attempt, so one attempt is made even if maxRetryTimes is 0.
    for (int i = 1;; ++i) {
      engine::LogInfo(fmt::format("Reconnect......{}", i));
      state = mute ? ConnStates::MuteReconnecting : ConnStates::Reconnecting;
      co_await Open(ReconnectTag(connConfig));
      const bool isOpen = self && state == ConnStates::Open;
      // Close and the destructor stop the token, so that no further attempt follows.
      if (isOpen || i >= maxRetryTimes || token.stop_requested()) {
        result.Set(isOpen);
        co_return;
      }
      co_await engine::Seconds(wait, token);
      // Grows by 0, 5, 10 and so on: 3 + 0 = 3, 3 + 5 = 8, 8 + 10 = 18.
      wait += (i - 1) * ConnConfig::NextWaitTimeStep;
    }
  } catch (const engine::TaskCanceled&) {
    result.Set(false);
  } catch (...) {
    result.Fail(std::current_exception());
  }
}

}  // namespace racer::net
