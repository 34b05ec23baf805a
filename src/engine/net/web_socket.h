#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/delegate.h"

namespace racer::engine {

// One connection to a WebSocket server with binary frames; those of text are passed over. It works
// on a thread of its own; everything that happened is handed over by Dispatch, on the caller's
// thread and in its order: the opening, each frame, and the close after the last frame. A
// connection that cannot be made closes with code 1006.
class WebSocket : public Tracked {
 public:
  using Headers = std::vector<std::pair<std::string, std::string>>;
  static constexpr int Normal = 1000, Abnormal = 1006, InvalidData = 1007;

  WebSocket(std::string url, Headers headers);
  // Frames that were sent still leave, then the connection is closed. Nobody hears of it any more.
  ~WebSocket() override;

  // How often the server hears that this side is there; before Connect.
  void SetKeepAlive(std::chrono::milliseconds interval);
  void Connect();
  // In the order of the calls, without blocking; silently nothing when the connection is not open.
  void Send(std::string frame);
  // After all frames sent before.
  void Close(int code = Normal);
  // What is left after so long waits for the next call.
  void Dispatch(std::chrono::nanoseconds longest = std::chrono::nanoseconds::max());
  // After the process has slept: waits until all that came in meanwhile can be dispatched. That
  // takes some milliseconds, and half a second at most.
  void CatchUp();
  // Such a frame has come, and waits to be dispatched.
  bool HasWaiting(bool (*isSuch)(const std::string& frame)) const;
  // It is closed, though that may still have to be dispatched.
  bool HasEnded() const;

  // The HTTP status with which the server refused to open, or 0.
  int GetRefusal() const { return refusal; }

  Event<> Opened;
  Event<const std::string&> Received;
  Event<int> Closed;

 private:
  std::shared_ptr<struct WebSocketLink> link;
  int refusal = 0;
};

}  // namespace racer::engine
