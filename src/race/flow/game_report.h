#pragma once

#include <string>

#include "net/config/race_records.h"

namespace racer::race {

struct GameReport {
  // Tells the server that a race has come so far.
  static void BattleReport(const std::string& eventName, net::CompetitionType type);
};

}  // namespace racer::race
