#pragma once

#include <boost/asio/io_context.hpp>
#include <cstdint>
#include <memory>
#include <string>

#include "server/connection.h"

namespace racer::server {

// Accepts the games' connections on loopback, answers HTTP requests and opens WebSockets. Clients
// that are idle or overload the server are delayed or dropped, so that other clients do not wait
// for them.
class ConnectionListener {
 public:
  // `body` is shared, not copied, because many downloads send the same text, and some clients never
  // read it.
  struct Answer {
    int status = 500;
    std::shared_ptr<const std::string> body;
  };
  // Implemented by the server that the connections are for.
  class Host {
   public:
    virtual ~Host() = default;
    virtual Answer Respond(const std::string& target, const std::string& body) = 0;
    // Serves a WebSocket. Returns when it has closed.
    virtual boost::asio::awaitable<void> Play(std::shared_ptr<Connection> connection) = 0;
    virtual std::size_t CountPlayers() const = 0;
  };

  explicit ConnectionListener(Host& host);
  // Must run after the destructor of the context that was passed to Open.
  ~ConnectionListener();

  // Starts to accept connections on this port, or on any free port if it is 0. Returns the port.
  std::uint16_t Open(boost::asio::io_context& context, std::uint16_t port);

 private:
  class Implementation;
  const std::unique_ptr<Implementation> implementation;
};

}  // namespace racer::server
