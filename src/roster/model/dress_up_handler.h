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

// Applies an athlete's skin, including its accessories, such as the crown of a golden lion.
class SkinHandler {
 public:
  explicit SkinHandler(SoldierRunBase& runBase) : RunBase(runBase) {}

  // Fashion items replace the skin's accessories on the same part.
  void RefreshSkin();

 private:
  void CreateSkinFashion(FashionPartType part, const std::string& model);

  SoldierRunBase& RunBase;
  engine::Ref<engine::AthleteSkin> skinInUse;
  std::map<FashionPartType, engine::Ref<engine::SceneObject>> skinFashionModel;
};

// Shows the fashion items that an athlete wears, one on each part.
class FashionHandler {
 public:
  explicit FashionHandler(SoldierRunBase& runBase) : RunBase(runBase) {}

  void RefreshFashion();
  void ClearFashion();

 private:
  struct Worn {
    int ItemId = 0;
    std::uint32_t loads = 0;
    engine::Ref<ui::LoadingBase> model;  // null while loading
  };
  void CreateFashion(FashionPartType part, int itemId);
  static void ClearFashion(Worn& worn);

  SoldierRunBase& RunBase;
  // Entries are never erased, because load tickets refer to them.
  std::map<FashionPartType, Worn> FashionModel;
};

// Dresses a model according to its BigAnimalData.
class DressUpHandler {
 public:
  explicit DressUpHandler(SoldierRunBase& runBase) : skin(runBase), fashion(runBase) {}

  // Call this after the data has changed.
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
