#pragma once

#include <string_view>

#include "net/config/race_records.h"

namespace racer::race {

// Stages of a race that the game reports to the server.
struct GameReportEvents {
  static constexpr std::string_view MatchStart = "report.send.matching.start";
  static constexpr std::string_view MatchResult = "report.receive.matching.result";
  static constexpr std::string_view BattleConnect = "report.connect.battle";
  static constexpr std::string_view BattleInit = "report.receive.battle.init";
  static constexpr std::string_view OpenCloud = "report.battle.open.cloud";  // race scene loading
  static constexpr std::string_view BattleFinish = "report.battle.finish";
  static constexpr std::string_view BattleReceiveResult = "report.battle.receive.result.";
  static constexpr std::string_view BattleResult = "report.battle.result";  // the result is shown
  static constexpr std::string_view BattleQuit = "report.battle.quite";
  static constexpr std::string_view BattleContinue = "report.battle.continue";
};

struct GameReport {
  // Reports that the current race has reached a stage.
  static void BattleReport(std::string_view eventName, net::CompetitionType type);
};

}  // namespace racer::race
