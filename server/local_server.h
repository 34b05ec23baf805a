#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <limits>
#include <memory>
#include <string>

#include "proto/ws.pb.h"
#include "server/event_name.h"

namespace racer::server {

class Player;

struct ServerOptions {
  std::filesystem::path dataFolder;      // where players are kept; a restart goes on from them
  std::uint16_t port = 0;                // 0 takes any free one
  std::uint64_t seed = 0;                // of all chance; 0 takes another each time
  std::function<void(Player&)> welcome;  // gives new players more than the usual, before they come
  bool keepsJournal = false;             // for TakeJournal
};

// The far side of all connections, for play without a network and for tests: accounts, the main
// socket, tables and files, on loopback. It works on a thread of its own; the game speaks to it as
// to any other server. All calls here are safe from any thread and take effect in their order.
class LocalServer {
 public:
  explicit LocalServer(ServerOptions options);
  ~LocalServer();
  LocalServer(const LocalServer&) = delete;
  LocalServer& operator=(const LocalServer&) = delete;

  std::uint16_t GetPort() const;
  std::string GetHttpUrl() const;    // "http://127.0.0.1:…"
  std::string GetSocketUrl() const;  // "ws://127.0.0.1:…"

  // Controls for tests. They concern all players who are connected.
  void Push(EventName event, const google::protobuf::Message* message = nullptr);
  // Numbered: kept in the topic and pulled when it went missing.
  void PushNumbered(server_api_params::TopicType topic, EventName event,
                    const google::protobuf::Message* message = nullptr);
  // So many numbered pushes are kept but not sent.
  void Withhold(int count);
  // Numbered pushes are sent twice, or each second one before the first.
  void SetIsRepeating(bool value);
  void SetIsReordering(bool value);
  // Nothing that is sent to the game arrives any more, until the connection is cut: neither answers
  // nor, when the server is deaf, what the game asks.
  void Interrupt(bool isDeaf);
  // Pushes wait, and come when they are let go.
  void HoldAnswers(bool value);
  // Each answer comes twice.
  void SetAnswersTwice(bool value);
  // Whatever games ask for is refused.
  void SetRefusesAll(bool value);
  // Closes with the code; 0 drops the connection without a word.
  void Cut(int code);
  void Kick();
  // Connections are refused with this HTTP status; 0 lets them in again.
  void Refuse(int status);
  // The next downloads fail: so many of them, or all until it is called with 0.
  void RefuseDownloads(int count = std::numeric_limits<int>::max());
  // Races run so many times as fast.
  void SetRaceSpeed(int value);
  // Races go on by one frame. From the first call on they do so only when told.
  void StepRaces();
  // Races go on, but their players hear nothing of it.
  void HoldFrames(bool value);
  // Closes the battle sockets, as Cut does the main ones.
  void CutRaces(int code);
  // Replaces a table's content and announces its next version.
  void AnnounceTable(std::string name, std::string content);

  // Announces a newer text under the asset's name. The game lets nobody in before it has what is
  // required; the rest comes while he plays.
  void OfferAsset(std::string name, std::string content, bool isRequired = true);

  // What arrived, in order: the names of events and the paths of HTTP requests.
  std::vector<std::string> TakeJournal();

 private:
  class Implementation;
  std::unique_ptr<Implementation> implementation;
};

}  // namespace racer::server
