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

// The numbered pushes to a player, by topic. Stores a few hundred pushes per topic, for a game that
// has missed some or connects later. If there are more, drops the oldest push of the sender with
// the most pushes, so that no player can crowd out the others.
class NumberedPushes {
 public:
  explicit NumberedPushes(Player& player) : player(player) {}

  // `sender` is "CHAT_ID WRITER_ID" for chat messages, otherwise empty.
  server_api_params::GeneralMsgData Add(int topic, EventName event, std::string data,
                                        const std::string& sender = {});
  std::optional<server_api_params::GeneralMsgData> Find(int topic, std::uint32_t number);

  // Drops the topic's stored pushes. Call it when the game has received them, and a new device of
  // the player does not need them.
  void DropTopic(int topic);

  struct Topic {
    std::uint32_t last = 0;
    std::set<std::uint32_t> kept;  // numbers that are still stored
    std::uint32_t GetForgotten() const { return kept.empty() ? last : *kept.begin() - 1; }
  };
  std::map<int, Topic> GetTopics();

 private:
  // The stored numbers by sender.
  using Senders = std::map<std::string, std::vector<std::uint32_t>>;
  Senders& GetSenders(int topic);
  void LoadOldFormat(int topic, Senders& senders);
  void MakeRoom(int topic);
  void Drop(int topic, std::uint32_t number);
  std::uint32_t TakeNumber(int topic);
  boost::json::object& GetChunk(int topic, std::uint32_t chunk);
  // The numbers of all topics start after this number.
  std::uint32_t GetFirstNumber() const;

  Player& player;
};

}  // namespace racer::server
