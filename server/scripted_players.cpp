/*
 * Builds the players that the server plays itself, and fills messages with their data. Rivals are
 * read in full from a file, and a larger crowd is derived from them, each member with an own id,
 * name and trophies but a pointer to a rival as the model. The lists are built once, on first use,
 * in the order rivals, all players, index by id. Later ones point into earlier ones, so none of
 * them may change afterwards.
 */
#include "server/scripted_players.h"

#include <algorithm>
#include <boost/json.hpp>
#include <cmath>
#include <unordered_map>

#include "engine/base/find_value.h"
#include "proto/message_json.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/server_data.h"
#include "server/table.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr std::size_t FirstCrowdId = 300'000;

struct CrowdRules {
  double bestTrophy = 0;
  std::vector<std::string> faces, names, secondNames;
  BOOST_DESCRIBE_CLASS(CrowdRules, (), (bestTrophy, faces, names, secondNames), (), ())

  static const CrowdRules& Get() { return GetServerRules<CrowdRules, "crowd.json">(); }
};

// Reads one entry of the list; a missing key throws, which ends the loading of all rivals.
Rival ReadRival(const json::value& data) {
  Rival rival;
  AthleteInfoResp roster;
  ReadMessage("server/rivals.json", data.at("userInfo"), rival.user);
  ReadMessage("server/rivals.json", data.at("home"), rival.home);
  // The list is wrapped in an object because a message is read from an object with named fields.
  ReadMessage("server/rivals.json", json::object{{"athleteInfo", data.at("athletes")}}, roster);
  rival.athletes.assign(roster.athleteinfo().begin(), roster.athleteinfo().end());
  const json::value& arena = data.at("arena");
  rival.arenaScore = arena.at("score").to_number<std::int64_t>();
  rival.arenaMap = arena.at("matchMapId").to_number<int>();
  rival.defence = json::value_to<std::vector<int>>(arena.at("AthleteLayout"));
  return rival;
}

// Varies the number of likes, so that players with the same model differ.
std::string VaryLikes(const std::string& extension, std::size_t chance) {
  // Scales the likes to between 40 and 159 percent in whole numbers: 200 likes with chance 130
  // give 50 percent, which is 100.
  json::value varied = json::parse(extension);
  json::value& likes = varied.at("PraiseNum");
  likes = likes.to_number<std::int64_t>() * static_cast<std::int64_t>(40 + chance % 120) / 100;
  return json::serialize(varied);
}

// Adds the players who are not rivals. A few are good, and many are beginners.
void AddCrowd(std::vector<ScriptedPlayer>& players) {
  // A copy, because `players` grows below. It must be sorted by falling trophies, as the search
  // for the nearest rival only moves forward.
  const std::vector<ScriptedPlayer> rivals = players;
  const auto& [best, faces, names, secondNames] = CrowdRules::Get();
  // Scripted players of similar strength are copies of this many different rivals. Beginners are
  // copies of more rivals, because there are many beginners.
  constexpr std::size_t Models = 4, BeginnersModels = 10;
  // Fewer rivals would make the unsigned `beginners` below wrap, and Fill takes a remainder by the
  // number of faces.
  if (rivals.size() < BeginnersModels || faces.empty()) {
    throw std::runtime_error(
        "server/rivals.json needs some players in its list, and server/crowd.json some faces");
  }
  const std::size_t count = names.size() * secondNames.size();
  std::size_t nearest = 0;
  for (std::size_t i = 0; i < count; ++i) {
    constexpr std::size_t Step = 7919;  // a prime, so that neighbors have different names
    // Visits each pair of names once, as long as the count is not a multiple of the prime. With 10
    // names and 5 second names, i = 1 gives 7919 % 50 = 19, so name 9 and second name 1.
    const std::size_t name = i * Step % count;
    const double share = 1 - static_cast<double>(i) / static_cast<double>(count);
    // The power makes trophies drop fast: halfway through the crowd, 0.5 to the power of 2.2
    // leaves about 22 percent of the best.
    const auto trophies = static_cast<std::int64_t>(best * std::pow(share, 2.2));
    while (nearest + 1 < rivals.size() && rivals[nearest + 1].trophies > trophies) ++nearest;
    const std::size_t beginners = rivals.size() - BeginnersModels;
    // With 30 rivals, `beginners` is 20: a nearest index of 19 picks from 19 to 22, and one of 25
    // picks from 20 to 29. Neither goes past the last rival.
    const std::size_t model =
        nearest < beginners ? nearest + i % Models : beginners + i % BeginnersModels;
    players.push_back(
        {std::to_string(FirstCrowdId + i),
         fmt::format("{} {}", names[name % names.size()], secondNames[name / names.size()]),
         trophies,
         rivals[model].arenaScore * trophies / std::max<std::int64_t>(1, rivals[model].trophies),
         rivals[model].model});
  }
}

}  // namespace

