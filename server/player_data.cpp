#include "server/player_data.h"

#include <boost/json.hpp>

#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/data/asset_files.h"
#include "engine/data/asset_json.h"
#include "engine/data/text_form.h"
#include "engine/loop/time.h"
#include "proto/message_json.h"
#include "server/battle/battle_rules.h"
#include "server/items.h"
#include "server/route.h"

namespace racer::server {

namespace json = boost::json;

namespace {

struct Push {
  std::string message;
  json::value data;
  json::object time;
};
struct Catalogue {
  std::int64_t anchor = 0;
  engine::OrderedMap<std::string, Push> pushes;
};

Catalogue ReadCatalogue() {
  Catalogue catalogue;
  for (const std::string& file : engine::ListAssetFiles("server", ".json")) {
    const json::value content = engine::ParseAsset(file);
    if (const json::value* anchor = content.as_object().if_contains("anchor"))
      catalogue.anchor = anchor->as_int64();
    const json::value* pushes = content.as_object().if_contains("push");
    if (!pushes) continue;
    for (const json::value& push : pushes->as_array()) {
      Push& entry = catalogue.pushes[std::string(push.at("event").as_string())];
      entry.message = push.at("message").as_string();
      entry.data = push.at("data");
      if (const json::value* time = push.as_object().if_contains("time"))
        entry.time = time->as_object();
    }
  }
  return catalogue;
}

const Catalogue& GetCatalogue() {
  static const Catalogue catalogue = ReadCatalogue();
  return catalogue;
}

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

// The start of the running period and what lies after it, or the period's number; without a period
// from now on.
void SetTimes(const Catalogue& catalogue, const json::object& times, json::value& data) {
  const std::int64_t now = engine::Time::UtcMilliseconds() / 1000;
  for (const auto& [path, rule] : times) {
    const std::int64_t period = rule.at(0).as_int64();
    const std::int64_t number = period ? (now - catalogue.anchor) / period : 0;
    const std::int64_t start = period ? catalogue.anchor + number * period : now;
    json::value* place = Find(data, path);
    if (!place) continue;
    *place = rule.at(1).is_string() ? number + 1 : start + rule.at(1).as_int64();
  }
}

void FillAccount(Player& player, json::value& data) {
  json::value* user = data.is_object() ? data.get_object().if_contains("userInfo") : nullptr;
  if (!user || !user->is_object()) return;
  json::value& id = user->get_object()["userID"];
  if (!id.is_string() || id.get_string().empty()) id = player.GetUserId();
}

void PushAll(Player& player) {
  for (const auto& [event, push] : GetCatalogue().pushes) {
    player.PushJson(event, push.message, ReadPush(player, event));
  }
}
const LoginStep pushAll(0, &PushAll);

}  // namespace

json::value ReadPush(Player& player, const std::string& event) {
  const json::value* kept = player.ReadKept("pushes").if_contains(event);
  return kept ? *kept : ReadBeginning(player, event);
}

json::value ReadBeginning(Player& player, const std::string& event) {
  const Push& push = GetCatalogue().pushes.at(event);
  json::value data = push.data;
  SetTimes(GetCatalogue(), push.time, data);
  FillAccount(player, data);
  return data;
}

server_api_params::UserInfo GetUserInfo(Player& player) {
  server_api_params::UserInfo user;
  FromJson(json::serialize(ReadPush(player, "game.user.info.sync").at("userInfo")), user);
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  user.set_pvpscore(static_cast<std::int32_t>(trophies));
  for (const net::StageCfg& stage : RaceTables::Get().pvp.StageCfg) {
    if (trophies >= stage.Start) user.set_pvpstage(stage.Stage);
  }
  return user;
}

void ChangePush(Player& player, const std::string& event,
                const std::function<void(json::value& data)>& change) {
  json::value data = ReadPush(player, event);
  change(data);
  player.GetKept("pushes")[event] = data;
  player.PushJson(event, GetCatalogue().pushes.at(event).message, data);
}

}  // namespace racer::server
