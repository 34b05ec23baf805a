#pragma once

#include "engine/base/object.h"

namespace racer::race {
struct EventPreviewCreated;
}

namespace racer::modes {

// Guides new players through the selection of an athlete.
class AthleteSelectPanelGuide : public engine::Tracked {
 public:
  void Register();               // once the panel is in the scene
  void GoCaptureAthleteGuide();  // explains a species that is not owned yet
  // Runs the guides for the panel. The one about selecting an athlete requires a good favorite.
  void TriggerGuide(bool hasGoodFavourite);
  // Whether the guide made the selection this time.
  bool HasChosen() const { return hasChosen; }

 private:
  void OnPreviewCreated(const race::EventPreviewCreated&);

  bool isOnTrack = false;  // pointing at the track now
  bool hasChosen = false;
};

}  // namespace racer::modes
