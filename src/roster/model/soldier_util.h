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

// Makes the 3D models of athletes, or takes those that were given back. The action gets the model
// in one of the next frames; nothing comes once the ticket is void. An unknown species gets a
// stand-in, so there is always a model.
struct SoldierUtil {
  using Complete = std::function<void(SoldierRunBase&)>;

  // Of the player's roster.
  static void CreateAnimal(const AthleteInfo& athlete, engine::Vector3 localPosition,
                           engine::SceneObject* parent, engine::LoadTicket ticket,
                           Complete complete);
  // Outside a race it can be tapped.
  static void CreateAnimal(const BigAnimalData& data, engine::Vector3 localPosition,
                           engine::SceneObject* parent, bool isOutside, engine::LoadTicket ticket,
                           Complete complete);
  // A fashion item by itself; its handle gives it back.
  static void CreateFashion(int itemId, engine::Vector3 localPosition, engine::SceneObject* parent,
                            engine::LoadTicket ticket,
                            std::function<void(ui::LoadingBase&)> complete);
};

}  // namespace racer::roster
