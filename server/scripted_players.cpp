#include "server/scripted_players.h"

#include <boost/json.hpp>
#include <map>

#include "server/server_data.h"

namespace racer::server {

namespace json = boost::json;

namespace {

const std::map<std::string, const json::value*, std::less<>>& GetRivals() {
  static const auto rivals = [] {
    std::map<std::string, const json::value*, std::less<>> result;
    for (const json::value& rival : GetServerData("rivals.json").at("list").as_array()) {
      result.emplace(rival.at("userInfo").at("userID").as_string(), &rival);
    }
    return result;
  }();
  return rivals;
}

}  // namespace

const std::vector<std::string>& GetScriptedPlayers() {
  static const std::vector<std::string> userIds = [] {
    std::vector<std::string> result;
    for (const auto& [userId, rival] : GetRivals()) result.push_back(userId);
    return result;
  }();
  return userIds;
}

bool HasScriptedPlayer(std::string_view userId) { return GetRivals().contains(userId); }

json::object MakeScriptedState(const std::string& userId) {
  const auto found = GetRivals().find(userId);
  if (found == GetRivals().end()) return {};
  const json::value& rival = *found->second;
  const json::value& user = rival.at("userInfo");
  const json::value& arena = rival.at("arena");
  const json::object items{
      {"501", user.at("exp")}, {"601", user.at("pvpScore")}, {"1101", arena.at("score")}};
  return {{"pushes",
           {{"game.user.info.sync", {{"userInfo", user}}},
            {"game.user.base.sync", {{"item", items}}},
            {"game.athlete.info.sync", {{"athleteInfo", rival.at("athletes")}}},
            {"game.home.self.layout.sync", rival.at("home")},
            {"game.pvp.sync",
             {{"trophy", user.at("pvpScore")}, {"seasonMaxTrophy", user.at("pvpScore")}}}}}};
}

}  // namespace racer::server
