#pragma once

#include <limits>
#include <vector>

#include "proto/ws.pb.h"
#include "server/event_name.h"
#include "server/local_server.h"

namespace racer::server {
class GameSession;
class Line;
struct PlayerLines;
}  // namespace racer::server

namespace racer::test {

// The local server with levers that disturb it. They concern all players who are connected, and
// take effect in their order.
class TestedServer : public server::LocalServer {
 public:
  using LocalServer::LocalServer;

  void Push(server::EventName event, const google::protobuf::Message* message = nullptr);
  // Numbered: kept in the topic and pulled when it went missing.
  void PushNumbered(server_api_params::TopicType topic, server::EventName event,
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
  // Tells everything as another server might, which keeps to the messages and promises no more. How
  // follows from the seed; 0: as usual.
  void TakeLiberties(std::uint64_t seed);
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
  // Races go on, but their players hear nothing of it.
  void HoldFrames(bool value);
  // Closes the battle sockets, as Cut does the main ones.
  void CutRaces(int code);
  // Replaces a table's content and announces its next version.
  void AnnounceTable(std::string name, std::string content);
  // Announces a newer text under the asset's name. The game lets nobody in before it has what is
  // required; the rest comes while he plays.
  void OfferAsset(std::string name, std::string content, bool isRequired = true);

  // What has arrived since the last time, in order: the names of events and the paths of HTTP
  // requests.
  std::vector<std::string> TakeJournal();

 private:
  void ForAll(std::function<void(server::GameSession&)> action);
  void Close(std::weak_ptr<server::Line> server::PlayerLines::*line, int code);

  std::map<std::string, std::string> offers;  // newer assets by name
};

}  // namespace racer::test
