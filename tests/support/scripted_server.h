#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace racer::test {

// Thrown when the client has disconnected.
class ClientDisconnected : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// A client's connection to a ScriptedServer. Reading and writing block the server's thread.
class ServerSession {
 public:
  std::string GetTarget() const;
  std::string GetHeader(std::string_view name) const;  // empty if it was not sent
  std::string Read();                                  // throws ClientDisconnected
  void Write(const std::string& frame);
  void Close(int code);

 private:
  friend class ScriptedServer;
  struct Connection;
  explicit ServerSession(Connection& connection) : connection(connection) {}
  Connection& connection;
};

// A server on loopback with its own thread. Accepts one client after the other, and calls the next
// script for each.
class ScriptedServer {
 public:
  using Script = std::function<void(ServerSession&)>;
  explicit ScriptedServer(std::vector<Script> scripts);
  ~ScriptedServer();

 private:
  struct Listener;
  std::unique_ptr<Listener> listener;
  std::thread thread;

 public:
  const std::string url;
};

}  // namespace racer::test
