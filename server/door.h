#pragma once

#include <boost/asio/io_context.hpp>
#include <cstdint>
#include <memory>
#include <string>

#include "server/line.h"

namespace racer::server {

// Where games come in, on loopback: what they ask for by HTTP is answered, and they open their
// lines. Who asks for too much, or for nothing, makes room for others.
class Door {
 public:
  // Many downloads share one text, and some never read it.
  struct Answer {
    int status = 500;
    std::shared_ptr<const std::string> body;
  };
  // Who stands behind it.
  class Host {
   public:
    virtual ~Host() = default;
    virtual Answer Respond(const std::string& target, const std::string& body) = 0;
    // As long as the line is open.
    virtual boost::asio::awaitable<void> Play(std::shared_ptr<Line> line) = 0;
    virtual std::size_t CountPlayers() const = 0;
  };

  explicit Door(Host& host);
  // After the context that it was opened in.
  ~Door();

  // Gives the port, which is any free one instead of 0.
  std::uint16_t Open(boost::asio::io_context& context, std::uint16_t port);

 private:
  class Hall;
  const std::unique_ptr<Hall> hall;
};

}  // namespace racer::server
