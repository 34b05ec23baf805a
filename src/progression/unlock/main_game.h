#pragma once

#include "engine/base/ordered_map.h"
#include "net/push/routes.h"
#include "race/flow/race_data.h"

namespace racer::progression {

class MainGame;

class MainGameMsgHandler : public net::ManagerMsgHandler<MainGame> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Remembers the kind of the latest race, and which modules the server has opened for the player.
// Reached with Context::Services<MainGame>().
class MainGame : public core::ManagerOf<MainGame, MainGameMsgHandler> {
 public:
  engine::OrderedSet<std::int32_t> MustUnlockModel;
  race::CompetitionType CompetitionType = race::CompetitionType::None;

  void SetGameType(race::CompetitionType type) { CompetitionType = type; }
  bool IsActivityGameType() const {
    return CompetitionType == race::CompetitionType::TimingRace ||
           CompetitionType == race::CompetitionType::RelayRace;
  }
  void UnlockModelSync(const pb::ModuleUnlockSync& message);
};

}  // namespace racer::progression
