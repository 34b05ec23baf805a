/*
 * Creates athlete models and fashion items through the loading system. An athlete from a server
 * message is first turned into BigAnimalData, then follows the same path as one whose data is
 * ready: find a template, instantiate it, place it, call InitData and report it through the
 * callback. An id without a usable model gets the placeholder address instead of failing. The
 * results arrive only through the callbacks, since the functions return nothing.
 */
#include "race/view/athlete/soldier_util.h"

#include "engine/data/templates.h"
#include "net/config/boot_config_manager.h"
#include "net/push/map_entries.h"
#include "proto/battle_response.pb.h"
#include "ui/loading/loading_system.h"

namespace racer::race {

namespace {

constexpr const char* UnknownModel = "res_icon_unknown";

// An unknown id and an entry with an empty prefab both give the placeholder, so the address is
// never empty.
std::string GetModelAddress(int itemId) {
  const auto& all = net::BootConfigManager::BasicResource->AssetsModel;
  const auto found = all.find(itemId);
  const bool hasModel = found != all.end() && !found->second.ModelPrefab.empty();
  return hasModel ? found->second.ModelPrefab : UnknownModel;
}

// Adds a second fallback to that of GetModelAddress: an address from the config counts only if a
// SoldierRunBase template is found there. The placeholder's own address is returned without this
// test.
std::string FindAthleteTemplate(int modelId) {
  const std::string folder = "Race/athletes/", address = folder + GetModelAddress(modelId);
  return engine::FindTemplate<SoldierRunBase>(address) ? address : folder + UnknownModel;
}

// The first item of each part counts.
engine::OrderedMap<FashionPartType, std::int32_t> ToFashionPart(
    const google::protobuf::RepeatedField<std::int32_t>& clothes) {
  engine::OrderedMap<FashionPartType, std::int32_t> parts;
  const auto& items = net::BootConfigManager::Cosmetics->FashionCfg;
  for (const std::int32_t id : clothes) {
    const auto item = items.find(id);
    // An id that the config does not know has no part to go on, so it is left out and the other
    // clothes still count.
    if (item == items.end()) continue;
    const auto part = static_cast<FashionPartType>(item->second.PartId);
    if (!parts.contains(part)) parts[part] = id;
  }
  return parts;
}

}  // namespace

// Builds the data, then forwards it with the default position, no parent and isOutside false. A
// caller that needs other values uses the overload below.
void SoldierUtil::CreateAnimal(const response::AthleteInfo& athlete, engine::LoadTicket ticket,
                               Complete complete) {
  race::BigAnimalData data{.AthleteId = athlete.athleteid(),
                           .ModelId = athlete.athletemodelid(),
                           .SkinId = athlete.skinid(),
                           .FashionDict = ToFashionPart(athlete.clothes())};
  for (const auto& [id, trait] : net::UniqueEntries(athlete.traitmap())) {
    data.TraitDict[id] = trait->value();
  }
  CreateAnimal(data, {}, nullptr, false, std::move(ticket), std::move(complete));
}

void SoldierUtil::CreateAnimal(const BigAnimalData& data, engine::Vector3 localPosition,
                               engine::SceneObject* parent, bool isOutside,
                               engine::LoadTicket ticket, Complete complete) {
  // The callback may run after this call has returned, so it owns copies of the data and the
  // position. The parent is held as a Ref instead of a raw pointer, because it may be destroyed in
  // the meantime.
  ui::LoadingSystem::System().Instantiate(
      FindAthleteTemplate(data.ModelId), std::move(ticket),
      [data, localPosition, place = engine::Ref(parent), isOutside,
       complete = std::move(complete)](ui::LoadingBase* instance) {
        // Without an instance the function ends here and complete is not called, so a caller must
        // not rely on hearing back.
        if (!instance) return;
        instance->GetObject().SetActive(true);
        instance->RetPos(localPosition, {}, place.Get());
        instance->GetTransform().SetLocalScale(1);
        // Dereferenced without a test, which relies on FindAthleteTemplate choosing a template
        // with this component. The placeholder template must therefore have one too.
        auto& model = *instance->GetComponent<SoldierRunBase>();
        // Comes before complete, so that the callback receives a model that already has its data.
        model.InitData(data, isOutside);
        if (complete) complete(model);
      });
}

// Unlike an athlete, an item uses the plain address from the config, without the athletes folder
// and without a template check. The callback gets the loaded object itself, after it was placed
// and scaled, and is not called if loading gives null.
void SoldierUtil::CreateFashion(int itemId, engine::Vector3 localPosition,
                                engine::SceneObject* parent, engine::LoadTicket ticket,
                                std::function<void(ui::LoadingBase&)> complete) {
  ui::LoadingSystem::System().Instantiate(GetModelAddress(itemId), std::move(ticket),
                                          [localPosition, place = engine::Ref(parent),
                                           complete = std::move(complete)](ui::LoadingBase* item) {
                                            if (!item) return;
                                            item->RetPos(localPosition, {}, place.Get());
                                            item->GetTransform().SetLocalScale(1);
                                            if (complete) complete(*item);
                                          });
}

}  // namespace racer::race
