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

// A thing to wear, as its cell shows it.
struct DressUpVm {
  std::int32_t ItemId = 0;
  bool Unlocked = false;  // owned
  bool Selected = false, Worn = false;
  bool RedDot = false;     // its task can be claimed
  bool NewObtain = false;  // not looked at yet
  int Discount = 0;        // percent off in the shop
};

// What one tab of the wardrobe holds, what the athlete wears of it and what it tries on.
class DressUpHandlerBase {
 public:
  static constexpr std::int32_t EmptyID = -1;

  std::int32_t WornItem = EmptyID, SelectedItem = EmptyID;
  std::vector<std::shared_ptr<DressUpVm>> ItemVmList;  // the player's own first
  int RedDotCount = 0;

  virtual ~DressUpHandlerBase() = default;
  // Takes both from the athlete and from how its model looks now.
  void Update(const roster::AthleteInfo& athlete, const roster::BigAnimalData& look);
  // Chooses the thing, or none when it was chosen already, and tries it on.
  void HandlerItemClick(DressUpVm& item, roster::BigAnimalData& look);
  // Wears the chosen thing, or takes it off when it is worn.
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

// The skins of a species. One that brings its own hat takes off the hat that is worn.
class DressUpHandlerSkin : public DressUpHandlerBase {
 public:
  explicit DressUpHandlerSkin(std::int32_t modelId);

 private:
  std::int32_t GetWorn(const roster::AthleteInfo& athlete) const override;
  std::int32_t GetTried(const roster::BigAnimalData& look) const override { return look.SkinId; }
  void HandlerPutOn(roster::BigAnimalData& look) const override;
  void HandlerTakeOff(roster::BigAnimalData& look) const override { look.SkinId = 0; }
  void UploadWornData(std::int32_t athleteId) const override;

  std::int32_t ModelId;
};

// What can be worn on one part of the body.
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