const std::vector<Rival>& GetRivals() {
  static const std::vector<Rival> rivals = [] {
    std::vector<Rival> result;
    for (const json::value& data : GetServerData<"rivals.json", "list">().as_array())
      result.push_back(ReadRival(data));
    return result;
  }();
  return rivals;
}

const std::vector<ScriptedPlayer>& GetScriptedPlayers() {
  constexpr auto isBetter = [](const ScriptedPlayer& a, const ScriptedPlayer& b) {
    return a.trophies > b.trophies;
  };
  static const std::vector<ScriptedPlayer> players = [&] {
    std::vector<ScriptedPlayer> result;
    for (const Rival& rival : GetRivals()) {
      const UserInfo& user = rival.user;
      // The pointer stays valid because the rivals are in a static vector that is const once
      // built.
      result.push_back({user.userid(), user.nickname(), user.pvpscore(), rival.arenaScore, &rival});
    }
    // AddCrowd needs the rivals in this order. The second sort is stable, so on equal trophies a
    // rival stays ahead of the crowd.
    std::ranges::sort(result, isBetter);
    AddCrowd(result);
    std::ranges::stable_sort(result, isBetter);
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
  return engine::GetValue(players, userId);
}

// Picks the data by the actual type of the message; a message of another type is left as it is.
void ScriptedPlayer::Fill(google::protobuf::Message& push) const {
  if (auto* const base = dynamic_cast<SyncBaseResp*>(&push)) {
    base->Clear();
    for (const auto& [item, count] :
         {std::pair(ItemId(ResType::PlayerExp), std::int64_t{model->user.exp()}),
          {ResType::Trophy, trophies},
          {ResType::ArenaScore, arenaScore}})
      GetEntry(*base->mutable_item(), item.value).set_value(count);
  } else if (auto* const sync = dynamic_cast<SyncUserInfoResp*>(&push)) {
    sync->Clear();
    UserInfo& user = *sync->mutable_userinfo() = model->user;
    // Only a copy has an id that differs from its model's, so rivals keep their own face, likes
    // and clan. This must be tested before the id is overwritten below.
    if (user.userid() != userId) {
      const std::vector<std::string>& faces = CrowdRules::Get().faces;
      // Derived from the id, so the face and likes are the same each time the player is shown.
      const std::size_t chance = std::hash<std::string>()(userId);
      user.set_faceurl(faces[chance % faces.size()]);
      if (user.nickname() != name) user.set_ext(VaryLikes(user.ext(), chance));
      user.clear_clanid();
    }
    user.set_userid(userId);
    user.set_nickname(name);
    user.set_pvpscore(static_cast<int>(trophies));
  } else if (auto* const roster = dynamic_cast<AthleteInfoResp*>(&push)) {
    roster->mutable_athleteinfo()->Assign(model->athletes.begin(), model->athletes.end());
  } else if (auto* const home = dynamic_cast<HomeSelfLayout*>(&push)) {
    *home = model->home;
  } else if (auto* const season = dynamic_cast<SyncPvpResp*>(&push)) {
    season->Clear();
    season->set_trophy(static_cast<int>(trophies));
    // The season's best is simply the current number of trophies.
    season->set_seasonmaxtrophy(static_cast<int>(trophies));
  }
}

}  // namespace racer::server
