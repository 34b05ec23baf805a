#pragma once

#include "engine/scenery/layout.h"
#include "race/track/vertex_path.h"

namespace racer::race {

// The track's center at a distance, extended straight beyond both ends. The scenery is built along
// it.
engine::TrackPoint GetTrackPoint(const VertexPath& path, float distance);

}  // namespace racer::race
