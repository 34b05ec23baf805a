/*
 * Opens the guide dialogs with fixed content as samples. They call GuideUtil and
 * GameIntroductionTool directly and bypass GuideManager, so no guide progress is checked, changed
 * or reported.
 */
#include "core/dialog/samples.h"
#include "engine/data/localisation.h"
#include "progression/guide/guide_util.h"

namespace racer::progression {
namespace {

void PointAt(net::GuidePipelineType type, int step, const char* text, engine::Vector2 offset) {
  CommonGuideDialogContext context;
  context.GuideText = engine::Localise(text);
  context.TextPosOffset = offset;
  // If no target is registered for this step, nothing opens, so the screen with the target has to
  // exist first.
  GuideUtil::ShowGuideDialog(CommonGuideClick::GetClick(type, step), std::move(context));
}

}  // namespace

RACER_SAMPLE(CommonGuideDialog) {
  PointAt(net::GuidePipelineType::PvpMatch, 1, "label_guide_match_1", {0, 300});
}
RACER_SAMPLE(CommonGuideDialog, Task) {
  PointAt(net::GuidePipelineType::TaskClaim, 1, "label_guide_quest_1", {0, -700});
}
RACER_SAMPLE(CommonGuideDialog, Whistle) {
  // Uses the overload without a target, so a tap anywhere closes it. The empty braces stand for no
  // callback.
  GuideUtil::ShowGuideDialog(engine::Localise("label_guide_speed_up"), {0, 100}, {});
}
RACER_SAMPLE(CommonGuideDialog, Text) {
  GuideUtil::ShowGuideDialog(engine::Localise("label_guide_match_2"), {0, 100}, {});
}

RACER_OPENING_TIME(GameIntroductionDialog, 5);
// Opens nothing unless the battle pass service and its config are available.
RACER_SAMPLE(GameIntroductionDialog, Pass) { GameIntroductionTool::ShowBpIntroduction(); }
RACER_SAMPLE(GameIntroductionDialog, League) { GameIntroductionTool::ShowStarRaceIntroduction(); }
RACER_SAMPLE(GameIntroductionDialog, TimeTrial) {
  GameIntroductionTool::ShowTimeRaceIntroduction();
}
RACER_SAMPLE(GameIntroductionDialog, Relay) { GameIntroductionTool::ShowRelayRaceIntroduction(); }
RACER_SAMPLE(GameIntroductionDialog, Arena) { GameIntroductionTool::ShowArenaRaceIntroduction(); }

// Agreeing here still reports the click and stores the consent; there is just no callback to run.
RACER_SAMPLE(PrivacyPolicyDialog) { core::Open<PrivacyPolicyDialog>(PrivacyPolicyDialogCtx()); }

}  // namespace racer::progression
