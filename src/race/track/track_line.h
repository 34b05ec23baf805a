#pragma once

#include "engine/scenery/layout.h"
#include "race/track/vertex_path.h"

namespace racer::race {

// Returns the center of the track at that distance from its start. Beyond both ends, the track
// continues straight. The scenery is built along this line.
engine::TrackPoint GetTrackPoint(const VertexPath& path, float distance);

}  // namespace racer::race
