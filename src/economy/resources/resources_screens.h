#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/dialog/open.h"
#include "core/items/reward_data.h"

namespace racer::economy {

// All that was won at once, as cells.
class RewardListDialog;
struct RewardListCtx : core::DialogContext {
  std::string Title;
  std::vector<core::RewardData> RewardDataList;
  std::function<void()> OnConfirmAction;
};

// Published when the list opens, with false, and when it has closed: what it covers may rest
// meanwhile.
struct EventShowRewardList {
  bool IsActive = false;
};

// Something new shows itself on a stage: an athlete, a skin, fashion or another thing with a model.
// What has none closes the dialog at once. Open it with OpenOnce.
class ResDetailDialog;
struct ResDetailCtx : core::DialogContext {
  core::RewardData RewardData;
  std::vector<core::RewardData> RewardDataList;  // all that was won, for those who skip
  std::function<void()> OnConfirmAction;         // not when the player skips
  std::string WrappingPrefab;  // the template of a Res3DWrapping that opens first; empty: none
  bool ShowFlower = false;
  bool ShowSkip = false;
};

}  // namespace racer::economy
