#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/config/athlete_records.h"
#include "roster/model/fashion_part_type.h"

namespace racer::engine {
class AthleteSkin;
}

namespace racer::roster {

// Looks up where clothes are worn, and the skins of athletes.
struct DressUpUtil {
  // Returns nullopt if it is not a fashion item.
  static std::optional<FashionPartType> FindPart(std::int32_t itemId);
  // Accepts any items. If several belong to the same part, the first one counts.
  template <class Items>
  static engine::OrderedMap<FashionPartType, std::int32_t> ToFashionPart(const Items& clothes) {
    engine::OrderedMap<FashionPartType, std::int32_t> parts;
    for (const std::int32_t itemId : clothes) {
      const auto part = FindPart(itemId);
      if (part && !parts.contains(*part)) parts[*part] = itemId;
    }
    return parts;
  }
  // The joint to which items of this part are attached. Empty for None.
  static std::string_view GetBonePoint(FashionPartType part);
  // Returns the skin, or the species' default skin if it does not exist. Null for an unknown
  // species.
  static engine::AthleteSkin* GetSkinAsset(std::int32_t modelId, std::int32_t skinId);
  static std::string GetDressUpRarityDesc(net::RarityType rarity);
};

struct SkinUtil {
  // The species to which a skin belongs.
  static constexpr std::int32_t SkinToAnimal(std::int32_t skinId) { return skinId / 10000; }
  // The skin that athletes of the species wear unless they wear another one.
  static constexpr std::int32_t GetDefaultSkin(std::int32_t modelId) {
    return modelId * 10000 + static_cast<std::int32_t>(core::ResMainType::Skin);
  }
};

}  // namespace racer::roster
