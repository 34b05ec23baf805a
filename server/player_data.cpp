/*
 * Keeps parts of a player's state as protobuf messages, one for each event, which begin with the
 * content of the "push" lists in the server's asset files. These lists form a catalogue that is
 * read once. GetInitialMessage builds a message from an entry and fills in the times that follow
 * the clock. LoadedPush takes the player's message from the stored state or else from the initial
 * one, and writes it back under "pushes" when it has changed. A login step pushes the messages of
 * the whole catalogue.
 */
#include "server/player_data.h"

#include <boost/json.hpp>

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/data/asset_files.h"
#include "engine/data/asset_json.h"
#include "engine/data/read_asset.h"
#include "engine/data/text_form.h"
#include "engine/loop/time.h"
#include "proto/message_json.h"
#include "server/battle/battle_rules.h"
#include "server/items.h"
#include "server/period.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/server_data.h"
#include "server/timers.h"

namespace racer::server {

namespace json = boost::json;

namespace {

// A catalogue entry. `time` maps paths within `data` to the rules that FindTimes evaluates.
struct Push {
  const EventInfo* event = nullptr;
  std::string file, message;
  json::value data;
  json::object time;
};
using Catalogue = engine::OrderedMap<std::string, Push>;

// Throws if a push lacks its message or data, has an unknown member, or names another message than
// the event carries. Members that start with "//" are accepted and ignored.
void AddPush(const std::string& file, const json::object& push, Catalogue& catalogue) {
  const std::string event(push.at("event").as_string());
  for (const char* part : {"message", "data"}) {
    if (!push.contains(part))
      throw engine::UnknownName(fmt::format("no {} in the push", part), event);
  }
  for (const auto& member : push) {
    const std::string part(member.key());
    constexpr std::array Parts = {"event", "message", "data", "time"};
    if (std::ranges::count(Parts, part) == 0 && !part.starts_with("//"))
      throw engine::UnknownName("not a part of a push", part);
  }
  const std::string message(push.at("message").as_string());
  const EventInfo* const info = FindMainEvent(event);
  if (!info) throw engine::UnknownName("there is no event", event);
  if (info->push != message)
    throw engine::UnknownName("the event is pushed with another message", message);
  Push& entry = catalogue[event];
  entry = {info, file, message, push.at("data"), {}};
  if (const json::value* time = push.if_contains("time")) entry.time = time->as_object();
}

Catalogue ReadCatalogue() {
  Catalogue catalogue;
  for (const std::string& file : engine::ListAssetFiles("server/", ".json")) {
    const json::value content = engine::ParseAsset(file);
    const json::value* pushes = content.as_object().if_contains("push");
    if (!pushes) continue;
    engine::RunWithAssetErrors(file, [&] {
      for (const json::value& push : pushes->as_array()) AddPush(file, push.as_object(), catalogue);
    });
  }
  return catalogue;
}

const Catalogue& GetCatalogue() {
  // Entries stay at their addresses after this, which LoadedPush and the cache in
  // GetInitialMessage rely on.
  static const Catalogue catalogue = ReadCatalogue();
  return catalogue;
}

const Push& FindPush(std::string_view event) {
  if (const auto* const found = engine::FindValue(GetCatalogue(), std::string(event)))
    return *found;
  throw std::runtime_error(fmt::format("No initial content in assets/server/ for {}", event));
}

// Follows a path such as "list.2.end", where a step is an index in an array and a key in an
// object. Returns null for an invalid index or a step into a plain value. A missing key is added
// as null, so a time can be set where the data has no member for it.
json::value* Find(json::value& data, std::string_view path) {
  json::value* at = &data;
  while (at && !path.empty()) {
    const std::size_t dot = path.find('.');
    const std::string_view step = path.substr(0, dot);
    path = dot == std::string_view::npos ? std::string_view() : path.substr(dot + 1);
    std::size_t index = 0;
    if (at->is_array()) {
      at = engine::ParseText(step, index) && index < at->get_array().size()
               ? &at->get_array()[index]
               : nullptr;
    } else {
      at = at->is_object() ? &at->get_object()[step] : nullptr;
    }
  }
  return at;
}

// Returns a number for each rule [period, offset, delay]. It is the time `offset` seconds after the
// start of the current period, or the number of that period if `offset` is a text. If `period` is
// 0, the offset counts from now. A new period counts as current only after `delay` seconds.
std::vector<std::int64_t> FindTimes(const json::object& rules) {
  std::vector<std::int64_t> times;
  for (const auto& [path, rule] : rules) {
    const std::int64_t length = rule.at(0).as_int64();
    Period period = length ? Period::GetCurrent(length) : Period{0, Timers::Now()};
    const std::int64_t delay = rule.as_array().size() > 2 ? rule.at(2).as_int64() : 0;
    // With a period that starts at 1000 and a delay of 60, the previous period still counts at
    // 1030, and the new one from 1060.
    if (Timers::Now() < period.start + delay) period = Period::Get(period.number - 1, length);
    times.push_back(rule.at(1).is_string() ? period.number + 1
                                           : period.start + rule.at(1).as_int64());
  }
  return times;
}

// Holds one message of a player while it is in use. Callers change the message directly through
// the reference from Get, so changes are found by comparing its serialized form with `kept`.
class LoadedPush : public LoadedState {
 public:
  LoadedPush(Player& player, EventName event)
      : player(player), event(event), push(FindPush(event)) {
    Read();
  }

