#pragma once

#include <optional>

#include "modes/shared/game_ticket.h"
#include "modes/shared/match_req.h"
#include "race/flow/game_flow_manager.h"
#include "race/units/game_custom_behavior.h"

namespace racer::core {
struct EventAthleteReachFinish;
struct EventReceiveFinishResult;
}  // namespace racer::core
namespace racer::modes {

struct PvpGameData : race::GameData {
  std::optional<GameTicket> Ticket;  // nullopt for a resumed race
};

struct PvPFinishResult : race::FinishResult {
  pb::BattleStatistical BattleStatistical;

  BOOST_DESCRIBE_CLASS(PvPFinishResult, (FinishResult), (BattleStatistical), (), ())
};

// Requests matchmaking with the ticket and the selected athletes.
class PvpMatchReq : public MatchReq {
 public:
  PvpMatchReq();
  void StartMatch() override;
  void CancelMatch() override;
};

// A trophy race.
class PvpPipeline : public race::GamePipeline {
 public:
  static std::shared_ptr<race::FinishResult> ReadResult(const pb::PvpFinishResp& message);

  void Init(std::shared_ptr<race::GameData> gameData) override;
  void Dispose() override;
  std::unique_ptr<race::IMatchReq> CreateMatchReq() override;
  void LoadGameBehavior() override;
  void ShowFinishView() override;
  void HideFinishView() override;
  void DoResultViewShow() override;

 private:
  void OnAthleteReachFinish(const core::EventAthleteReachFinish& event);
  void OnReceiveFinishResult(const core::EventReceiveFinishResult&) { ShowFinishView(); }
};

using PvpRestorePipeline = race::RestorePipeline<PvpPipeline, PvpGameData>;

// After the finish, the player's athlete runs farther than the other athletes and rests instead of
// dancing.
class PvpUnitFinishAnim : public race::DefaultUnitFinishAnim {
 public:
  void UnitFinishAnim(const race::AthleteUnitFullData& data, engine::Vector3 endDirection) override;

 protected:
  float RunDistance(const race::AthleteUnitFullData& data) override;
  void RunCompleteAnim(const race::AthleteUnitFullData& data) override;
};

}  // namespace racer::modes
