#include "server/numbered_pushes.h"

#include <algorithm>
#include <boost/json.hpp>

#include "engine/base/find_value.h"
#include "engine/data/encoding.h"
#include "server/player_state.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using server_api_params::GeneralMsgData;

namespace {

constexpr std::uint32_t ChunkSize = 64;  // pushes of a topic in a file
constexpr std::uint32_t MaxKept = 512;

using Numbers = std::map<int, std::uint32_t>;  // by topic
Numbers& GetLast(Player& player) { return GetState<Numbers>(player, "topics"); }

std::uint32_t GetChunkOf(std::uint32_t number) { return (number - 1) / ChunkSize; }

std::string_view GetChat(std::string_view sender) { return sender.substr(0, sender.find(' ')); }

}  // namespace

json::object& NumberedPushes::GetChunk(int topic, std::uint32_t chunk) {
  return player.GetWorld().store.Get("pushes",
                                     fmt::format("{}-{}-{}", player.GetUserId(), topic, chunk));
}

std::uint32_t NumberedPushes::GetFirstNumber() const {
  const json::object& document = player.GetWorld().players.GetDocument(player.GetUserId());
  const json::value* beginning = document.if_contains("numbersFrom");
  return beginning ? beginning->to_number<std::uint32_t>() : 0;
}

// Returns the topic's next number. Skips some numbers if the server was killed, because it may have
// used numbers that were not saved. Games that have received those numbers would ignore new pushes
// with the same numbers.
std::uint32_t NumberedPushes::TakeNumber(int topic) {
  std::uint32_t& last = GetLast(player)[topic];
  if (last == 0) last = GetFirstNumber();
  if (const std::uint32_t ends = player.GetWorld().crashCount) {
    const bool isNew = std::exchange(GetState<Numbers>(player, "topicEnds")[topic], ends) != ends;
    if (isNew && last > GetFirstNumber()) last = (GetChunkOf(last) + 2) * ChunkSize;
  }
  return ++last;
}

GeneralMsgData NumberedPushes::Add(int topic, EventName event, std::string data,
                                   const std::string& sender) {
  Senders& senders = GetSenders(topic);
  const std::uint32_t number = TakeNumber(topic);
  GeneralMsgData push;
  push.set_event(std::string(event));
  push.set_topic(static_cast<server_api_params::TopicType>(topic));
  push.set_seqid(number);
  push.set_data(std::move(data));
  GetChunk(topic, GetChunkOf(number))[std::to_string(number)] =
      engine::EncodeBase64(push.SerializeAsString());
  senders[sender].push_back(number);
  MakeRoom(topic);
  return push;
}

NumberedPushes::Senders& NumberedPushes::GetSenders(int topic) {
  const auto [found, isNew] =
      GetState<std::map<int, Senders>>(player, "keptPushes").try_emplace(topic);
  if (isNew) LoadOldFormat(topic, found->second);
  return found->second;
}

// Finds the topic's pushes in data from older versions, which did not store the senders. Drops the
// pushes that the game no longer needs.
void NumberedPushes::LoadOldFormat(int topic, Senders& senders) {
  const Numbers& all = GetLast(player);
  const auto* const last = engine::FindValue(all, topic);
  if (!last) return;
  const Numbers& forgotten = ReadState<Numbers>(player, "forgottenTopics");
  const auto* const found = engine::FindValue(forgotten, topic);
  for (std::uint32_t number = *last - std::min(*last, MaxKept); number++ < *last;) {
    if (found && number <= *found) {
      Drop(topic, number);
    } else if (Find(topic, number)) {
      senders[""].push_back(number);
    }
  }
}

// If the topic is full, drops the oldest push of the sender with the most pushes, in the chat with
// the most pushes. Chats are compared before senders, because a program can write in a chat under
// many names.
void NumberedPushes::MakeRoom(int topic) {
  Senders& senders = GetSenders(topic);
  std::size_t count = 0;
  std::map<std::string_view, std::size_t> chats;
  for (const auto& [sender, numbers] : senders) {
    count += numbers.size();
    chats[GetChat(sender)] += numbers.size();
  }
  if (count <= MaxKept) return;
  // If several senders have the most pushes, chooses the sender of the oldest push.
  const auto most = std::ranges::max_element(senders, {}, [&](const auto& entry) {
    const auto& [sender, numbers] = entry;
    return std::tuple(chats[GetChat(sender)], numbers.size(), -std::int64_t{numbers.front()});
  });
  std::vector<std::uint32_t>& numbers = most->second;
  Drop(topic, numbers.front());
  numbers.erase(numbers.begin());
  if (numbers.empty()) senders.erase(most);
}

void NumberedPushes::Drop(int topic, std::uint32_t number) {
  GetChunk(topic, GetChunkOf(number)).erase(std::to_string(number));
}

std::optional<GeneralMsgData> NumberedPushes::Find(int topic, std::uint32_t number) {
  if (number == 0) return std::nullopt;
  const json::value* kept = GetChunk(topic, GetChunkOf(number)).if_contains(std::to_string(number));
  GeneralMsgData push;
  if (!kept || !push.ParseFromString(*engine::DecodeBase64(kept->as_string()))) return std::nullopt;
  return push;
}

void NumberedPushes::DropTopic(int topic) {
  for (const auto& [sender, numbers] : std::exchange(GetSenders(topic), {})) {
    for (const std::uint32_t number : numbers) Drop(topic, number);
  }
}

std::map<int, NumberedPushes::Topic> NumberedPushes::GetTopics() {
  std::map<int, Topic> topics;
  // Includes topics without pushes, because the game may have numbers from another server, or from
  // before the player's state was lost. It must receive the current numbers.
  const auto* names = server_api_params::TopicType_descriptor();
  for (int i = 0; i < names->value_count(); ++i) {
    topics[names->value(i)->number()].last = GetFirstNumber();
  }
  for (const auto& [topic, last] : GetLast(player)) {
    Topic& found = topics[topic];
    found.last = last;
    for (const auto& [sender, numbers] : GetSenders(topic)) {
      found.kept.insert(numbers.begin(), numbers.end());
    }
  }
  return topics;
}

}  // namespace racer::server
