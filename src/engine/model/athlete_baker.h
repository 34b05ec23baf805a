#pragma once

#include <array>

#include "engine/model/athlete_file.h"
#include "engine/model/athlete_species.h"

namespace racer::engine {

// Makes the meshes of a species out of its shapes. Where shapes of one colour meet, the normals
// lean towards each other, so that they look like one body; where they come close, both get darker.
// Colours are places on a palette one pixel high, so that all skins share the meshes.
// For any thread.
std::array<MeshData, 3> BakeAthlete(const AthleteSpecies::Skeleton& skeleton,
                                    const SpeciesFile& file, bool isLow);

}  // namespace racer::engine
