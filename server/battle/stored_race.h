#pragma once

#include "server/battle/battle_room.h"
#include "server/player_state.h"

// Convert the protobuf messages in a stored race from and to base64 text.
namespace server_api_params {
bool ParseText(std::string_view text, google::protobuf::Message& message);
std::string PrintText(const google::protobuf::Message& message);
}  // namespace server_api_params

namespace racer::server {

// The race that a player is in or waits for. It continues after a restart of the server.
struct StoredRace {
  RoomPlan plan;           // `roomId` is empty if there is no race
  std::int64_t begun = 0;  // when the race started, in milliseconds since 1970
  bool isSought = false;   // matchmaking is still running
  BOOST_DESCRIBE_CLASS(StoredRace, (), (plan, begun, isSought), (), ())

  static StoredRace& Of(Player& player) { return GetState<StoredRace>(player, "race"); }
  static const StoredRace& Read(Player& player) { return ReadState<StoredRace>(player, "race"); }
};

}  // namespace racer::server
