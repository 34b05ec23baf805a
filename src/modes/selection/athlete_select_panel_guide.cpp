/*
 * Chains tutorial steps through the GuideManager service and raises the track preview while a step
 * points at it. TriggerGuide starts the track steps, whose end resets the preview's depth and
 * leads on to the training steps. It also starts the steps on recommendations, on choosing an
 * athlete and on the whistle. The flag isOnTrack links these steps to OnPreviewCreated, which
 * raises a preview only while it is set.
 */
#include "modes/selection/athlete_select_panel_guide.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "progression/guide/guide_manager.h"
#include "race/preview/preview_events.h"

namespace racer::modes {

using net::GuidePipelineType;

namespace {

// Runs the steps one after another, each when the previous one is done.
bool TriggerSteps(GuidePipelineType type, int first, int last) {
  auto* const guide = core::Context::FindService<progression::GuideManager>();
  // The result covers the first step only, because later steps start from its callback.
  return guide && guide->Trigger(type, first, [=] {
    if (first < last) TriggerSteps(type, first + 1, last);
  });
}

}  // namespace

void AthleteSelectPanelGuide::Register() {
  core::Bus().Subscribe(engine::Bind<&AthleteSelectPanelGuide::OnPreviewCreated>(this));
}

void AthleteSelectPanelGuide::TriggerGuide(bool hasGoodFavourite) {
  constexpr int Track = 2, Marks = 3, Training = 4, Go = 5;
  auto* const guide = core::Context::FindService<progression::GuideManager>();
  if (!guide) return;
  const auto goOn = [self = engine::Ref(this)] {
    if (self) self->isOnTrack = false;
    core::Bus().Publish(race::EventPreviewDepth{.Reset = true});
    TriggerSteps(GuidePipelineType::PvpMatch, Training, Go);
  };
  isOnTrack = true;  // set before Trigger(), which may call goOn() at once
  // If goOn() has already cleared isOnTrack during the call, &= keeps it false although Trigger()
  // returns true.
  isOnTrack &= guide->Trigger(GuidePipelineType::PvpMatch, Track, [guide, goOn] {
    guide->Trigger(GuidePipelineType::PvpMatch, Marks, goOn);
  });
  TriggerSteps(GuidePipelineType::AthleteRec, 1, 1);
  const auto showWhistle = [] { TriggerSteps(GuidePipelineType::ItemGoldWhistle, 1, 3); };
  hasChosen = hasGoodFavourite && guide->Trigger(GuidePipelineType::AthleteSelect, 1, showWhistle);
  // The whistle steps otherwise wait for the end of the selection step.
  if (!hasChosen) showWhistle();
}

void AthleteSelectPanelGuide::GoCaptureAthleteGuide() {
  TriggerSteps(GuidePipelineType::AthleteRec, 2, 2);
}

void AthleteSelectPanelGuide::OnPreviewCreated(const race::EventPreviewCreated&) {
  constexpr int AboveInterface = 10;
  if (isOnTrack) core::Bus().Publish(race::EventPreviewDepth{.Depth = AboveInterface});
}

}  // namespace racer::modes
