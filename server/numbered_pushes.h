#pragma once

#include <boost/json/object.hpp>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "proto/ws.pb.h"
#include "server/event_name.h"

namespace racer::server {

class Player;

// What was pushed to a player under numbers, by topic. The newest few hundred of each are kept, for
// a game that missed some or comes later.
class NumberedPushes {
 public:
  explicit NumberedPushes(Player& player) : player(player) {}

  server_api_params::GeneralMsgData Add(int topic, EventName event, std::string data);
  std::optional<server_api_params::GeneralMsgData> Find(int topic, std::uint32_t number);

  // The game has all that the topic told so far, and a new device of the player needs none of it.
  void Forget(int topic);

  struct Range {
    std::uint32_t last = 0, forgotten = 0;  // numbers up to this one are no longer kept
    bool Has(std::uint32_t number) const { return number > forgotten && number <= last; }
  };
  std::map<int, Range> GetTopics();

 private:
  std::uint32_t TakeNumber(int topic);
  boost::json::object& GetChunk(int topic, std::uint32_t chunk);
  // The number after which the player's topics began.
  std::uint32_t GetBeginning() const;

  Player& player;
};

}  // namespace racer::server
