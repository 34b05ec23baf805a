#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/math/random.h"
#include "proto/ws.pb.h"

namespace racer::server {
class GameSession;
class Player;
struct Occasion;
}  // namespace racer::server

namespace racer::test {

// Varies what the local server sends as far as the protocol allows: splits, merges, reorders,
// repeats and omits pushes. The seed decides how.
class FreeSpeech {
 public:
  explicit FreeSpeech(std::uint64_t seed) : random(seed), namesSeats(IsLucky(2)) {}

  using Pushes = std::vector<server_api_params::GeneralMsgData>;
  void Tell(server::GameSession& session, const server::Occasion& occasion, Pushes pushes);
  // Replaces the room's name in results by another one, always in the same way.
  void NameSeats(std::string_view event, std::string& bytes) const;

 private:
  // The state that a game received at its launch, without the topics that have changed since.
  struct Heard {
    std::map<std::string, std::string> told;  // data by event
    std::set<std::string> confirmed;          // events that the game has confirmed
  };

  bool IsLucky(int chance) { return random.Range(0, chance) == 0; }
  void LeaveOut(const server::Occasion& occasion, Pushes& pushes);
  void LeaveOutKnown(Heard& heard, Pushes& pushes);
  void Remember(const server::Occasion& occasion, Heard& heard, const Pushes& pushes);
  void RepeatResult(const server::Occasion& occasion, server::Player& player, Pushes& pushes);
  void Rephrase(Pushes& pushes);
  server_api_params::GeneralMsgData CutOff(server_api_params::GeneralMsgData push,
                                           google::protobuf::Message& message);
  void Mix(google::protobuf::Message& message, bool isUnordered);
  void MixTopics(Pushes& pushes);
  void Write(server::GameSession& session, const server::Occasion& occasion,
             const server_api_params::GeneralMsgData& push);

  engine::Random random;
  const bool namesSeats;  // whether results name the seat instead of the room
  std::map<const server::Player*, Heard> games;
  std::map<const server::Player*, server_api_params::GeneralMsgData> results;  // each player's last
  std::map<const server::Player*, std::map<std::string, std::shared_ptr<Pushes>>> waiting;
};

}  // namespace racer::test
