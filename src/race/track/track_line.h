#pragma once

#include "engine/scenery/layout.h"
#include "race/track/vertex_path.h"

namespace racer::race {

// The middle of the track after a distance; straight on before its start and beyond its end. The
// scenery is built along it.
engine::TrackPoint GetTrackPoint(const VertexPath& path, float distance);

}  // namespace racer::race
