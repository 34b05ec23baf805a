/*
 * Brings a model's skin, accessories and fashion items in line with its BigAnimalData, changing
 * just what differs from what it already wears. The skin comes first, and its accessories give way
 * on parts for which FashionDict has an item. Fashion items load asynchronously, so each part
 * keeps a load count that tells whether a finished load is still wanted.
 */
#include "roster/model/dress_up_handler.h"

#include "engine/base/find_value.h"
#include "engine/data/assets.h"
#include "roster/model/dress_up_util.h"
#include "roster/model/soldier_run_base.h"
#include "roster/model/soldier_util.h"
#include "ui/loading/loading_base.h"

namespace racer::roster {

namespace {

// Returns the species' default skin if the model's own skin does not exist.
engine::AthleteSkin* FindSkin(const SoldierRunBase& model) {
  const std::string& species = model.GetAthlete().species;
  const int id = model.BigAnimalData.SkinId;
  auto* skin = id ? engine::FindAsset<engine::AthleteSkin>(std::to_string(id)) : nullptr;
  // A skin made for another species counts as missing, too.
  return skin && skin->species == species ? skin : engine::FindAsset<engine::AthleteSkin>(species);
}

}  // namespace

void SkinHandler::RefreshSkin() {
  engine::AthleteSkin* skin = FindSkin(RunBase);
  if (!skin) return;
  if (skinInUse != skin) {
    RunBase.GetAthlete().WearSkin(*skin);
    for (const auto& [part, model] : skinFashionModel) engine::Destroy(model);
    skinFashionModel.clear();
    skinInUse = skin;
  }
  // Runs even if the skin is unchanged, because FashionDict may have gained or lost a part.
  for (const auto& [part, model] : skin->accessories) {
    CreateSkinFashion(static_cast<FashionPartType>(part), model);
  }
}

void SkinHandler::CreateSkinFashion(FashionPartType part, const std::string& model) {
  engine::Ref<engine::SceneObject>& present = skinFashionModel[part];
  if (RunBase.BigAnimalData.FashionDict.contains(part)) {
    engine::Destroy(present);
  } else if (!present) {
    present = RunBase.GetAthlete().Wear(model);
  }
}

void FashionHandler::RefreshFashion() {
  const auto& wanted = RunBase.BigAnimalData.FashionDict;
  // Removal comes first: when hat 5 gives way to hat 7, this pass sets ItemId to 0, and the next
  // pass sees 0 != 7 and loads the new one.
  for (auto& [part, worn] : FashionModel) {
    const auto* const found = engine::FindValue(wanted, part);
    if (!found || *found != worn.ItemId) ClearFashion(worn);
  }
  for (const auto& [part, itemId] : wanted) {
    if (FashionModel[part].ItemId != itemId) CreateFashion(part, itemId);
  }
}

void FashionHandler::CreateFashion(FashionPartType part, int itemId) {
  Worn& worn = FashionModel[part];
  // Recorded before the load ends, so that another refresh does not request the item again.
  worn.ItemId = itemId;
  engine::SceneObject* bone = RunBase.FindBone(DressUpUtil::GetBonePoint(part));
  if (!bone) return;
  // If the item is taken off or replaced while loading, it returns to its pool at once.
  SoldierUtil::CreateFashion(itemId, {}, bone, engine::LoadTicket(RunBase, worn.loads),
                             [&worn](ui::LoadingBase& model) { worn.model = &model; });
}

void FashionHandler::ClearFashion(Worn& worn) {
  // Makes the ticket of a pending load outdated; while loading, model is null and there is nothing
  // to recycle.
  ++worn.loads;
  worn.ItemId = 0;
  if (worn.model) worn.model->Recycle();
  worn.model = nullptr;
}

void FashionHandler::ClearFashion() {
  for (auto& [part, worn] : FashionModel) ClearFashion(worn);
}

}  // namespace racer::roster
