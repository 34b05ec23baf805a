/*
 * Loads models through the loading system and sets them up when they arrive. Both CreateAnimal
 * overloads end in Create, which hands an Order to the loading system and continues in a callback.
 * There Prepare places and initialises the model before the caller receives it. If that fails,
 * Create runs once more with the placeholder. CreateFashion takes a shorter path that has no
 * placeholder.
 */
#include "roster/model/soldier_util.h"

#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "roster/athletes/athlete_info.h"
#include "roster/model/soldier_run_base.h"
#include "ui/items/res_display_handler.h"
#include "ui/loading/loading_system.h"

namespace racer::roster {

using ui::ResDisplayHandler;

namespace {

// A pending request for an athlete's model.
struct Order {
  BigAnimalData data;
  engine::Vector3 localPosition;
  // Kept as a Ref instead of a raw pointer, because the load finishes in a later frame.
  engine::Ref<engine::SceneObject> place;
  bool isOutside;
  engine::LoadTicket ticket;
  SoldierUtil::Complete complete;
};

// Sets the active state, place and scale anew, since a pooled instance may still carry those of
// its last use. InitData comes last, when the model is already in position.
void Prepare(ui::LoadingBase& instance, SoldierRunBase& model, const Order& order) {
  instance.GetObject().SetActive(true);
  instance.RetPos(order.localPosition, {}, order.place.Get());
  instance.GetTransform().SetLocalScale(1);
  model.InitData(order.data, order.isOutside);
}

void Create(Order order, const std::string& species) {
  // Copied first, because the lambda below moves `order`, and the order in which arguments are
  // evaluated is unspecified.
  const engine::LoadTicket ticket = order.ticket;
  ui::LoadingSystem::System().Instantiate(
      "athletes/models/" + species, ticket,
      [order = std::move(order), species](ui::LoadingBase* instance) {
        auto* const model = instance ? instance->GetComponent<SoldierRunBase>() : nullptr;
        if (model && engine::Guard(species, [&] { Prepare(*instance, *model, order); })) {
          // Called outside Guard, so that an error in the caller's callback is not mistaken for a
          // broken model.
          if (order.complete) order.complete(*model);
          return;
        }
        if (instance) engine::Destroy(&instance->GetObject());
        // Ends the recursion: a placeholder that fails would otherwise request itself again and
        // again. `complete` is not called in this case.
        if (species == ResDisplayHandler::ResIconUnknown) return;
        engine::LogError(fmt::format("{} has an incomplete model {}; using a stand-in",
                                     order.data.ModelId, species));
        // The captured order is const here, so this passes a copy with the same ticket, place and
        // callback. The caller's callback still runs at most once, since the first attempt did not
        // reach it.
        Create(order, ResDisplayHandler::ResIconUnknown);
      });
}

}  // namespace

void SoldierUtil::CreateAnimal(const AthleteInfo& athlete, engine::Vector3 localPosition,
                               engine::SceneObject* parent, engine::LoadTicket ticket,
                               Complete complete) {
  const BigAnimalData data{.AthleteId = athlete.Id,
                           .ModelId = athlete.BasicInfo.ModelId,
                           .SkinId = athlete.SkinId,
                           .FashionDict = athlete.GetFashionDict(),
                           .TraitDict = athlete.BasicInfo.TraitDict};
  CreateAnimal(data, localPosition, parent, true, std::move(ticket), std::move(complete));
}

void SoldierUtil::CreateAnimal(const BigAnimalData& data, engine::Vector3 localPosition,
                               engine::SceneObject* parent, bool isOutside,
                               engine::LoadTicket ticket, Complete complete) {
  Create({data, localPosition, parent, isOutside, std::move(ticket), std::move(complete)},
         ResDisplayHandler::ModelAddress(data.ModelId));
}

void SoldierUtil::CreateFashion(int itemId, engine::Vector3 localPosition,
                                engine::SceneObject* parent, engine::LoadTicket ticket,
                                std::function<void(ui::LoadingBase&)> complete) {
  ui::LoadingSystem::System().Instantiate(ResDisplayHandler::ModelAddress(itemId),
                                          std::move(ticket),
                                          [localPosition, place = engine::Ref(parent),
                                           complete = std::move(complete)](ui::LoadingBase* item) {
                                            // Without an item there is nothing to place, and
                                            // `complete` is not called.
                                            if (!item) return;
                                            item->RetPos(localPosition, {}, place.Get());
                                            item->GetTransform().SetLocalScale(1);
                                            if (complete) complete(*item);
                                          });
}

}  // namespace racer::roster
