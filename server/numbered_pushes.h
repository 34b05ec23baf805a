#pragma once

#include <boost/json/object.hpp>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "proto/ws.pb.h"
#include "server/event_name.h"

namespace racer::server {

class Player;

// What was pushed to a player under numbers, by topic. A few hundred of each are kept, for a game
// that missed some or comes later. Whoever has sent the most of them makes room for new ones, so
// that nobody pushes out what others have to say.
class NumberedPushes {
 public:
  explicit NumberedPushes(Player& player) : player(player) {}

  // The sender: "CHAT WRITER", or nobody in particular.
  server_api_params::GeneralMsgData Add(int topic, EventName event, std::string data,
                                        const std::string& sender = {});
  std::optional<server_api_params::GeneralMsgData> Find(int topic, std::uint32_t number);

  // The game has all that the topic told so far, and a new device of the player needs none of it.
  void Forget(int topic);

  struct Topic {
    std::uint32_t last = 0;
    std::set<std::uint32_t> kept;  // others are gone
    std::uint32_t GetForgotten() const { return kept.empty() ? last : *kept.begin() - 1; }
  };
  std::map<int, Topic> GetTopics();

 private:
  // The numbers that are kept, by sender.
  using Senders = std::map<std::string, std::vector<std::uint32_t>>;
  Senders& GetSenders(int topic);
  void TakeOver(int topic, Senders& senders);
  void MakeRoom(int topic);
  void Drop(int topic, std::uint32_t number);
  std::uint32_t TakeNumber(int topic);
  boost::json::object& GetChunk(int topic, std::uint32_t chunk);
  // The number after which the player's topics began.
  std::uint32_t GetBeginning() const;

  Player& player;
};

}  // namespace racer::server
