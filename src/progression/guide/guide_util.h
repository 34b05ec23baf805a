#pragma once

#include "net/config/player_records.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

struct GuideUtil {
  // Whether the player has come so far that the guide may begin.
  static bool CfgConditionMet(net::GuidePipelineType type);

  // Says something; the next tap leads on.
  static void ShowGuideDialog(std::string text, engine::Vector2 textOffset,
                              std::function<void()> complete);
  // Points at the target until the player has pressed it. One that is missing or refuses to be
  // pressed counts as done.
  static void ShowGuideDialog(ICommonGuideClick* target, CommonGuideDialogContext context,
                              std::function<void()> complete = nullptr);
};

// The pictures that explain a part of the game, unless some are shown already.
struct GameIntroductionTool {
  static void ShowBpIntroduction();
  static void ShowStarRaceIntroduction();
  static void ShowTimeRaceIntroduction();
  static void ShowRelayRaceIntroduction();
  static void ShowArenaRaceIntroduction();
};

}  // namespace racer::progression
