#include "server/scripted_players.h"

#include <algorithm>
#include <boost/json.hpp>
#include <cmath>
#include <unordered_map>

#include "server/items.h"
#include "server/server_data.h"

namespace racer::server {

namespace json = boost::json;

namespace {

constexpr std::size_t FirstCrowdId = 300'000;

std::vector<ScriptedPlayer> MakeRivals() {
  std::vector<ScriptedPlayer> rivals;
  for (const json::value& rival : GetServerData("rivals.json").at("list").as_array()) {
    const json::value& user = rival.at("userInfo");
    rivals.push_back({std::string(user.at("userID").as_string()),
                      std::string(user.at("nickname").as_string()),
                      user.at("pvpScore").to_number<std::int64_t>(),
                      rival.at("arena").at("score").to_number<std::int64_t>(), &rival});
  }
  std::sort(rivals.begin(), rivals.end(),
            [](const auto& a, const auto& b) { return a.trophies > b.trophies; });
  return rivals;
}

// Few are good and many are beginners.
void AddCrowd(std::vector<ScriptedPlayer>& players) {
  const std::vector<ScriptedPlayer> rivals = players;
  const json::object& crowd = GetServerData("crowd.json");
  const json::array& names = crowd.at("names").as_array();
  const json::array& secondNames = crowd.at("secondNames").as_array();
  const auto best = crowd.at("bestTrophy").to_number<double>();
  const std::size_t count = names.size() * secondNames.size();
  std::size_t nearest = 0;
  for (std::size_t i = 0; i < count; ++i) {
    constexpr std::size_t Step = 7919;  // a prime: neighbours have little in common
    const std::size_t name = i * Step % count;
    const double share = 1 - static_cast<double>(i) / static_cast<double>(count);
    const auto trophies = static_cast<std::int64_t>(best * std::pow(share, 2.2));
    while (nearest + 1 < rivals.size() && rivals[nearest + 1].trophies > trophies) ++nearest;
    // Neighbours differ, at the end too.
    constexpr std::size_t Lives = 4;
    const std::size_t model = std::min(nearest, rivals.size() - Lives) + i % Lives;
    players.push_back(
        {std::to_string(FirstCrowdId + i),
         fmt::format("{} {}", names[name % names.size()].as_string().c_str(),
                     secondNames[name / names.size()].as_string().c_str()),
         trophies,
         rivals[model].arenaScore * trophies / std::max<std::int64_t>(1, rivals[model].trophies),
         rivals[model].model});
  }
}

}  // namespace

const std::vector<ScriptedPlayer>& GetScriptedPlayers() {
  static const std::vector<ScriptedPlayer> players = [] {
    std::vector<ScriptedPlayer> result = MakeRivals();
    AddCrowd(result);
    std::stable_sort(result.begin(), result.end(),
                     [](const auto& a, const auto& b) { return a.trophies > b.trophies; });
    return result;
  }();
  return players;
}

const ScriptedPlayer* FindScriptedPlayer(std::string_view userId) {
  static const auto players = [] {
    std::unordered_map<std::string_view, const ScriptedPlayer*> result;
    for (const ScriptedPlayer& player : GetScriptedPlayers())
      result.emplace(player.userId, &player);
    return result;
  }();
  const auto found = players.find(userId);
  return found == players.end() ? nullptr : found->second;
}

json::object ScriptedPlayer::MakeState() const {
  json::object user = model->at("userInfo").as_object();
  if (user.at("userID").as_string() != userId) {
    const json::array& faces = GetServerData("crowd.json").at("faces").as_array();
    user["faceURL"] = faces[std::hash<std::string>()(userId) % faces.size()];
    user["clanID"] = "";
  }
  user["userID"] = userId;
  user["nickname"] = name;
  user["pvpScore"] = trophies;
  const json::object balances{{std::to_string(ItemId(ResType::PlayerExp)), user.at("exp")},
                              {std::to_string(ItemId(ResType::Trophy)), trophies},
                              {std::to_string(ItemId(ResType::ArenaScore)), arenaScore}};
  return {{"pushes",
           {{"game.user.base.sync", {{"item", balances}}},
            {"game.user.info.sync", {{"userInfo", user}}},
            {"game.athlete.info.sync", {{"athleteInfo", model->at("athletes")}}},
            {"game.home.self.layout.sync", model->at("home")},
            {"game.pvp.sync", {{"trophy", trophies}, {"seasonMaxTrophy", trophies}}}}},
          {"arena",
           {{"defence", model->at("arena").at("AthleteLayout")},
            {"map", model->at("arena").at("matchMapId")}}}};
}

}  // namespace racer::server
