/*
 * Loads athlete and fashion models into the scene through the loading system. Two of the
 * CreateAnimal overloads only turn their source, a roster athlete or a battle response, into
 * BigAnimalData and hand it to the third, which picks a template and requests an instance. The
 * rest happens in the callback: the instance is placed, its model receives the data, and the
 * caller's own callback runs last. Fashion items take the same path without athlete data.
 */
#include "race/athlete/soldier_util.h"

#include "athletes/dress_up/dress_up_util.h"
#include "athletes/roster/athlete_info.h"
#include "economy/resources/res_display_handler.h"
#include "engine/data/templates.h"
#include "net/push/map_entries.h"
#include "proto/battle_response.pb.h"
#include "ui/loading/loading_system.h"

namespace racer::race {

using athletes::DressUpUtil;
using economy::ResDisplayHandler;

namespace {

// The model's address is used only if its template has a SoldierRunBase, because CreateAnimal
// dereferences that component without a check. Otherwise the address of ResIconUnknown in the same
// folder is returned.
std::string FindAthleteTemplate(int modelId) {
  const std::string folder = "Race/athletes/";
  const std::string address = folder + ResDisplayHandler::ModelAddress(modelId);
  return engine::FindTemplate<SoldierRunBase>(address) ? address
                                                       : folder + ResDisplayHandler::ResIconUnknown;
}

}  // namespace

void SoldierUtil::CreateAnimal(const athletes::AthleteInfo& athlete, engine::Vector3 localPosition,
                               engine::SceneObject* parent, engine::LoadTicket ticket,
                               Complete complete) {
  const race::BigAnimalData data{.AthleteId = athlete.Id,
                                 .ModelId = athlete.BasicInfo.ModelId,
                                 .SkinId = athlete.SkinId,
                                 .FashionDict = athlete.GetFashionDict(),
                                 .TraitDict = athlete.BasicInfo.TraitDict};
  CreateAnimal(data, localPosition, parent, true, std::move(ticket), std::move(complete));
}

void SoldierUtil::CreateAnimal(const response::AthleteInfo& athlete, engine::LoadTicket ticket,
                               Complete complete) {
  race::BigAnimalData data{.AthleteId = athlete.athleteid(),
                           .ModelId = athlete.athletemodelid(),
                           .SkinId = athlete.skinid(),
                           .FashionDict = DressUpUtil::ToFashionPart(athlete.clothes())};
  for (const auto& [id, trait] : net::UniqueEntries(athlete.traitmap())) {
    data.TraitDict[id] = trait->value();
  }
  CreateAnimal(data, {}, nullptr, false, std::move(ticket), std::move(complete));
}

void SoldierUtil::CreateAnimal(const BigAnimalData& data, engine::Vector3 localPosition,
                               engine::SceneObject* parent, bool isOutside,
                               engine::LoadTicket ticket, Complete complete) {
  // The callback holds its own copies of data and the position, so it does not depend on the
  // locals of the other overloads. The parent is kept as a Ref and looked up only when the
  // callback runs.
  ui::LoadingSystem::System().Instantiate(
      FindAthleteTemplate(data.ModelId), std::move(ticket),
      [data, localPosition, place = engine::Ref(parent), isOutside,
       complete = std::move(complete)](ui::LoadingBase* instance) {
        // Without an instance, complete is not called, so callers get no notice of a failed load.
        if (!instance) return;
        instance->GetObject().SetActive(true);
        instance->RetPos(localPosition, {}, place.Get());
        instance->GetTransform().SetLocalScale(1);
        auto& model = *instance->GetComponent<SoldierRunBase>();
        // InitData comes before complete, so the caller receives a model that already has its
        // data.
        model.InitData(data, isOutside);
        if (complete) complete(model);
      });
}

void SoldierUtil::CreateFashion(int itemId, engine::Vector3 localPosition,
                                engine::SceneObject* parent, engine::LoadTicket ticket,
                                std::function<void(ui::LoadingBase&)> complete) {
  // The item's address is used as it is, without the athlete folder and without a fallback
  // template.
  ui::LoadingSystem::System().Instantiate(ResDisplayHandler::ModelAddress(itemId),
                                          std::move(ticket),
                                          [localPosition, place = engine::Ref(parent),
                                           complete = std::move(complete)](ui::LoadingBase* item) {
                                            if (!item) return;
                                            item->RetPos(localPosition, {}, place.Get());
                                            item->GetTransform().SetLocalScale(1);
                                            if (complete) complete(*item);
                                          });
}

}  // namespace racer::race
