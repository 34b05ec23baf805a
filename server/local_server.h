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
  std::filesystem::path dataFolder;      // where players are kept; a restart goes on from them
  std::uint16_t port = 0;                // 0 takes any free one
  std::uint64_t seed = 0;                // of all chance; 0 takes another each time
  std::function<void(Player&)> welcome;  // gives new players more than the usual, before they come
  bool keepsJournal = false;             // of all that games ask for; for tests
};

// The far side of all connections, for play without a network and for tests: accounts, the main
// socket, tables and files, on loopback. It works on a thread of its own; the game speaks to it as
// to any other server.
class LocalServer {
 public:
  explicit LocalServer(ServerOptions options);
  ~LocalServer();
  LocalServer(const LocalServer&) = delete;
  LocalServer& operator=(const LocalServer&) = delete;

  std::uint16_t GetPort() const;
  std::string GetHttpUrl() const;    // "http://127.0.0.1:…"
  std::string GetSocketUrl() const;  // "ws://127.0.0.1:…"

  // On the server's thread between two requests, in the order of these calls. From any thread.
  void Do(std::function<void(World&)> action);
  // Races go on by one frame. From the first call on they do so only when told.
  void StepRaces();

 private:
  class Implementation;
  std::unique_ptr<Implementation> implementation;
};

}  // namespace racer::server
