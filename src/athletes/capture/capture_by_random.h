#pragma once

#include "net/config/athlete_records.h"
#include "net/push/paid_order.h"
#include "net/push/routes.h"

namespace racer::athletes {

class AthleteCapture;
class CaptureByRandom;

class CaptureByRandomMsgHandler : public net::ManagerMsgHandler<CaptureByRandom> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnGrant(const pb::ItemChangeResp& grant);
};

// What the player had before he drew.
struct CaptureTry {
  std::vector<std::int32_t> Athletes;
  net::BalanceSyncHandler::Totals Totals;
  BOOST_DESCRIBE_CLASS(CaptureTry, (), (Athletes, Totals), (), ())
};

// Draws athletes from the capsule machine. What comes out is the server's choice alone.
class CaptureByRandom : public core::ManagerOf<CaptureByRandom, CaptureByRandomMsgHandler> {
 public:
  explicit CaptureByRandom(AthleteCapture& capture);

  net::PaidOrder<CaptureTry> Drawing;

  static const net::CaptureRandomCfg& Config();
  // Whether a red dot invites to one of the machine's buttons, and to this one.
  static bool CouldCost();
  static bool BtnCfgRedDot(const net::CaptureCostCfg& costCfg);
  // Decides what a reward comes wrapped in: the rarity of an athlete, 0 for all else.
  static int GetRarity(const core::RewardData& reward);
  // Whether the player can pay for it. If not, he hears so and is offered what he lacks.
  static bool CheckCost(const net::CaptureCostCfg& costCfg);
  // What he has got since then, for a draw whose answer was lost. Null when nothing was drawn.
  static std::optional<std::vector<core::RewardData>> FindGains(
      const net::BalanceSyncHandler::Totals& before,
      const std::vector<net::CaptureCostCfg>& buttons);

  // False when the last draw is still under way, or the request could not go out; the player hears
  // so. What was drawn comes through the listener, or to the lobby when he has left the machine.
  // letGo is called once when the machine has waited in vain.
  bool Capture(std::int32_t clawType, engine::Component& machine, std::function<void()> letGo);
  void OnCaptureSuccess(std::vector<core::RewardData> rewards) const;

 private:
  // By who has joined the roster since, or by what the player has now. False when nothing was
  // drawn.
  bool FindLostGrant(const CaptureTry& before) const;

  AthleteCapture& capture;
};

}  // namespace racer::athletes
