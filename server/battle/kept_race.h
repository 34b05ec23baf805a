#pragma once

#include "server/battle/battle_room.h"
#include "server/player_state.h"

// Messages in it are kept as text.
namespace server_api_params {
bool ParseText(std::string_view text, google::protobuf::Message& message);
std::string PrintText(const google::protobuf::Message& message);
}  // namespace server_api_params

namespace racer::server {

// The race that a player is in or waits for. It goes on after a restart of the server.
struct KeptRace {
  RoomPlan plan;           // without a room when there is none
  std::int64_t begun = 0;  // in milliseconds
  bool isSought = false;   // it was not found yet
  BOOST_DESCRIBE_CLASS(KeptRace, (), (plan, begun, isSought), (), ())

  static KeptRace& Of(Player& player) { return GetState<KeptRace>(player, "race"); }
  static const KeptRace& Read(Player& player) { return ReadState<KeptRace>(player, "race"); }
};

}  // namespace racer::server
