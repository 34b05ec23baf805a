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
  Connecting = 1,  // the first opening is under way
  Open = 2,
  Closing = 3,  // closed by its owner, who hears nothing more of it
  Closed = 4,   // lost, or closed by the server
  Reconnecting = 5,
  MuteReconnecting = 6  // the owner does not hear when it fails
};

struct ConnConfig {
  using Params = engine::OrderedMap<std::string, std::string>;
  static constexpr std::int32_t HeartbeatTime = 10000;
  static constexpr float DefaultWaitTime = 3, NextWaitTimeStep = 5;

  std::string url;
  std::string appId, basicInfo;               // told to the server in headers
  std::int32_t pingInterval = HeartbeatTime;  // milliseconds
  Params param;                               // of the query, already escaped
};

std::string AddParams(const std::string& url, const ConnConfig::Params& params);
// What a reconnect adds to the URL.
std::string ReconnectTag(const ConnConfig& config);

// A connection to one server that its owner can open again: under the main socket and under the
// socket of each race. The owner calls DispatchMessageQueue once a frame and hears of everything
// inside that call.
class ConnClient : public engine::Tracked, public std::enable_shared_from_this<ConnClient> {
 public:
  using OnMessage = engine::Delegate<void(const std::string& frame)>;
  using OnConned = engine::Delegate<void()>;
  using OnClosed = engine::Delegate<void(int code)>;
  using OnError = engine::Delegate<void(const std::string& error)>;  // the close code's name

  // Begins to open it. An error is reported before the close that it belongs to; a server that
  // closes in good order causes none.
  static std::shared_ptr<ConnClient> Conn(ConnConfig config, OnMessage onMessageCallback,
                                          OnConned onConned, OnClosed onClosed, OnError onError);
  ~ConnClient() override;

  ConnStates GetState() const { return state; }
  bool IsReconnecting() const {
    return state == ConnStates::Reconnecting || state == ConnStates::MuteReconnecting;
  }

  // The HTTP status with which the server refused the last attempt, or 0.
  int GetRefusal() const;

  // A frame sent while the connection is not open is lost.
  void Send(std::string frame);
  // Some milliseconds long at most: what is left is for the next frame.
  void DispatchMessageQueue();
  // Also ends a running Reconnect.
  void Close();
  // The server sends what its owner cannot read: the connection ends as if it had broken.
  void Abandon();
  // Opens another connection in place of an open one. Its owner hears of the end as if it had
  // broken, while the next one is on the way.
  void Renew();

  // After the game has slept: whether such a frame has come in meanwhile. Its owner hears of it in
  // its turn.
  bool HasMissed(bool (*isSuch)(const std::string& frame)) const;
  // Opens it again unless it is open or on the way there. An end that waits to be dispatched counts
  // already: its owner hears of it now, while this is on the way to open again. Tells, to those who
  // await it, whether it is open at the end. Between attempts pass 3, 3, 8, 18, 33 … seconds of
  // game time; once the owner has closed the connection, one attempt is all.
  engine::Completion<bool> Reconnect(int maxRetryTimes, bool mute);

 private:
  ConnClient(ConnConfig config, OnMessage onMessage, OnConned onConned, OnClosed onClosed,
             OnError onError);
  void Dispatch(std::chrono::nanoseconds longest);
  // Done when it has opened or failed to.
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
