#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <stop_token>
#include <string>

#include "engine/base/delegate.h"
#include "engine/base/ordered_map.h"
#include "engine/task/completion.h"

namespace racer::engine {
class WebSocket;
}

namespace racer::net {

enum class ConnStates {
  None = 0,
  Connecting = 1,  // the first attempt is under way
  Open = 2,
  Closing = 3,  // closed by its owner, which gets no more callbacks
  Closed = 4,   // dropped, or closed by the server
  Reconnecting = 5,
  MuteReconnecting = 6  // like Reconnecting, but failed attempts are not reported to the owner
};

struct ConnConfig {
  using Params = engine::OrderedMap<std::string, std::string>;
  static constexpr std::int32_t HeartbeatTime = 10000;
  static constexpr float DefaultWaitTime = 3, NextWaitTimeStep = 5;

  std::string url;
  std::string appId, basicInfo;               // sent to the server in headers
  std::int32_t pingInterval = HeartbeatTime;  // milliseconds
  Params param;                               // the query's parameters, already escaped
};

std::string AddParams(const std::string& url, const ConnConfig::Params& params);
// Returns the query parameter that tells the server about a reconnect.
std::string ReconnectTag(const ConnConfig& config);

// A WebSocket connection that can be reopened. Used for the main socket and for the socket of each
// race. All callbacks run inside DispatchMessageQueue, which the owner calls once a frame.
class ConnClient : public engine::Tracked, public std::enable_shared_from_this<ConnClient> {
 public:
  using OnMessage = engine::Delegate<void(const std::string& frame)>;
  using OnConned = engine::Delegate<void()>;
  using OnClosed = engine::Delegate<void(int code)>;
  // `error` is the name of the WebSocket close code, such as "ProtocolError".
  using OnError = engine::Delegate<void(const std::string& error)>;

  // Starts to open a connection. onClosed is called when the connection ends, or when it cannot be
  // opened. If this is an error, onError is called first.
  static std::shared_ptr<ConnClient> Conn(ConnConfig config, OnMessage onMessageCallback,
                                          OnConned onConned, OnClosed onClosed, OnError onError);
  ~ConnClient() override;

  ConnStates GetState() const { return state; }
  bool IsReconnecting() const {
    return state == ConnStates::Reconnecting || state == ConnStates::MuteReconnecting;
  }

  // Returns the HTTP status with which the server refused the last attempt to connect, or 0.
  int GetRefusal() const;

  // A frame sent while the connection is not open is lost.
  void Send(std::string frame);
  // Passes received messages to the owner. Stops after a few milliseconds; the remaining messages
  // follow in the next call.
  void DispatchMessageQueue();
  // Also cancels a running Reconnect.
  void Close();
  // Ends the connection as if it had dropped. Used when the server sends unreadable frames.
  void Abandon();
  // Replaces an open connection with a new one. Notifies the owner as if the connection had
  // dropped, but GetState returns Reconnecting during this notification.
  void Renew();

  // Returns whether a frame that fulfills `matches` has arrived but has not been passed to the
  // owner yet, for example because the device was asleep.
  bool HasReceived(bool (*matches)(const std::string& frame)) const;
  // Reopens the connection, and returns whether it is open in the end. Returns true at once if it
  // is already open or reconnecting. The pauses between the attempts are 3, 3, 8, 18, 33 … seconds
  // of game time. After Close, makes only one attempt.
  //
  // The connection may have dropped without the owner knowing it yet. The owner is then notified
  // first, and GetState returns Reconnecting during this notification. If `mute` is true, the owner
  // is not notified about failed attempts.
  engine::Completion<bool> Reconnect(int maxRetryTimes, bool mute);

 private:
  ConnClient(ConnConfig config, OnMessage onMessage, OnConned onConned, OnClosed onClosed,
             OnError onError);
  void Dispatch(std::chrono::nanoseconds longest);
  // Completes once the connection is open or the attempt has failed.
  engine::Completion<> Open(const std::string& tag);
  engine::Task<> RunReconnect(int maxRetryTimes, bool mute, engine::Completion<bool> result);
  void OnSocketOpen();
  void OnSocketClose(int code);

  const ConnConfig connConfig;
  const OnMessage onMessageCallback;
  const OnConned onConned;
  const OnClosed onClosed;
  const OnError onError;
  ConnStates state = ConnStates::Connecting;
  bool isDispatching = false;
  ConnStates stateAfterEnd = ConnStates::Closed;
  std::stop_source tokenSource;
  std::unique_ptr<engine::WebSocket> websocket;
  engine::Completion<> connectCompletion;  // of the current attempt
};

}  // namespace racer::net
