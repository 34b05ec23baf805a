#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "roster/model/big_animal_data.h"
#include "roster/model/fashion_part_type.h"

namespace racer::roster {
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::athletes {

// The view model of a skin or fashion item.
struct DressUpVm {
  std::int32_t ItemId = 0;
  bool Unlocked = false;  // owned
  bool Selected = false, Worn = false;
  bool RedDot = false;     // a task that rewards the item can be claimed
  bool NewObtain = false;  // not viewed yet
  int Discount = 0;        // percent off in the shop
};

// The items in one tab of the wardrobe, including which one is worn and which one is being tried
// on.
class DressUpHandlerBase {
 public:
  static constexpr std::int32_t EmptyID = -1;

  std::int32_t WornItem = EmptyID, SelectedItem = EmptyID;
  std::vector<std::shared_ptr<DressUpVm>> ItemVmList;  // owned items first
  int RedDotCount = 0;

  virtual ~DressUpHandlerBase() = default;
  // Reads the worn item from the athlete, and the selected one from its model's current look.
  void Update(const roster::AthleteInfo& athlete, const roster::BigAnimalData& look);
  // Selects the item and tries it on. If it was already selected, takes it off.
  void HandlerItemClick(DressUpVm& item, roster::BigAnimalData& look);
  // Puts on the selected item, or takes it off if it is already worn.
  void HandlerWorn(std::int32_t athleteId, roster::BigAnimalData& look);

 protected:
  void Add(std::int32_t itemId);
  virtual std::int32_t GetWorn(const roster::AthleteInfo& athlete) const = 0;
  virtual std::int32_t GetTried(const roster::BigAnimalData& look) const = 0;
  virtual void HandlerPutOn(roster::BigAnimalData& look) const = 0;
  virtual void HandlerTakeOff(roster::BigAnimalData& look) const = 0;
  virtual void UploadWornData(std::int32_t athleteId) const = 0;

 private:
  void UpdateBasicData(std::int32_t worn, std::int32_t selected);
};

// The skins of a species. A skin with its own hat replaces the hat that is worn.
class DressUpHandlerSkin : public DressUpHandlerBase {
 public:
  explicit DressUpHandlerSkin(std::int32_t modelId);

 private:
  std::int32_t GetWorn(const roster::AthleteInfo& athlete) const override;
  std::int32_t GetTried(const roster::BigAnimalData& look) const override { return look.SkinId; }
  void HandlerPutOn(roster::BigAnimalData& look) const override;
  void HandlerTakeOff(roster::BigAnimalData& look) const override;
  void UploadWornData(std::int32_t athleteId) const override;
  // Puts the athlete's own clothes back on where the current skin has replaced them.
  void PutBackClothes(roster::BigAnimalData& look) const;

  std::int32_t ModelId;
};

// The fashion items for one part of the body.
class DressUpHandlerFashion : public DressUpHandlerBase {
 public:
  explicit DressUpHandlerFashion(roster::FashionPartType part);

 private:
  std::int32_t GetWorn(const roster::AthleteInfo& athlete) const override;
  std::int32_t GetTried(const roster::BigAnimalData& look) const override;
  void HandlerPutOn(roster::BigAnimalData& look) const override;
  void HandlerTakeOff(roster::BigAnimalData& look) const override {
    look.FashionDict.erase(PartType);
  }
  void UploadWornData(std::int32_t athleteId) const override;

  roster::FashionPartType PartType;
};

}  // namespace racer::athletes
