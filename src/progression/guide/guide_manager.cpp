/*
 * Decides which guide step may be shown next and keeps the progress. stateDict holds the last
 * reported step of each guide, while the pipelines hold the progress of this session. Trigger()
 * and Skip() consult GetNextStep(), report the step through UploadGuideFinish() and then advance
 * the pipeline. InterruptGuides() takes abandoned guides out of progress, so that others can start
 * and the abandoned ones can resume at NextStep.
 */
#include "progression/guide/guide_manager.h"

#include "core/dialog/dialog.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/services/player_services.h"
#include "engine/base/find_value.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "progression/guide/first_race.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

using engine::Bind;
using net::GuidePipelineType;
using net::WsClientEvents;

RACER_PLAYER_SERVICE(GuideManager);

void GuideMsgHandler::AddListener() {
  routes.On(WsClientEvents::GuideSync, Bind<&GuideManager::OnGuideSync>(&Mgr));
}

GuideManager::GuideManager() : pipelines(MakeGuidePipelines()) {}

void GuideManager::Init() {
  ManagerOf::Init();
  core::Bus().Subscribe(Bind<&GuideManager::OnMatchCancel>(this));
}

void GuideManager::OnGuideSync(const pb::FinishedGuideInfo& message) {
  // The message replaces the whole state, so a step that was stored locally but is not in the
  // message is forgotten.
  stateDict.clear();
  for (const pb::Int32Entry& guide : message.guidestate()) {
    stateDict[static_cast<GuidePipelineType>(guide.key())] = guide.value();
  }
}

void GuideManager::OnMatchCancel(const core::EventMatchCancel&) { FirstRace::GiveUp(); }

const GuidePipeline* GuideManager::Find(GuidePipelineType type) const {
  const auto found = std::ranges::find(pipelines, type, &GuidePipeline::Type);
  return found == pipelines.end() ? nullptr : &*found;
}

bool GuideManager::IsFinished(GuidePipelineType type) const {
  const GuidePipeline* const guide = Find(type);
  // For such a guide the stored step is ignored. The privacy policy, for example, is offered again
  // as step 1 until consent is stored, even though Trigger() has already reported it.
  if (guide && guide->IsFinishedWhenNotReady) return !guide->IsReady();
  const auto* const state = engine::FindValue(stateDict, type);
  return state && *state > 0;
}

bool GuideManager::IsConditionMet(GuidePipelineType type, int) const {
  const GuidePipeline* const guide = Find(type);
  return guide && guide->IsConditionMet();
}

int GuideManager::GetPipelineStep(GuidePipelineType type) const {
  const GuidePipeline* const guide = Find(type);
  return guide ? guide->CurStep : 0;
}

bool GuideManager::Trigger(GuidePipelineType type, int step, std::function<void()> complete) {
  const auto guide = std::ranges::find(pipelines, type, &GuidePipeline::Type);
  // Starts no guide while all dialogs are being closed, because it would be closed, too.
  if (guide == pipelines.end() || core::Dialog<>::IsClosingAll()) return false;
  const int next = GetNextStep(*guide);
  // The player completed this step before leaving the guide. If steps 1 and 2 were completed, next
  // is 3, so triggering 2 only runs the callback. If the guide may not start, next is 0 and the
  // call fails below.
  if (!guide->InProgress() && step < next) {
    if (complete) complete();
    return true;
  }
  if (step != next) return false;
  UploadGuideFinish(type, step);
  // Must be cleared, or a guide whose last step has been shown would still offer NextStep, which
  // then lies beyond its steps.
  guide->IsInterrupted = false;
  // Until the callback runs, this step counts as not completed, so a player who leaves now sees it
  // again.
  guide->NextStep = step;
  // The callback keeps a reference into pipelines, so that vector must not grow or shrink after
  // construction. The check of self guards against a manager that is gone by then.
  guide->Execute(step, [self = engine::Ref(this), &guide = *guide, step, complete] {
    if (self) guide.NextStep = step + 1;
    if (complete) complete();
  });
  return true;
}

void GuideManager::Skip(GuidePipelineType type, int step) {
  const auto guide = std::ranges::find(pipelines, type, &GuidePipeline::Type);
  if (guide == pipelines.end() || step != GetNextStep(*guide)) return;
  UploadGuideFinish(type, step);
  guide->IsInterrupted = false;
  guide->CurStep = step;
  guide->NextStep = step + 1;
}

// Returns 0 if the guide may not start or continue.
int GuideManager::GetNextStep(const GuidePipeline& guide) const {
  const bool isOtherInProgress = std::ranges::any_of(pipelines, [&](const GuidePipeline& other) {
    return other.Type != guide.Type && other.InProgress();
  });
  if (isOtherInProgress) return 0;
  // A guide in progress continues without another check of its condition, which may have changed
  // since the first step.
  if (guide.InProgress()) return guide.CurStep + 1;
  // An unfinished guide starts at 1, an interrupted one resumes at NextStep, and a finished one
  // gives 0.
  const int next = !IsFinished(guide.Type) ? 1 : guide.IsInterrupted ? guide.NextStep : 0;
  return next && guide.IsConditionMet() ? next : 0;
}

// Stores the step locally as well, because the server may send the new state much later.
void GuideManager::UploadGuideFinish(GuidePipelineType type, int step) {
  stateDict[type] = step;
  pb::GuideFinishReq request;
  request.add_guides(static_cast<std::int32_t>(type));
  request.set_guideindex(step);
  net::WsClient::Instance().SendEvent(WsClientEvents::GuideSave, request);
}

void GuideManager::InterruptGuides() {
  if (core::IsOpen<CommonGuideDialog>()) return;
  for (GuidePipeline& guide : pipelines) {
    // Keeps the flag of guides that were interrupted earlier, whose CurStep is already 0.
    guide.IsInterrupted |= guide.InProgress();
    guide.CurStep = 0;
  }
}

}  // namespace racer::progression
