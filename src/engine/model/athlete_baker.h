#pragma once

#include <array>

#include "engine/model/athlete_file.h"
#include "engine/model/athlete_species.h"

namespace racer::engine {

// Builds the meshes of a species from its shapes. Where shapes of one color meet, their normals are
// blended, so that they look like one body. Surfaces are darker where another shape is close
// (ambient occlusion). Colors are stored as texture coordinates into a palette one pixel high, so
// that all skins can share the meshes. Can be called on any thread.
std::array<MeshData, 3> BakeAthlete(const AthleteSpecies::Skeleton& skeleton,
                                    const SpeciesFile& file, AthleteDetail detail);

}  // namespace racer::engine
