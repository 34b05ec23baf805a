#include <boost/json.hpp>

#include "home/hub/hub_manager.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/table.h"
#include "server/timers.h"

// The games of the home: best scores, and rewards for points that are reached on the way.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

std::int64_t& GetNumber(json::object& object, std::string_view key) {
  return object.emplace(key, std::int64_t()).first->value().get_int64();
}

struct GameState {
  std::int64_t stages = 0;  // of the running play that have been rewarded
  std::int64_t day = 0, rewards = 0;
  BOOST_DESCRIBE_CLASS(GameState, (), (stages, day, rewards), (), ())
};

// Each border that a play reaches counts once, and only so many a day.
void RewardStages(Player& player, const std::string& game, const HomeGameFinishReq& report) {
  const json::object& rule = GetServerData("home.json").at("gameReward").as_object();
  const int stageScore = GetTable<home::HubCfg>("homeHubCfg").GameCfg.at(game).StageScore;
  GameState& state = GetState<std::map<std::string, GameState>>(player, "games")[game];
  if (report.score() == report.totalscore()) state.stages = 0;  // the first report of a new play
  const std::int64_t reached = stageScore > 0 ? report.totalscore() / stageScore : 0;
  std::int64_t fresh = std::max<std::int64_t>(reached - state.stages, 0);
  state.stages = std::max(state.stages, reached);

  const std::int64_t today = Timers::Now() / Day;
  if (std::exchange(state.day, today) != today) state.rewards = 0;
  fresh = std::min(fresh, rule.at("perDay").as_int64() - state.rewards);
  if (fresh <= 0) return;
  state.rewards += fresh;
  Rewards rewards;
  for (; fresh > 0; --fresh) AddRewards(rewards, rule.at("rewards").at(game));
  Grant(player, rewards, net::ItemChangeType::HubGameStageReward);
}

void KeepBest(Player& player, const std::string& game, int score) {
  ChangePush(player, "game.home.game.sync", [&](json::value& data) {
    std::int64_t& best = GetNumber(data.at("gameRecord").as_object(), game);
    best = std::max<std::int64_t>(best, score);
  });
}

const Route finish(
    Events::HubGameFinish, +[](Player& player, const HomeGameFinishReq& report) {
      const std::string game = std::to_string(report.gameid());
      if (!GetServerData("home.json").at("gameReward").at("rewards").as_object().contains(game)) {
        return player.Refuse("home.game.finish", NotPossible);
      }
      if (report.isfinish() == 0) return RewardStages(player, game, report);
      KeepBest(player, game, report.totalscore());
      CountDeed(player, "game", report.totalscore());
    });

}  // namespace
}  // namespace racer::server
