// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/core/animals_run_manager.h"

namespace racer::race {

// Throws engine::MissingObject from each of the three data getters, so a caller gets no reference
// to use. QuitClick does nothing, and the end direction is a default vector.
AthleteCoreData& AnimalsRunManager::GetAthleteCoreData() const { throw engine::MissingObject(); }
InteractCoreData& AnimalsRunManager::GetInteractCoreData() const { throw engine::MissingObject(); }
const UnitStateMap& AnimalsRunManager::GetUnitStateMap() const { throw engine::MissingObject(); }
void AnimalsRunManager::QuitClick() {}
engine::Vector3 AnimalsRunManager::GetPathEndDirection() const { return {}; }

}  // namespace racer::race
