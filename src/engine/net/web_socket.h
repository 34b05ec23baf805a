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

// A connection to a WebSocket server, with binary frames; text frames are ignored. The connection
// runs on a network thread. Dispatch raises the events on the caller's thread, in order: Opened,
// Received for each frame, then Closed. If the connection cannot be established, Closed has code
// 1006.
class WebSocket : public Tracked {
 public:
  using Headers = std::vector<std::pair<std::string, std::string>>;
  static constexpr int Normal = 1000, Abnormal = 1006, InvalidData = 1007;

  WebSocket(std::string url, Headers headers);
  // Closes the connection after all queued frames have been sent. No more events are raised.
  ~WebSocket() override;

  // Sets how often the client pings the server. Call before Connect.
  void SetKeepAlive(std::chrono::milliseconds interval);
  void Connect();
  // Queues the frame and returns at once. Does nothing if the connection is not open.
  void Send(std::string frame);
  // Closes after all queued frames have been sent.
  void Close(int code = Normal);
  // Raises all queued events. Stops after `longest` and leaves the rest for the next call.
  void Dispatch(std::chrono::nanoseconds longest = std::chrono::nanoseconds::max());
  // Call it after the process was suspended. Waits until all frames that have arrived in the
  // meantime are queued for Dispatch: usually some milliseconds, at most half a second.
  void CatchUp();
  // Whether a matching frame is waiting to be dispatched.
  bool HasQueuedFrame(bool (*matches)(const std::string& frame)) const;
  // Whether the connection has closed, but Closed has not been raised yet.
  bool IsCloseQueued() const;

  // Returns the HTTP status with which the server refused the connection, or 0.
  int GetRefusal() const { return refusal; }

  Event<> Opened;
  Event<const std::string&> Received;
  Event<int> Closed;

 private:
  std::shared_ptr<struct WebSocketLink> link;
  int refusal = 0;
};

}  // namespace racer::engine
