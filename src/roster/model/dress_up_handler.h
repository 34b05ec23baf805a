#pragma once

#include <map>

#include "engine/model/athlete_species.h"
#include "engine/scene/scene_object.h"
#include "roster/model/big_animal_data.h"

namespace racer::ui {
class LoadingBase;
}

namespace racer::roster {

class SoldierRunBase;

// The colours of an athlete, and what belongs to them: a crown on a golden lion.
class SkinHandler {
 public:
  explicit SkinHandler(SoldierRunBase& runBase) : RunBase(runBase) {}

  // Fashion items take the place of what the skin brings for the same part.
  void RefreshSkin();

 private:
  void CreateSkinFashion(FashionPartType part, const std::string& model);

  SoldierRunBase& RunBase;
  engine::Ref<engine::AthleteSkin> skinInUse;
  std::map<FashionPartType, engine::Ref<engine::SceneObject>> skinFashionModel;
};

// The fashion items that an athlete wears, one on each part.
class FashionHandler {
 public:
  explicit FashionHandler(SoldierRunBase& runBase) : RunBase(runBase) {}

  void RefreshFashion();
  void ClearFashion();

 private:
  struct Worn {
    int ItemId = 0;
    std::uint32_t loads = 0;
    engine::Ref<ui::LoadingBase> model;  // none while it loads
  };
  void CreateFashion(FashionPartType part, int itemId);
  static void ClearFashion(Worn& worn);

  SoldierRunBase& RunBase;
  std::map<FashionPartType, Worn> FashionModel;  // parts stay, as tickets count in them
};

// Dresses a model as its BigAnimalData says.
class DressUpHandler {
 public:
  explicit DressUpHandler(SoldierRunBase& runBase) : skin(runBase), fashion(runBase) {}

  // After the data was changed.
  void RefreshDressUp() {
    skin.RefreshSkin();
    fashion.RefreshFashion();
  }
  // Takes off all fashion.
  void ClearDressUp() { fashion.ClearFashion(); }

 private:
  SkinHandler skin;
  FashionHandler fashion;
};

}  // namespace racer::roster
