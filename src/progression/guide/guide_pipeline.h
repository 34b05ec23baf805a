#pragma once

#include <functional>
#include <vector>

#include "engine/math/math.h"
#include "net/config/player_records.h"

namespace racer::progression {

// One thing that a guide points at or says.
struct GuideStep {
  const char* GuideText = "";        // the key of what the coach says
  engine::Vector2 TextPosOffset{0};  // see CommonGuideDialogContext, also for those below
  bool HasTarget = true;
  bool BgTransparent = false;
  bool ClickAnyClose = false;
  bool PointerDownClose = false;
  bool TextPosIgnoreTrs = false;
  bool ClosesAtFinish = false;
};

// Teaches one thing, step by step. Screens ask for each step when they show what it points at, so a
// guide of several steps is in progress from the first to the last one.
struct GuidePipeline {
  net::GuidePipelineType Type = net::GuidePipelineType::None;
  // What must be true beside the condition of the table; null: nothing.
  bool (*IsReady)() = nullptr;
  std::vector<GuideStep> Steps;
  // Instead of steps: shows something of its own.
  void (*Start)(std::function<void()> complete) = nullptr;
  // It is finished when it is no longer ready, whatever the server knows: that hears of a question
  // before the player answers.
  bool IsOfDevice = false;
  int CurStep = 0;

  bool InProgress() const { return CurStep > 0; }
  bool IsConditionMet() const;
  // The action runs when the player has done what the step asks, or cannot do it.
  void Execute(int step, std::function<void()> complete);
};

// All that there are, in the order of their types' first use.
std::vector<GuidePipeline> MakeGuidePipelines();

}  // namespace racer::progression
