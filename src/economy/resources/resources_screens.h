#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/dialog/open.h"
#include "core/items/reward_data.h"

namespace racer::economy {

// Shows everything that was won at once, as cells.
class RewardListDialog;
struct RewardListCtx : core::DialogContext {
  std::string Title;
  std::vector<core::RewardData> RewardDataList;
  std::function<void()> OnConfirmAction;
};

// Published with false when the list opens and with true when it has closed, so that whatever it
// covers can pause.
struct EventShowRewardList {
  bool IsActive = false;
};

// Presents a new athlete, skin, piece of fashion or other item with a model on a stage. Closes at
// once if the item has no model. Open it with OpenOnce.
class ResDetailDialog;
struct ResDetailCtx : core::DialogContext {
  core::RewardData RewardData;
  std::vector<core::RewardData> RewardDataList;  // everything that was won, shown on skipping
  std::function<void()> OnConfirmAction;         // not called when the player skips
  std::string WrappingPrefab;  // template of a Res3DWrapping that opens first; empty for none
  bool ShowFlower = false;
  bool ShowSkip = false;
};

}  // namespace racer::economy
