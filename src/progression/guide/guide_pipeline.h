#pragma once

#include <functional>
#include <vector>

#include "engine/math/math.h"
#include "net/config/player_records.h"

namespace racer::progression {

// A step of a guide: a target to point at, a text, or both. For members without a comment, see
// CommonGuideDialogContext.
struct GuideStep {
  const char* GuideText = "";  // localization key of the coach's text
  engine::Vector2 TextPosOffset{0};
  bool HasTarget = true;
  bool BgTransparent = false;
  bool ClickAnyClose = false;
  bool PointerDownClose = false;
  bool TextPosIgnoreTrs = false;
  bool ClosesAtFinish = false;
};

// A guide that teaches one thing, step by step. Each step is triggered by the screen that shows its
// target, so a guide stays in progress from its first to its last step.
struct GuidePipeline {
  net::GuidePipelineType Type = net::GuidePipelineType::None;
  // A condition in addition to the one in the table. May be null.
  bool (*IsReady)() = nullptr;
  std::vector<GuideStep> Steps;
  // If set, runs instead of the steps.
  void (*Start)(std::function<void()> complete) = nullptr;
  // Whether the guide counts as finished once IsReady() returns false, whatever the server says.
  // Used by guides that ask the player something, because the server is notified before the player
  // has answered.
  bool IsFinishedWhenNotReady = false;
  int CurStep = 0;             // 0 unless in progress
  int NextStep = 1;            // the first step that the player has not completed
  bool IsInterrupted = false;  // continues at NextStep

  bool InProgress() const { return CurStep > 0; }
  bool IsConditionMet() const;
  // `complete` runs when the player has completed the step, or cannot complete it.
  void Execute(int step, std::function<void()> complete);
};

// Creates all guides, in the order in which players meet them.
std::vector<GuidePipeline> MakeGuidePipelines();

}  // namespace racer::progression
