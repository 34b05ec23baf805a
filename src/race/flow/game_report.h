#pragma once

#include <string_view>

#include "net/config/race_records.h"

namespace racer::race {

// How far a race can have come.
struct GameReportEvents {
  static constexpr std::string_view MatchStart = "report.send.matching.start";
  static constexpr std::string_view MatchResult = "report.receive.matching.result";
  static constexpr std::string_view BattleConnect = "report.connect.battle";
  static constexpr std::string_view BattleInit = "report.receive.battle.init";
  static constexpr std::string_view OpenCloud = "report.battle.open.cloud";  // the stage loads
  static constexpr std::string_view BattleFinish = "report.battle.finish";
  static constexpr std::string_view BattleReceiveResult = "report.battle.receive.result.";
  static constexpr std::string_view BattleResult = "report.battle.result";  // it is shown
  static constexpr std::string_view BattleQuit = "report.battle.quite";
  static constexpr std::string_view BattleContinue = "report.battle.continue";
};

struct GameReport {
  // Tells the server that a race has come so far.
  static void BattleReport(std::string_view eventName, net::CompetitionType type);
};

}  // namespace racer::race
