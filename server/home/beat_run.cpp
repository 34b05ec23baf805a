#include <algorithm>
#include <boost/json.hpp>
#include <numeric>

#include "engine/data/asset_files.h"
#include "home/beat_run/beat_run_manager.h"
#include "net/tables/csv_helper.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/mail/mails.h"
#include "server/player_data.h"
#include "server/progression/tasks.h"
#include "server/races/activity_rules.h"
#include "server/rank_page.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/server_data.h"
#include "server/world.h"

// The songs of the beat run: best scores in each period, rewards for their sum, and the ranking.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

int GetTotal(const BeatRunSync& songs) {
  return std::accumulate(songs.levelscore().begin(), songs.levelscore().end(), 0,
                         [](int sum, const auto& entry) { return sum + entry.value(); });
}

// Returns the ranking of the current period. It starts with a total score for each scripted player,
// which is proportional to the player's trophies.
Ranking& GetRanking(Player& player) {
  constexpr std::int64_t BestTotal = 462'000;
  const int period = GetPush(player, Events::BeatRunSync).pid();
  Ranking& ranking = player.GetWorld().GetRanking(fmt::format("beat run {}", period));
  if (ranking.GetCount() == 0) {
    const std::int64_t most = std::max<std::int64_t>(GetScriptedPlayers().front().trophies, 1);
    for (const ScriptedPlayer& other : GetScriptedPlayers()) {
      ranking.Set(other.userId, BestTotal * other.trophies / most);
    }
  }
  return ranking;
}

// Deletes old rankings, because they bring no more rewards.
const StartStep forgetOld(+[](World& world) { world.ForgetRankings("beat run"); });

// Mails the rewards for each total score that the player has just reached.
void SendPresents(Player& player, int before, int now) {
  const json::value& letter = GetServerData<"activities.json", "beatRunLetter">();
  for (const ActivityRules::Present& present : ActivityRules::Get().beatRun.rewards) {
    if (before >= present.totalScore || now < present.totalScore) continue;
    Rewards rewards;
    AddRewards(rewards, present.rewards);
    SendMail(player, letter.as_object(), rewards);
  }
}

bool IsSong(int level) {
  static const auto songs = net::CsvHelper::ReadContent<home::BeatRunLevelConfig>(
      engine::ReadAssetFile("tables/BeatRunLevelConfig.csv").value());
  return std::ranges::any_of(
      songs, [&](const home::BeatRunLevelConfig& song) { return song.LevelId == level; });
}

// Whether the result is possible: the song must be open, and the score not above the maximum.
bool IsPlayable(const BeatRunSync& songs, const ActivityGameFinishReq& run) {
  return songs.activityid() == run.activityid() && songs.pid() == run.pid() &&
         songs.basicinfo().lockstate() != 0 && IsSong(run.level()) &&
         !FindEntry(songs.levelclose(), run.level()) &&
         run.score() <= home::BeatRunManager::MaxScore;
}

// Always pushes the current scores, because the game's screen waits for them.
void Finish(Player& player, const ActivityGameFinishReq& run) {
  BeatRunSync& songs = GetPush(player, Events::BeatRunSync);
  const int before = GetTotal(songs);
  if (IsPlayable(songs, run)) {
    CountAction(player, TaskAction::beat);
    auto& best = GetEntry(*songs.mutable_levelscore(), run.level());
    best.set_value(std::max(best.value(), run.score()));
  }
  player.Push(Events::BeatRunSync, songs);
  const int now = GetTotal(songs);
  if (now == before) return;
  GetRanking(player).Set(player.GetUserId(), now);
  SendPresents(player, before, now);
}
const Route finish(Events::ActivityFinishReq, &Finish);

const Route rank(
    Events::PvpRankReq, +[](Player& player, const PvpRankReq& request) {
      player.Push(Events::PvpRankResp, MakeRankPage(player, GetRanking(player), request));
    });

}  // namespace
}  // namespace racer::server
