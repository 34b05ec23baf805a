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

// Leads a new player through the game, one guide for each thing to learn. Only the server knows
// which of them are finished: it hears of each step before the player sees it. Reached with
// Context::Services<GuideManager>(); without one nobody is led.
class GuideManager : public core::ManagerOf<GuideManager, GuideMsgHandler> {
 public:
  bool IsRatingDue = false;  // asked for when the lobby stands free

  GuideManager();
  void Init() override;

  virtual bool IsFinished(net::GuidePipelineType type) const;
  // Whether the guide may begin now.
  virtual bool IsConditionMet(net::GuidePipelineType type, int step) const;
  // Shows the step, unless another guide is under way or the step does not follow the last one. The
  // action runs when the player has done what the step asks.
  virtual bool Trigger(net::GuidePipelineType type, int step,
                       std::function<void()> complete = nullptr);
  // 0 while the guide is not under way.
  int GetPipelineStep(net::GuidePipelineType type) const;
  // The player is back at home: a guide whose next step never came is over, or it would keep all
  // others from beginning.
  void EndLeftGuides();

 private:
  friend GuideMsgHandler;

  void OnGuideSync(const pb::FinishedGuideInfo& message);
  void OnMatchCancel(const core::EventMatchCancel&);
  const GuidePipeline* Find(net::GuidePipelineType type) const;
  void UploadGuideFinish(net::GuidePipelineType type, int step);

  engine::OrderedMap<net::GuidePipelineType, std::int32_t> stateDict;  // as the server told last
  std::vector<GuidePipeline> pipelines;
};

}  // namespace racer::progression
