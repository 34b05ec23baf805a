/*
 * Answers lookups for dressing a model: the part on which an item is worn, the joint for that
 * part, the asset of a skin and the label of a rarity. The methods keep no state of their own.
 * FindPart reads the cosmetics configuration, and the part it finds can be passed to GetBonePoint.
 */
#include "roster/model/dress_up_util.h"

#include "engine/base/find_value.h"
#include "engine/data/assets.h"
#include "engine/data/localisation.h"
#include "engine/model/athlete_species.h"
#include "net/config/boot_config_manager.h"

namespace racer::roster {

std::optional<FashionPartType> DressUpUtil::FindPart(std::int32_t itemId) {
  const auto& items = net::BootConfigManager::Cosmetics->FashionCfg;
  const auto* const item = engine::FindValue(items, itemId);
  if (!item) return std::nullopt;
  return static_cast<FashionPartType>(item->PartId);
}

std::string_view DressUpUtil::GetBonePoint(FashionPartType part) {
  // Indexed by the number of the FashionPartType, so the order must match the enum: Tie = 10 gives
  // Tie_root.
  constexpr std::array<std::string_view, 12> bones{"",
                                                   "Hat_root",
                                                   "Glass_root",
                                                   "Back Point",
                                                   "Mouth_root",
                                                   "Hand_L_root",
                                                   "Hand_R_root",
                                                   "Earring_L_root",
                                                   "Earring_R_root",
                                                   "Waist_L_root",
                                                   "Tie_root",
                                                   "Waist_R_Root"};
  const auto index = static_cast<std::size_t>(part);
  // FindPart casts PartId unchecked, so a part may have no enumerator; it gets the empty name,
  // like None.
  return index < bones.size() ? bones[index] : bones[0];
}

engine::AthleteSkin* DressUpUtil::GetSkinAsset(std::int32_t modelId, std::int32_t skinId) {
  const auto find = [](std::int32_t id) {
    return engine::FindAsset<engine::AthleteSkin>(std::to_string(id));
  };
  // Id 0 means no skin and goes directly to the default, as does an id without an asset.
  if (engine::AthleteSkin* skin = skinId ? find(skinId) : nullptr) return skin;
  return find(SkinUtil::GetDefaultSkin(modelId));
}

std::string DressUpUtil::GetDressUpRarityDesc(net::RarityType rarity) {
  return engine::Localise(fmt::format("label_accessory_rarity_{}", static_cast<int>(rarity)));
}

}  // namespace racer::roster
