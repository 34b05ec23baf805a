#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

namespace racer::server {

class Player;
struct World;

struct ServerOptions {
  std::filesystem::path dataFolder;      // where players are stored across restarts
  std::uint16_t port = 0;                // 0 uses any free port
  std::uint64_t seed = 0;                // for all random numbers; 0 uses a new seed each time
  std::function<void(Player&)> welcome;  // prepares new players before their first login
  bool keepsJournal = false;             // of all requests, for tests
};

// A game server on loopback, for playing without a network and for tests. It provides accounts, the
// main socket, races, tables and files. It runs on a separate thread, and the game communicates
// with it as with any other server.
class LocalServer {
 public:
  explicit LocalServer(ServerOptions options);
  ~LocalServer();
  LocalServer(const LocalServer&) = delete;
  LocalServer& operator=(const LocalServer&) = delete;

  std::uint16_t GetPort() const;
  std::string GetHttpUrl() const;    // "http://127.0.0.1:…"
  std::string GetSocketUrl() const;  // "ws://127.0.0.1:…"

  // Runs the action on the server's thread, between two requests and in the order of the calls. Can
  // be called from any thread.
  void Do(std::function<void(World&)> action);
  // Advances all races by one frame. After the first call, races advance only through this
  // function.
  void StepRaces();

 private:
  class Implementation;
  std::unique_ptr<Implementation> implementation;
};

}  // namespace racer::server
