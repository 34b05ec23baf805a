#pragma once

#include "athletes/roster/athlete_screens.h"
#include "core/items/reward_data.h"
#include "engine/math/math.h"
#include "net/ws/pb.h"

namespace racer::athletes {

// The player gives other athletes as training partners to win a star.
class AthleteUpgradeDialog;
struct AthUpgradeCtx : core::DialogContext {
  std::int32_t ShowId = 0;                          // who is to get the star
  engine::Vector3 CameraPos{0}, CameraRotation{0};  // of the stage's camera meanwhile
};

// The last question before it.
class AthleteUpgradeTipDialog;
struct UpgradeTipCtx : core::DialogContext {
  std::int32_t AthleteId = 0;
  int Ratio = 0;                  // percent
  bool InHighRate = false;        // sure enough to go without a warning
  core::RewardData Compensation;  // what comes back if it fails; a count of 0: nothing
  int PartnerCount = 0;           // so many leave the team, whatever comes of it
  std::function<void()> OnConfirm;
};

// What came of it.
class AthleteUpgradeResDialog;
struct AthleteUpgradeResCtx : core::DialogContext {
  std::int32_t AthleteId = 0;
  pb::AthleteUpgradeStarResp Resp;
  std::function<void()> OnClose;
};

}  // namespace racer::athletes
