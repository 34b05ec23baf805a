#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/dialog/open.h"
#include "core/items/reward_data.h"

// Small questions that features ask. Open them with OpenOnce.
namespace racer::home {

class AthleteRenameDialog;
struct AthleteRenameDialogContext : core::DialogContext {
  std::int32_t AthleteId = 0;
};

// Asks before something is paid.
class BuyConfirmDialog;
struct BuyConfirmDialogContext : core::DialogContext {
  std::string TipText;
  std::vector<core::RewardData> CostList;
  std::function<void()> ConfirmAction;
};

// The first question of the game.
class PrivacyPolicyDialog;
struct PrivacyPolicyDialogCtx : core::DialogContext {
  static constexpr const char* AgreePrivacyPolicyKey = "AgreePrivacyPolicy";  // in the preferences
  std::function<void()> OnComplete;
};

// How the player likes the game.
class RateUsDialog;

}  // namespace racer::home
