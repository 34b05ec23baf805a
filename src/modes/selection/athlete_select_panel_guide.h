#pragma once

#include "engine/base/object.h"

namespace racer::race {
struct EventPreviewCreated;
}

namespace racer::modes {

// Leads a new player through the choice of an athlete.
class AthleteSelectPanelGuide : public engine::Tracked {
 public:
  void Register();               // once the panel is in the scene
  void TriggerGuide();           // the panel has appeared
  void GoCaptureAthleteGuide();  // a species that the player could still get is explained

 private:
  void OnPreviewCreated(const race::EventPreviewCreated&);

  bool isOnTrack = false;  // points at the track now
};

}  // namespace racer::modes
