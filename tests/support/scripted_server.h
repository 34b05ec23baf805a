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

// A client's connection, for a server that reads and writes in a fixed sequence.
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

// A server on loopback that runs one session after the other on its own thread.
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
