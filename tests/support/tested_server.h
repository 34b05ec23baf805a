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

// The local server with controls that disturb it. They affect all connected players, and take
// effect in the order of the calls.
class TestedServer : public server::LocalServer {
 public:
  using LocalServer::LocalServer;

  void Push(server::EventName event, const google::protobuf::Message* message = nullptr);
  // Numbered pushes are kept in their topic, so that the game can request those that were lost.
  void PushNumbered(server_api_params::TopicType topic, server::EventName event,
                    const google::protobuf::Message* message = nullptr);
  // Keeps the next `count` numbered pushes without sending them.
  void LoseNumberedPushes(int count);
  // Sends each numbered push twice, or swaps each pair of them.
  void SetIsRepeating(bool value);
  void SetIsReordering(bool value);
  // The game receives nothing until the connection is cut. If the server is deaf, it receives no
  // requests either.
  void StopResponding(bool ignoresRequests);
  // Delays all pushes until it is called with false.
  void DelayPushes(bool value);
  // Sends each answer twice.
  void SetAnswersTwice(bool value);
  // Varies everything that the server sends as far as the protocol allows. The seed decides how; 0
  // turns it off.
  void VaryProtocol(std::uint64_t seed);
  // Refuses all requests.
  void SetRefusesAll(bool value);
  // Closes the connections with the code; 0 drops them without a close frame.
  void Disconnect(int code);
  void Kick();
  // Refuses connections with this HTTP status; 0 accepts them again.
  void Refuse(int status);
  // Fails so many of the next downloads, or all until it is called with 0.
  void FailDownloads(int count = std::numeric_limits<int>::max());
  // Speeds up races by this factor.
  void SetRaceSpeed(int value);
  // Races go on, but their players receive no frames.
  void HoldFrames(bool value);
  // Closes the battle sockets, as Cut does the main ones.
  void DisconnectRaces(int code);
  // Replaces a table's content and announces its next version.
  void AnnounceTable(std::string name, std::string content);
  // Announces a new text under the asset's name. Players cannot enter the game until required
  // assets are downloaded. Others are downloaded while they play.
  void AnnounceAsset(std::string name, std::string content, bool isRequired = true);

  // Returns what has arrived since the last call, in order: the names of events and the paths of
  // HTTP requests.
  std::vector<std::string> TakeRequestLog();

 private:
  void ForAll(std::function<void(server::GameSession&)> action);
  void Close(std::weak_ptr<server::Connection> server::PlayerConnections::*connection, int code);

  std::map<std::string, std::string> offers;  // newer assets by name
};

}  // namespace racer::test
