#include "home/hub/hub_manager.h"
#include "server/entries.h"
#include "server/home/home_rules.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/table.h"
#include "server/timers.h"

// The games at home: best scores, and rewards for points that are reached during a game.
namespace racer::server {

using namespace server_api_params;

namespace {

struct GameState {
  std::int64_t stages = 0;  // rewarded so far in the current game
  std::int64_t day = 0, rewards = 0;
  BOOST_DESCRIBE_CLASS(GameState, (), (stages, day, rewards), (), ())
};

GameState& GetGame(Player& player, std::int32_t id) {
  return GetState<std::map<int, GameState>>(player, "games")[id];
}

// Rewards each stage that a game reaches, up to a daily limit.
void RewardStages(Player& player, const HomeGameFinishReq& report) {
  const HomeRules::GameReward& rule = HomeRules::Get().gameReward;
  const int stageScore =
      GetTable<home::HubCfg>("homeHubCfg").GameCfg.at(std::to_string(report.gameid())).StageScore;
  GameState& state = GetGame(player, report.gameid());
  if (report.score() == report.totalscore()) state.stages = 0;  // the first report of a new game
  const std::int64_t reached = stageScore > 0 ? report.totalscore() / stageScore : 0;
  std::int64_t fresh = std::max<std::int64_t>(reached - state.stages, 0);
  state.stages = std::max(state.stages, reached);

  const std::int64_t today = Timers::Now() / Day;
  if (std::exchange(state.day, today) != today) state.rewards = 0;
  fresh = std::min(fresh, rule.perDay - state.rewards);
  if (fresh <= 0) return;
  state.rewards += fresh;
  Rewards rewards;
  AddRewards(rewards, rule.rewards.at(report.gameid()), fresh);
  Grant(player, rewards, net::ItemChangeType::HubGameStageReward);
}

void KeepBest(Player& player, const HomeGameFinishReq& report) {
  HomeGameRecordSync& records = GetPush(player, Events::HubGameSync);
  auto& best = GetEntry(*records.mutable_gamerecord(), report.gameid());
  best.set_value(std::max(best.value(), report.totalscore()));
  player.Push(Events::HubGameSync, records);
}

const Route finish(
    Events::HubGameFinish, +[](Player& player, const HomeGameFinishReq& report) {
      if (!HomeRules::Get().gameReward.rewards.contains(report.gameid()))
        return player.Refuse(Events::HubGameFinish, NotPossible);
      if (report.isfinish() == 0) return RewardStages(player, report);
      // Resets the stages here, too, because the first report of the next game may be lost.
      GetGame(player, report.gameid()).stages = 0;
      KeepBest(player, report);
      CountAction(player, TaskAction::game, report.totalscore());
    });

}  // namespace
}  // namespace racer::server
