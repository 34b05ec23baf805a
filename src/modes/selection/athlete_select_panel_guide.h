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
  void GoCaptureAthleteGuide();  // a species that the player could still get is explained
  // The panel has appeared. The lesson about choosing waits for a favourite who is worth it.
  void TriggerGuide(bool hasGoodFavourite);
  // It has told him this time whom to take.
  bool HasChosen() const { return hasChosen; }

 private:
  void OnPreviewCreated(const race::EventPreviewCreated&);

  bool isOnTrack = false;  // points at the track now
  bool hasChosen = false;
};

}  // namespace racer::modes
