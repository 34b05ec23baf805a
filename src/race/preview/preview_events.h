#pragma once

namespace racer::race {

// Published when a track model was added to the scene.
struct EventPreviewCreated {};

// Published by guides, to draw the track model above the interface and point at it.
struct EventPreviewDepth {
  bool Reset = false;  // restores the default; Depth is ignored
  int Depth = 0;
};

}  // namespace racer::race
