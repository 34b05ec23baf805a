#pragma once

namespace racer::race {

// A track model has come into the scene.
struct EventPreviewCreated {};

// Guides lift the track model above the interface while they point at it.
struct EventPreviewDepth {
  bool Reset = false;  // back to where it was; Depth does not count then
  int Depth = 0;
};

}  // namespace racer::race