  google::protobuf::Message& Get() {
    // Until the state is stored, its times follow the clock, so it must be read each time.
    if (!isKept && !push.time.empty() && !HasChanged()) Read();
    return *message;
  }
  // Writing the message fixes its times, since Get no longer reads it again. Also returns false if
  // the state was changed but not written yet; Keep then stores it.
  bool Begin() {
    const bool isNew = !isKept && !HasChanged();
    if (isNew) Write();
    return isNew;
  }
  void Keep() override {
    if (HasChanged()) Write();
  }

 private:
  bool HasChanged() const { return message->SerializeAsString() != kept; }
  void Read() {
    const json::value* const state =
        player.ReadStoredState("pushes").if_contains(std::string_view(event));
    isKept = state != nullptr;
    if (state) {
      FromStoredJson(json::serialize(*state), *message);
    } else {
      message->CopyFrom(GetInitialMessage(event));
      if (const ScriptedPlayer* scripted = FindScriptedPlayer(player.GetUserId()))
        scripted->Fill(*message);
    }
    // Fills in a missing user id before `kept` is set, so that this does not count as a change.
    auto* const user = dynamic_cast<server_api_params::SyncUserInfoResp*>(message.get());
    if (user && user->userinfo().userid().empty())
      user->mutable_userinfo()->set_userid(player.GetUserId());
    kept = message->SerializeAsString();
  }
  void Write() {
    player.GetStoredState("pushes")[std::string_view(event)] = json::parse(ToJson(*message));
    kept = message->SerializeAsString();
    isKept = true;
  }

  Player& player;
  const EventName event;
  const Push& push;
  const std::unique_ptr<google::protobuf::Message> message = NewMessage(push.message);
  std::string kept;  // the message as last read or written
  bool isKept = false;
};

// The prefix separates these names from those of other features. The cast relies on it: under such
// a name, Player::Use must hold nothing but a LoadedPush.
LoadedPush& Use(Player& player, EventName event) {
  return static_cast<LoadedPush&>(player.Use(fmt::format("push {}", std::string_view(event)), [&] {
    return std::make_unique<LoadedPush>(player, event);
  }));
}

void PushAll(Player& player) {
  for (const auto& [event, push] : GetCatalogue()) {
    player.PushBytes(*push.event, GetPushed(player, *push.event).SerializeAsString());
  }
}
const LoginStep pushAll(0, &PushAll);

}  // namespace

google::protobuf::Message& GetPushed(Player& player, EventName event) {
  return Use(player, event).Get();
}

void CheckPushes() { GetCatalogue(); }

bool StoreInitialState(Player& player, EventName event) { return Use(player, event).Begin(); }

// Keeps one message for each event and thread, and rebuilds it when one of its times differs, for
// instance when a new period begins. The rebuilt message replaces the old one, so a reference is
// valid only until then; LoadedPush copies the content.
const google::protobuf::Message& GetInitialMessage(EventName event) {
  struct Beginning {
    std::vector<std::int64_t> times;
    std::unique_ptr<google::protobuf::Message> message;
  };
  thread_local std::map<const Push*, Beginning> beginnings;
  const Push& push = FindPush(event);
  Beginning& beginning = beginnings[&push];
  std::vector<std::int64_t> times = FindTimes(push.time);
  if (beginning.message && beginning.times == times) return *beginning.message;
  json::value data = push.data;
  // `times` has one number for each rule, in the order of `push.time`. Both advance together, even
  // if a path leads nowhere.
  auto time = times.begin();
  for (const auto& [path, rule] : push.time) {
    if (json::value* place = Find(data, path)) *place = *time;
    ++time;
  }
  std::unique_ptr<google::protobuf::Message> message = NewMessage(push.message);
  ReadMessage(push.file, data, *message);
  beginning = {std::move(times), std::move(message)};
  return *beginning.message;
}

server_api_params::UserInfo GetUserInfo(Player& player) {
  // Works on a copy, so the score and stage set below do not get into the stored state.
  server_api_params::UserInfo user = GetPush(player, Events::UserSync).userinfo();
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  user.set_pvpscore(static_cast<std::int32_t>(trophies));
  // The last stage that was reached wins, so the stages must be in ascending order. With starts at
  // 0, 100 and 300, a player with 150 trophies gets the second.
  for (const net::StageCfg& stage : RaceTables::Get().pvp.StageCfg) {
    if (trophies >= stage.Start) user.set_pvpstage(stage.Stage);
  }
  return user;
}

}  // namespace racer::server
