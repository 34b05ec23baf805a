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

// What the player had before a draw.
struct DrawSnapshot {
  std::vector<std::int32_t> Athletes;
  net::BalanceSyncHandler::Totals Totals;
  BOOST_DESCRIBE_CLASS(DrawSnapshot, (), (Athletes, Totals), (), ())
};

// Draws athletes from the capsule machine. The server chooses them.
class CaptureByRandom : public core::ManagerOf<CaptureByRandom, CaptureByRandomMsgHandler> {
 public:
  explicit CaptureByRandom(AthleteCapture& capture);

  net::PaidOrder<DrawSnapshot> Drawing;

  static const net::CaptureRandomCfg& Config();
  // Whether the red dot is lit on any of the machine's buttons, or on the button with this price.
  static bool CouldCost();
  static bool BtnCfgRedDot(const net::CaptureCostCfg& costCfg);
  // Selects a reward's wrapping: the rarity of an athlete, or 0 for everything else.
  static int GetRarity(const core::RewardData& reward);
  // Returns whether the player can afford it. If not, offers them the missing items.
  static bool CheckCost(const net::CaptureCostCfg& costCfg);
  // Finds the rewards of a draw whose answer was lost, from what has changed since then. Returns
  // nullopt if nothing was drawn.
  static std::optional<std::vector<core::RewardData>> FindRewardsSince(
      const net::BalanceSyncHandler::Totals& before,
      const std::vector<net::CaptureCostCfg>& buttons);

  // Returns false, and tells the player, if the last draw is still in progress or the request could
  // not be sent. Rewards arrive through the listener, or in the lobby if the player has left the
  // machine. `onStopWaiting` is called once if no answer arrives in time.
  bool Capture(std::int32_t clawType, engine::Component& machine,
               std::function<void()> onStopWaiting);
  void OnCaptureSuccess(std::vector<core::RewardData> rewards) const;

 private:
  // Finds the result of a draw from new athletes, or from what the player has now. Returns false if
  // nothing was drawn.
  bool RecoverLostDraw(const DrawSnapshot& before) const;

  AthleteCapture& capture;
};

}  // namespace racer::athletes
