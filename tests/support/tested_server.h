#pragma once

#include <limits>
#include <vector>

#include "proto/ws.pb.h"
#include "server/event_name.h"
#include "server/local_server.h"

namespace racer::server {
class GameSession;
class Connection;
struct PlayerConnections;
}  // namespace racer::server

namespace racer::test {

// The local server, with methods that simulate faults and updates. They affect all connected
// players, and take effect in the order of the calls.
class TestedServer : public server::LocalServer {
 public:
  using LocalServer::LocalServer;

  void Push(server::EventName event, const google::protobuf::Message* message = nullptr);
  // Sends a push with a sequence number. The server also stores the push, so that the game can
  // request it again if it was lost.
  void PushNumbered(server_api_params::TopicType topic, server::EventName event,
                    const google::protobuf::Message* message = nullptr);
  // Stores the next `count` numbered pushes without sending them, as if they were lost.
  void LoseNumberedPushes(int count);
  // Sends each numbered push twice.
  void SetIsRepeating(bool value);
  // Swaps each pair of numbered pushes.
  void SetIsReordering(bool value);
  // Sends nothing more on the current connections. If `ignoresRequests`, also ignores all requests
  // that arrive on them.
  void StopResponding(bool ignoresRequests);
  // Keeps back all pushes until the next call with false, which sends them.
  void DelayPushes(bool value);
  // Sends each answer twice.
  void SetAnswersTwice(bool value);
  // Varies everything that the server sends as far as the protocol allows. The seed decides how; 0
  // turns the variations off.
  void VaryProtocol(std::uint64_t seed);
  // Refuses all requests.
  void SetRefusesAll(bool value);
  // Closes the connections with the code; 0 drops them without a close frame.
  void Disconnect(int code);
  // Logs all players out, as if they had signed in on another device.
  void Kick();
  // Refuses connections with this HTTP status; 0 accepts them again.
  void Refuse(int status);
  // Lets the next `count` downloads fail. By default, all fail until the next call with 0.
  void FailDownloads(int count = std::numeric_limits<int>::max());
  // Speeds up races by this factor.
  void SetRaceSpeed(int value);
  // If `value` is true, races go on, but their players receive no frames.
  void HoldFrames(bool value);
  // Closes the connections to races, as Disconnect closes the connections to the game.
  void DisconnectRaces(int code);
  // Replaces a table's content and announces its next version.
  void AnnounceTable(std::string name, std::string content);
  // Announces a new text under the asset's name. The game downloads a required asset before the
  // player can enter, and an optional asset while the player plays.
  void AnnounceAsset(std::string name, std::string content, bool isRequired = true);

  // Returns what has arrived since the last call, in order: the names of events and the paths of
  // HTTP requests.
  std::vector<std::string> TakeRequestLog();

 private:
  void ForAll(std::function<void(server::GameSession&)> action);
  void Close(std::weak_ptr<server::Connection> server::PlayerConnections::*connection, int code);

  std::map<std::string, std::string> offers;  // texts of announced assets by name
};

}  // namespace racer::test
