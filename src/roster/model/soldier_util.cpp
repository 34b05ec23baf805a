#include "roster/model/soldier_util.h"

#include "engine/base/log.h"
#include "engine/data/templates.h"
#include "roster/athletes/athlete_info.h"
#include "roster/model/soldier_run_base.h"
#include "ui/items/res_display_handler.h"
#include "ui/loading/loading_system.h"

namespace racer::roster {

using ui::ResDisplayHandler;

namespace {

std::string FindAthleteTemplate(int modelId) {
  const std::string folder = "athletes/models/";
  const std::string address = folder + ResDisplayHandler::ModelAddress(modelId);
  if (engine::FindTemplate<SoldierRunBase>(address)) return address;
  engine::LogError(fmt::format("{} needs the template {}; a stand-in runs", modelId, address));
  return folder + ResDisplayHandler::ResIconUnknown;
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
  ui::LoadingSystem::System().Instantiate(
      FindAthleteTemplate(data.ModelId), std::move(ticket),
      [data, localPosition, place = engine::Ref(parent), isOutside,
       complete = std::move(complete)](ui::LoadingBase* instance) {
        if (!instance) return;
        instance->GetObject().SetActive(true);
        instance->RetPos(localPosition, {}, place.Get());
        instance->GetTransform().SetLocalScale(1);
        auto& model = *instance->GetComponent<SoldierRunBase>();
        model.InitData(data, isOutside);
        if (complete) complete(model);
      });
}

void SoldierUtil::CreateFashion(int itemId, engine::Vector3 localPosition,
                                engine::SceneObject* parent, engine::LoadTicket ticket,
                                std::function<void(ui::LoadingBase&)> complete) {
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

}  // namespace racer::roster
