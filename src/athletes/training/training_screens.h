#pragma once

#include "athletes/roster/athlete_screens.h"
#include "core/items/reward_data.h"
#include "engine/math/math.h"
#include "net/ws/pb.h"

namespace racer::athletes {

// Lets the player use up other athletes, as training partners, to gain a star.
class AthleteUpgradeDialog;
struct AthUpgradeCtx : core::DialogContext {
  std::int32_t ShowId = 0;                          // the athlete to gain the star
  engine::Vector3 CameraPos{0}, CameraRotation{0};  // of the stage's camera while open
};

// Asks for confirmation before an attempt.
class AthleteUpgradeTipDialog;
struct UpgradeTipCtx : core::DialogContext {
  std::int32_t AthleteId = 0;
  int Ratio = 0;                  // percent
  bool InHighRate = false;        // high enough to need no warning
  core::RewardData Compensation;  // refund on failure; none if the count is 0
  int PartnerCount = 0;           // athletes used up, whatever the outcome
  std::function<void()> OnConfirm;
};

// Shows the result of an attempt.
class AthleteUpgradeResDialog;
struct AthleteUpgradeResCtx : core::DialogContext {
  std::int32_t AthleteId = 0;
  pb::AthleteUpgradeStarResp Resp;
  std::function<void()> OnClose;
};

}  // namespace racer::athletes
