#pragma once

#include "net/config/player_records.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

struct GuideUtil {
  // Whether the condition in the table for this guide is met.
  static bool CfgConditionMet(net::GuidePipelineType type);

  // Shows a text until the player taps anywhere.
  static void ShowGuideDialog(std::string text, engine::Vector2 textOffset,
                              std::function<void()> complete);
  // Points at the target until the player presses it. If the target is missing or disabled,
  // completes at once.
  static void ShowGuideDialog(ICommonGuideClick* target, CommonGuideDialogContext context,
                              std::function<void()> complete = nullptr);
};

// Opens the introduction to a part of the game, unless one is already open.
struct GameIntroductionTool {
  static void ShowBpIntroduction();
  static void ShowStarRaceIntroduction();
  static void ShowTimeRaceIntroduction();
  static void ShowRelayRaceIntroduction();
  static void ShowArenaRaceIntroduction();
};

}  // namespace racer::progression
