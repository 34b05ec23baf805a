#pragma once

namespace racer::race {

// A track model was added to the scene.
struct EventPreviewCreated {};

// Guides draw the track model above the interface to point at it.
struct EventPreviewDepth {
  bool Reset = false;  // restores the default; Depth is ignored
  int Depth = 0;
};

}  // namespace racer::race
