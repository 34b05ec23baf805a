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

// Tells players what the local server says as any other server might that keeps to the messages: in
// other words, parts and orders, and no more than is promised. What it does follows from the seed.
class FreeSpeech {
 public:
  explicit FreeSpeech(std::uint64_t seed) : random(seed), namesSeats(IsLucky(2)) {}

  using Pushes = std::vector<server_api_params::GeneralMsgData>;
  void Tell(server::GameSession& session, const server::Occasion& occasion, Pushes pushes);
  // Names the seats in results in its own way, each time in the same.
  void NameSeats(std::string_view event, std::string& bytes) const;

 private:
  // What a game has surely heard since its launch, and nothing that concerns it since.
  struct Heard {
    std::map<std::string, std::string> told;  // its state, by event
    std::set<std::string> confirmed;          // by the game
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
  const bool namesSeats;  // in results, instead of the rooms that were told
  std::map<const server::Player*, Heard> games;
  std::map<const server::Player*, server_api_params::GeneralMsgData> results;  // each one's last
  std::map<const server::Player*, std::map<std::string, std::shared_ptr<Pushes>>> waiting;
};

}  // namespace racer::test
