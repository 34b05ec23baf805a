#pragma once

#include <functional>

#include "engine/math/math.h"
#include "engine/task/load_ticket.h"
#include "roster/model/big_animal_data.h"

namespace racer::engine {
class SceneObject;
}
namespace racer::ui {
class LoadingBase;
}

namespace racer::roster {

struct AthleteInfo;
class SoldierRunBase;

// Creates the 3D models of athletes, or reuses pooled ones. `complete` receives the model in a
// later frame, unless the ticket has expired. An unknown species gets a placeholder, so there is
// always a model.
struct SoldierUtil {
  using Complete = std::function<void(SoldierRunBase&)>;

  // For an existing athlete, outside a race.
  static void CreateAnimal(const AthleteInfo& athlete, engine::Vector3 localPosition,
                           engine::SceneObject* parent, engine::LoadTicket ticket,
                           Complete complete);
  // `isOutside` means outside a race, where the model can be tapped.
  static void CreateAnimal(const BigAnimalData& data, engine::Vector3 localPosition,
                           engine::SceneObject* parent, bool isOutside, engine::LoadTicket ticket,
                           Complete complete);
  // Creates a fashion item by itself. LoadingBase::Recycle() returns it to its pool.
  static void CreateFashion(int itemId, engine::Vector3 localPosition, engine::SceneObject* parent,
                            engine::LoadTicket ticket,
                            std::function<void(ui::LoadingBase&)> complete);
};

}  // namespace racer::roster
