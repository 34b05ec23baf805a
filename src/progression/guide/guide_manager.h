#pragma once

#include "engine/base/ordered_map.h"
#include "net/push/routes.h"
#include "progression/guide/guide_pipeline.h"

namespace racer::core {
struct EventMatchCancel;
}  // namespace racer::core
namespace racer::progression {

class GuideManager;

class GuideMsgHandler : public net::ManagerMsgHandler<GuideManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Runs the tutorial, which has one guide for each thing to learn. The server is notified of each
// step before the player sees it, and stores the last one. Available as
// Context::FindService<GuideManager>(). If it is null, there are no guides.
//
// If the player leaves a guide halfway, it continues at the first step that they have not
// completed, once a screen triggers it again. After the next login, the rest is not shown anymore:
// each guide with a stored step counts as finished. The stored step does not show whether the
// player left halfway, because it may also be 1 for a finished guide.
class GuideManager : public core::ManagerOf<GuideManager, GuideMsgHandler> {
 public:
  bool IsRatingDue = false;  // the lobby asks for a rating when it is free

  GuideManager();
  void Init() override;

  virtual bool IsFinished(net::GuidePipelineType type) const;
  // Whether the guide may start now.
  virtual bool IsConditionMet(net::GuidePipelineType type, int step) const;
  // Shows the step, unless another guide is in progress or this is not the next step. `complete`
  // runs when the player has completed the step. If they did so before they left the guide, it runs
  // at once.
  virtual bool Trigger(net::GuidePipelineType type, int step,
                       std::function<void()> complete = nullptr);
  // Counts the step as completed if it is the next one, because the player needed no guide for it.
  void Skip(net::GuidePipelineType type, int step);
  // Returns 0 if the guide is not in progress.
  int GetPipelineStep(net::GuidePipelineType type) const;
  // Called when the player is back home. Interrupts guides whose next step was never triggered,
  // because they would block all others.
  void InterruptGuides();

 private:
  friend GuideMsgHandler;

  void OnGuideSync(const pb::FinishedGuideInfo& message);
  void OnMatchCancel(const core::EventMatchCancel&);
  const GuidePipeline* Find(net::GuidePipelineType type) const;
  int GetNextStep(const GuidePipeline& guide) const;
  void UploadGuideFinish(net::GuidePipelineType type, int step);

  // The last step shown of each guide. If it is above 0, the guide counts as finished.
  engine::OrderedMap<net::GuidePipelineType, std::int32_t> stateDict;
  std::vector<GuidePipeline> pipelines;
};

}  // namespace racer::progression
