#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace racer::test {

// The client has left.
class ClientGone : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// One connection of a client, as a server sees it that does one thing after the other.
class ServerSession {
 public:
  std::string GetTarget() const;
  std::string GetHeader(std::string_view name) const;  // empty when it was not sent
  std::string Read();                                  // throws ClientGone
  void Write(const std::string& frame);
  void Close(int code);

 private:
  friend class ScriptedServer;
  struct Connection;
  explicit ServerSession(Connection& connection) : connection(connection) {}
  Connection& connection;
};

// A server on loopback whose sessions follow each other on a thread of its own.
class ScriptedServer {
 public:
  using Script = std::function<void(ServerSession&)>;
  explicit ScriptedServer(std::vector<Script> scripts);
  ~ScriptedServer();

 private:
  struct Door;
  std::unique_ptr<Door> door;
  std::thread thread;

 public:
  const std::string url;
};

}  // namespace racer::test
