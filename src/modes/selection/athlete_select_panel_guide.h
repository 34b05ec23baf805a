#pragma once

#include "engine/base/object.h"

namespace racer::race {
struct EventPreviewCreated;
}

namespace racer::modes {

// Guides new players through the selection of an athlete.
class AthleteSelectPanelGuide : public engine::Tracked {
 public:
  void Register();               // call once the panel is in the scene
  void GoCaptureAthleteGuide();  // explains a species that the player does not own yet
  // Runs the guides for the panel. The guide to selecting an athlete runs only if the first athlete
  // in the list is a good choice.
  void TriggerGuide(bool hasGoodFavourite);
  // Whether a guide has told the player which athlete to select.
  bool HasChosen() const { return hasChosen; }

 private:
  void OnPreviewCreated(const race::EventPreviewCreated&);

  bool isOnTrack = false;  // a guide points at the track now
  bool hasChosen = false;
};

}  // namespace racer::modes
