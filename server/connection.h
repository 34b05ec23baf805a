#pragma once

#include <boost/asio/awaitable.hpp>
#include <memory>
#include <optional>
#include <string>

namespace racer::server {

// A WebSocket that a player's game has opened.
class Connection {
 public:
  explicit Connection(std::string target) : target(std::move(target)) {}
  virtual ~Connection() = default;
  Connection(const Connection&) = delete;
  Connection& operator=(const Connection&) = delete;

  const std::string target;  // path and query of the URL

  // Call Accept or Refuse before any other function. `status` is an HTTP status.
  virtual boost::asio::awaitable<void> Accept() = 0;
  virtual boost::asio::awaitable<void> Refuse(int status) = 0;

  // Returns the next frame, or nothing if either side has closed the connection.
  virtual boost::asio::awaitable<std::optional<std::string>> Read() = 0;
  virtual void Write(std::string frame) = 0;
  // Closes the connection after all frames have been written. Code 0 drops it immediately.
  virtual void Close(int code) = 0;
};

}  // namespace racer::server
