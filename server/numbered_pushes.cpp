#include "server/numbered_pushes.h"

#include <algorithm>
#include <boost/json.hpp>

#include "engine/data/encoding.h"
#include "server/player_state.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using server_api_params::GeneralMsgData;

namespace {

// Pushes of a topic stand in files of so many, of which the newest stay.
constexpr std::uint32_t ChunkSize = 64, Chunks = 8;

using Numbers = std::map<int, std::uint32_t>;  // by topic
Numbers& GetLast(Player& player) { return GetState<Numbers>(player, "topics"); }
Numbers& GetForgotten(Player& player) { return GetState<Numbers>(player, "forgottenTopics"); }

std::uint32_t GetChunkOf(std::uint32_t number) { return (number - 1) / ChunkSize; }

}  // namespace

json::object& NumberedPushes::GetChunk(int topic, std::uint32_t chunk) {
  return player.GetWorld().store.Get("pushes",
                                     fmt::format("{}-{}-{}", player.GetUserId(), topic, chunk));
}

std::uint32_t NumberedPushes::GetBeginning() const {
  const json::object& document = player.GetWorld().players.GetDocument(player.GetUserId());
  const json::value* beginning = document.if_contains("numbersFrom");
  return beginning ? beginning->to_number<std::uint32_t>() : 0;
}

// A world that broke off may have given out numbers that it does not know of: games that have heard
// them would take new pushes for old ones.
std::uint32_t NumberedPushes::TakeNumber(int topic) {
  std::uint32_t& last = GetLast(player)[topic];
  if (last == 0) last = GetBeginning();
  if (const std::uint32_t ends = player.GetWorld().brokenEnds) {
    const bool isNews = std::exchange(GetState<Numbers>(player, "topicEnds")[topic], ends) != ends;
    if (isNews && last > GetBeginning()) last = (GetChunkOf(last) + 2) * ChunkSize;
  }
  return ++last;
}

GeneralMsgData NumberedPushes::Add(int topic, EventName event, std::string data) {
  const std::uint32_t number = TakeNumber(topic);
  GeneralMsgData record;
  record.set_event(std::string(event));
  record.set_topic(static_cast<server_api_params::TopicType>(topic));
  record.set_seqid(number);
  record.set_data(std::move(data));
  const std::uint32_t chunk = GetChunkOf(number);
  GetChunk(topic, chunk)[std::to_string(number)] = engine::EncodeBase64(record.SerializeAsString());
  if ((number - 1) % ChunkSize == 0) {
    // The one before may have been left out.
    for (const std::uint32_t old : {Chunks, Chunks + 1}) {
      if (chunk >= old) GetChunk(topic, chunk - old).clear();
    }
  }
  return record;
}

std::optional<GeneralMsgData> NumberedPushes::Find(int topic, std::uint32_t number) {
  if (number == 0) return std::nullopt;
  const json::value* kept = GetChunk(topic, GetChunkOf(number)).if_contains(std::to_string(number));
  GeneralMsgData record;
  if (!kept || !record.ParseFromString(*engine::DecodeBase64(kept->as_string())))
    return std::nullopt;
  return record;
}

void NumberedPushes::Forget(int topic) {
  const Numbers& last = GetLast(player);
  if (last.contains(topic)) GetForgotten(player)[topic] = last.at(topic);
}

std::map<int, NumberedPushes::Range> NumberedPushes::GetTopics() {
  std::map<int, Range> topics;
  const std::uint32_t beginning = GetBeginning();
  // A game that counted in another world, or before the player's state was lost, must hear where
  // all topics stand now.
  const auto* names = server_api_params::TopicType_descriptor();
  for (int i = 0; i < names->value_count(); ++i) {
    topics[names->value(i)->number()] = {beginning, beginning};
  }
  const Numbers& forgotten = GetForgotten(player);
  for (const auto& [topic, last] : GetLast(player)) {
    const std::uint32_t chunk = GetChunkOf(last);
    const auto told = forgotten.find(topic);
    topics[topic] = {last,
                     std::max({beginning, chunk < Chunks ? 0 : (chunk - Chunks + 1) * ChunkSize,
                               told == forgotten.end() ? 0 : told->second})};
  }
  return topics;
}

}  // namespace racer::server
