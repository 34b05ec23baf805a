#pragma once

#include <cstdint>
#include <vector>

#include "server/table.h"

namespace racer::server {

// The rules of the arena: assets/server/arena.json.
struct ArenaRules {
  struct Season {
    std::int64_t seconds = 0, breakSeconds = 0;
    int keptPercent = 0;  // share of the score that remains in the next season
    BOOST_DESCRIBE_CLASS(Season, (), (seconds, breakSeconds, keptPercent), (), ())
  };
  struct Tickets {
    int max = 0;
    std::int64_t seconds = 0;  // until the player gets another ticket
    int goodsId = 0;
    BOOST_DESCRIBE_CLASS(Tickets, (), (max, seconds, goodsId), (), ())
  };
  struct Rivals {
    int refreshesPerDay = 0;
    // For each rival, the lowest and the highest score, in percent of the player's score.
    std::vector<std::vector<int>> percentOfOwnScore;
    BOOST_DESCRIBE_CLASS(Rivals, (), (refreshesPerDay, percentOfOwnScore), (), ())
  };
  struct Attacks {
    std::vector<int> everyHours;  // shortest and longest time between two attacks
    std::int64_t maxScoreDifference = 0;
    int maxWhileAway = 0;
    BOOST_DESCRIBE_CLASS(Attacks, (), (everyHours, maxScoreDifference, maxWhileAway), (), ())
  };
  // How much a race changes the player's score. Applies if the rival's score minus the player's is
  // at least diffFrom. If several entries apply, the last one counts.
  struct Change {
    int diffFrom = 0, change = 0;
    BOOST_DESCRIBE_CLASS(Change, (), (diffFrom, change), (), ())
  };
  struct StreakBonus {
    int from = 0, perWin = 0, max = 0;  // from: wins in a row that earn the first bonus

    BOOST_DESCRIBE_CLASS(StreakBonus, (), (from, perWin, max), (), ())
  };
  struct Score {
    std::vector<Change> win, loss;
    StreakBonus streakBonus;
    int defenceWin = 0, defenceLoss = 0;
    BOOST_DESCRIBE_CLASS(Score, (), (win, loss, streakBonus, defenceWin, defenceLoss), (), ())
  };
  struct RewardPercent {
    int won = 0, lost = 0;
    BOOST_DESCRIBE_CLASS(RewardPercent, (), (won, lost), (), ())
  };
  Season season;
  Tickets tickets;
  std::vector<int> maps;
  Rivals rivals;
  Attacks attacks;
  int reports = 0;  // how many reports of races are stored for each player
  std::vector<int> pointsByRank;
  Score score;
  RewardPercent rewardPercent;  // the rewards, in percent of those for a trophy race
  BOOST_DESCRIBE_CLASS(ArenaRules, (),
                       (season, tickets, maps, rivals, attacks, reports, pointsByRank, score,
                        rewardPercent),
                       (), ())

  static const ArenaRules& Get() { return GetServerRules<ArenaRules, "arena.json">(); }
};

}  // namespace racer::server
