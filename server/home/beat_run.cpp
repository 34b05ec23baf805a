#include <algorithm>
#include <boost/json.hpp>

#include "engine/data/asset_files.h"
#include "home/beat_run/beat_run_manager.h"
#include "net/tables/csv_helper.h"
#include "server/items.h"
#include "server/mail/mails.h"
#include "server/player_data.h"
#include "server/progression/tasks.h"
#include "server/rank_page.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/server_data.h"
#include "server/world.h"

// The songs of the beat run: best scores in each period, presents for their sum, and the ranking.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr const char* Sync = "game.beat.run.sync";

std::int64_t GetNumber(const json::value& object, std::string_view key) {
  return object.at(key).to_number<std::int64_t>();
}

std::int64_t GetTotal(const json::value& data) {
  std::int64_t total = 0;
  for (const auto& [level, score] : data.at("levelScore").as_object()) {
    total += score.to_number<std::int64_t>();
  }
  return total;
}

// The same people are good at races and at songs.
Ranking& GetRanking(Player& player) {
  constexpr std::int64_t BestTotal = 462'000;
  const std::int64_t period = GetNumber(ReadPush(player, Sync), "pid");
  Ranking& ranking = player.GetWorld().GetRanking(fmt::format("beat run {}", period));
  if (ranking.GetCount() == 0) {
    const std::int64_t most = std::max<std::int64_t>(GetScriptedPlayers().front().trophies, 1);
    for (const ScriptedPlayer& other : GetScriptedPlayers()) {
      ranking.Set(other.userId, BestTotal * other.trophies / most);
    }
  }
  return ranking;
}

// Each border brings one letter in a period.
void SendPresents(Player& player, std::int64_t before, std::int64_t now) {
  const json::object& rule = GetServerData("activities.json").at("beatRun").as_object();
  for (const json::value& step : rule.at("rewards").as_array()) {
    const std::int64_t border = GetNumber(step, "totalScore");
    if (before >= border || now < border) continue;
    json::object letter = rule.at("letter").as_object();
    letter["itemList"] = step.at("rewards");
    SendMail(player, letter);
  }
}

bool IsSong(int level) {
  static const auto songs = net::CsvHelper::ReadContent<home::BeatRunLevelConfig>(
      engine::ReadAssetFile("tables/BeatRunLevelConfig.csv").value());
  return std::any_of(songs.begin(), songs.end(),
                     [&](const home::BeatRunLevelConfig& song) { return song.LevelId == level; });
}

bool IsPlayable(const json::value& data, const ActivityGameFinishReq& run) {
  const json::object& closed = data.at("levelClose").as_object();
  return GetNumber(data, "activityId") == run.activityid() && GetNumber(data, "pid") == run.pid() &&
         GetNumber(data.at("basicInfo"), "lockState") != 0 && IsSong(run.level()) &&
         !closed.contains(std::to_string(run.level()));
}

// The player always hears how he stands: his screen waits for it.
const Route finish(
    Events::ActivityFinishReq, +[](Player& player, const ActivityGameFinishReq& run) {
      std::int64_t before = 0, now = 0;
      ChangePush(player, Sync, [&](json::value& data) {
        before = GetTotal(data);
        if (IsPlayable(data, run)) {
          CountDeed(player, "beat");
          json::value& best = data.at("levelScore").as_object()[std::to_string(run.level())];
          const std::int64_t earlier = best.is_null() ? 0 : best.to_number<std::int64_t>();
          best = std::max<std::int64_t>(earlier,
                                        std::clamp(run.score(), 0, home::BeatRunManager::MaxScore));
        }
        now = GetTotal(data);
      });
      if (now == before) return;
      GetRanking(player).Set(player.GetUserId(), now);
      SendPresents(player, before, now);
    });

const Route rank(
    Events::PvpRankReq, +[](Player& player, const PvpRankReq& request) {
      player.Push(Events::PvpRankResp, MakeRankPage(player, GetRanking(player), request));
    });

}  // namespace
}  // namespace racer::server
