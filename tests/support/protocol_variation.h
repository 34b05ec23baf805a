#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/random.h"
#include "proto/ws.pb.h"

namespace racer::server {
class GameSession;
class Player;
struct PushReason;
}  // namespace racer::server

namespace racer::test {

// Varies what the local server sends as far as the protocol allows: splits, merges, reorders,
// repeats and omits pushes. The seed decides how.
class ProtocolVariation {
 public:
  // The error message of refusals while the game's state was outdated, because pushes were delayed.
  // The game could not know that the server would refuse the request.
  static constexpr std::string_view OutdatedState = "outdated state";

  explicit ProtocolVariation(std::uint64_t seed) : random(seed), renamesRooms(OneIn(2)) {}

  using Pushes = std::vector<server_api_params::GeneralMsgData>;
  void Push(server::GameSession& session, const server::PushReason& reason, Pushes pushes);
  // Renames the room in results. The same room always gets the same new name.
  void RenameRooms(std::string_view event, std::string& bytes) const;

 private:
  // The state that a game received at its launch, without the topics that have changed since.
  struct KnownState {
    std::map<std::string, std::string> data;  // message bytes by event
    std::set<std::string> confirmed;          // events that the game has confirmed
  };

  struct DelayedTopic {
    Pushes pushes;
    double sentAt = -1;  // when the last delayed pushes were sent; seconds
  };

  bool OneIn(int chance) { return random.Range(0, chance) == 0; }
  bool IsOutdated(const server::Player& player);
  void OmitOptional(const server::PushReason& reason, Pushes& pushes);
  void OmitKnown(KnownState& known, Pushes& pushes);
  void Remember(const server::PushReason& reason, KnownState& known, const Pushes& pushes);
  void RepeatResult(const server::PushReason& reason, server::Player& player, Pushes& pushes);
  void VaryPush(Pushes& pushes);
  server_api_params::GeneralMsgData SplitOff(server_api_params::GeneralMsgData push,
                                             google::protobuf::Message& message);
  void Shuffle(google::protobuf::Message& message, bool isUnordered);
  void ShuffleTopics(Pushes& pushes);
  void Write(server::GameSession& session, const server::PushReason& reason,
             const server_api_params::GeneralMsgData& push);

  engine::Random random;
  const bool renamesRooms;  // true for half of the seeds
  std::map<const server::Player*, KnownState> games;
  std::map<const server::Player*, server_api_params::GeneralMsgData> results;  // last race result
  std::map<const server::Player*, std::map<std::string, std::shared_ptr<DelayedTopic>>> delayed;
};

}  // namespace racer::test
