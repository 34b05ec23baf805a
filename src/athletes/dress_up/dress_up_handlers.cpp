/*
 * Lists the skins of a species or the fashion items of a part, and lets the player try them on and
 * wear them. The constructors fill the list through Add, and Update refreshes its marks and order
 * from the athlete and the look being tried. A click changes only the preview look and the
 * selection, while HandlerWorn also changes the worn item and uploads it through AthleteDressUp.
 * The skin and fashion handlers supply the steps that differ.
 */
#include "athletes/dress_up/dress_up_handlers.h"

#include "athletes/dress_up/athlete_dress_up.h"
#include "athletes/dress_up/dress_up_source.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/model/athlete_species.h"
#include "net/config/boot_config_manager.h"
#include "roster/athletes/athlete.h"
#include "roster/model/dress_up_util.h"
#include "ui/items/res_display_handler.h"

namespace racer::athletes {

using core::Context;
using roster::AthleteInfo;
using roster::BigAnimalData;
using roster::FashionPartType;
using ui::ResDisplayHandler;

void DressUpHandlerBase::Add(std::int32_t itemId) {
  const DressUpSource source(itemId);
  // Items that are not on display or have no model are left out of the list for good, as only the
  // constructors here call this.
  if (!source.IsDisplayed() || !ResDisplayHandler::GetAssetsModel(itemId)) return;
  ItemVmList.push_back(
      std::make_shared<DressUpVm>(DressUpVm{.ItemId = itemId, .Discount = source.GetDiscount()}));
}

void DressUpHandlerBase::Update(const AthleteInfo& athlete, const BigAnimalData& look) {
  UpdateBasicData(GetWorn(athlete), GetTried(look));
}

void DressUpHandlerBase::UpdateBasicData(std::int32_t worn, std::int32_t selected) {
  // Zero means nothing worn or selected, and is replaced by EmptyID so that later comparisons use
  // one value.
  WornItem = worn == 0 ? EmptyID : worn;
  SelectedItem = selected == 0 ? EmptyID : selected;
  const AthleteDressUp& wardrobe = Context::Services<AthleteDressUp>();
  RedDotCount = 0;
  for (const auto& item : ItemVmList) {
    item->Unlocked = wardrobe.ItemSet.contains(item->ItemId);
    item->Selected = item->ItemId == SelectedItem;
    item->Worn = item->ItemId == WornItem;
    item->RedDot = DressUpSource(item->ItemId).CanClaim();
    item->NewObtain = wardrobe.NewItemSet.contains(item->ItemId);
    // An item that is both claimable and new adds one, not two.
    RedDotCount += item->RedDot || item->NewObtain;
  }
  const auto getKey = [](const DressUpVm& item) {
    // Sorts unlocked items first, then higher rarity, then lower ID. An unlocked item 7 of rarity
    // 2 gives (false, -2, 7) and precedes a locked item 3 of rarity 5, which gives (true, -5, 3).
    return std::tuple(!item.Unlocked, -static_cast<int>(ResDisplayHandler::GetRarity(item.ItemId)),
                      item.ItemId);
  };
  std::ranges::sort(ItemVmList,
                    [&](const auto& a, const auto& b) { return getKey(*a) < getKey(*b); });
}

void DressUpHandlerBase::HandlerItemClick(DressUpVm& item, BigAnimalData& look) {
  // A second click on the selected item deselects it.
  SelectedItem = SelectedItem == item.ItemId ? EmptyID : item.ItemId;
  if (SelectedItem == EmptyID) return HandlerTakeOff(look);
  Context::Services<AthleteDressUp>().RemoveNewItem(item.ItemId);
  HandlerPutOn(look);
}

// Also marks the item as viewed, even if it was bought a moment ago.
void DressUpHandlerBase::HandlerWorn(std::int32_t athleteId, BigAnimalData& look) {
  Context::Services<AthleteDressUp>().RemoveNewItem(SelectedItem);
  // Wearing the item that is already worn takes it off.
  if (SelectedItem == WornItem) {
    SelectedItem = WornItem = EmptyID;
    HandlerTakeOff(look);
  } else {
    WornItem = SelectedItem;
    HandlerPutOn(look);
  }
  // Comes last, because the overrides send WornItem, which was updated above.
  UploadWornData(athleteId);
}

DressUpHandlerSkin::DressUpHandlerSkin(std::int32_t modelId) : ModelId(modelId) {
  for (const auto& [id, skin] : net::BootConfigManager::Cosmetics->SkinCfg) {
    if (skin.BelongModelId == modelId) Add(id);
  }
}

std::int32_t DressUpHandlerSkin::GetWorn(const AthleteInfo& athlete) const {
  // Without a chosen skin the default one counts as worn, so its entry in the list is marked.
  return athlete.SkinId ? athlete.SkinId : roster::SkinUtil::GetDefaultSkin(ModelId);
}

void DressUpHandlerSkin::PutBackClothes(BigAnimalData& look) const {
  // Uses the skin still in the look, so callers must run this before they change look.SkinId.
  const engine::AthleteSkin* skin = roster::DressUpUtil::GetSkinAsset(ModelId, look.SkinId);
  const auto athlete = Context::Services<roster::Athlete>().Find(look.AthleteId);
  if (!skin || !athlete) return;
  for (const auto& [part, itemId] : athlete->GetFashionDict()) {
    const bool isReplaced = skin->accessories.contains(static_cast<int>(part));
    // Restores the athlete's own item only on parts that the skin had cleared. A part that has
    // been filled since then keeps what the player tried on.
    if (isReplaced && !look.FashionDict.contains(part)) look.FashionDict[part] = itemId;
  }
}

void DressUpHandlerSkin::HandlerTakeOff(BigAnimalData& look) const {
  PutBackClothes(look);
  look.SkinId = 0;
}

void DressUpHandlerSkin::HandlerPutOn(BigAnimalData& look) const {
  // Undoes the previous skin before applying the next. If the old skin covers part 1 and the new
  // one part 2, the item on part 1 returns and the one on part 2 goes.
  PutBackClothes(look);
  look.SkinId = SelectedItem;
  const engine::AthleteSkin* skin = roster::DressUpUtil::GetSkinAsset(ModelId, SelectedItem);
  if (!skin) return;
  for (const auto& [part, model] : skin->accessories) {
    // The skin brings its own accessory for this part. UploadSkin does the same to the athlete, so
    // the preview matches what will be worn.
    look.FashionDict.erase(static_cast<FashionPartType>(part));
  }
}

void DressUpHandlerSkin::UploadWornData(std::int32_t athleteId) const {
  Context::Services<AthleteDressUp>().UploadSkin(athleteId, WornItem);
}

DressUpHandlerFashion::DressUpHandlerFashion(FashionPartType part) : PartType(part) {
  for (const auto& [id, fashion] : net::BootConfigManager::Cosmetics->FashionCfg) {
    if (fashion.PartId == static_cast<int>(part)) Add(id);
  }
}

std::int32_t DressUpHandlerFashion::GetWorn(const AthleteInfo& athlete) const {
  return engine::GetValue(athlete.GetFashionDict(), PartType);
}

std::int32_t DressUpHandlerFashion::GetTried(const BigAnimalData& look) const {
  // Reads the look being tried, whereas GetWorn reads the athlete, so an item can be selected
  // without being worn.
  return engine::GetValue(look.FashionDict, PartType);
}

void DressUpHandlerFashion::HandlerPutOn(BigAnimalData& look) const {
  look.FashionDict[PartType] = SelectedItem;
}

void DressUpHandlerFashion::UploadWornData(std::int32_t athleteId) const {
  // The part goes along with the item, so that UploadFashion knows what to clear even when nothing
  // is worn now.
  Context::Services<AthleteDressUp>().UploadFashion(athleteId, PartType, WornItem);
}

}  // namespace racer::athletes
