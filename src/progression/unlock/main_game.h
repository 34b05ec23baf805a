#pragma once

#include "engine/base/ordered_map.h"
#include "net/config/race_records.h"
#include "net/push/routes.h"

namespace racer::progression {

class MainGame;

class MainGameMsgHandler : public net::ManagerMsgHandler<MainGame> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Holds the type of the latest race, and the modules that the server has unlocked for the player.
// Available as Context::Services<MainGame>().
class MainGame : public core::ManagerOf<MainGame, MainGameMsgHandler> {
 public:
  engine::OrderedSet<std::int32_t> MustUnlockModel;
  net::CompetitionType CompetitionType = net::CompetitionType::None;

  void SetGameType(net::CompetitionType type) { CompetitionType = type; }
  bool IsActivityGameType() const {
    return CompetitionType == net::CompetitionType::TimingRace ||
           CompetitionType == net::CompetitionType::RelayRace;
  }
  void UnlockModelSync(const pb::ModuleUnlockSync& message);
};

}  // namespace racer::progression
