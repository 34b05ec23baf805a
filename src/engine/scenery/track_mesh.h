#pragma once

#include "engine/render/mesh.h"
#include "engine/scenery/layout.h"

namespace racer::engine {

// Makes the track with its bands, lines and kerbs, between two distances along the line. Pure
// geometry, for client and server.
MeshData MakeTrackMesh(const Theme::Track& look, const TrackLine& line, float from, float to,
                       float width);

}  // namespace racer::engine
