#pragma once

#include <boost/asio/awaitable.hpp>
#include <memory>
#include <optional>
#include <string>

namespace racer::server {

// A socket that a player's game opens.
class Line {
 public:
  explicit Line(std::string target) : target(std::move(target)) {}
  virtual ~Line() = default;
  Line(const Line&) = delete;
  Line& operator=(const Line&) = delete;

  const std::string target;  // the path and the query that it was opened with

  // First either of these; what was refused is told by an HTTP status.
  virtual boost::asio::awaitable<void> Accept() = 0;
  virtual boost::asio::awaitable<void> Refuse(int status) = 0;

  // The next frame; nothing once either side has closed.
  virtual boost::asio::awaitable<std::optional<std::string>> Read() = 0;
  virtual void Write(std::string frame) = 0;
  // After all frames written before; 0 drops the connection at once.
  virtual void Close(int code) = 0;
};

}  // namespace racer::server
