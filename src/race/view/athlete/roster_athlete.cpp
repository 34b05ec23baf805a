// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/athlete/soldier_util.h"

namespace racer::race {

// The type of the first argument picks the overload: athletes::AthleteInfo here,
// response::AthleteInfo or BigAnimalData in soldier_util.cpp.
void SoldierUtil::CreateAnimal(const athletes::AthleteInfo& athlete, engine::Vector3 localPosition,
                               engine::SceneObject* parent, engine::LoadTicket ticket,
                               Complete complete) {}

}  // namespace racer::race
