#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/ordered_map.h"
#include "net/config/athlete_records.h"
#include "roster/model/fashion_part_type.h"

namespace racer::engine {
class AthleteSkin;
}

namespace racer::roster {

// Where clothes belong.
struct DressUpUtil {
  // Nothing for what is no fashion item.
  static std::optional<FashionPartType> FindPart(std::int32_t itemId);
  // Of any items; the first one of each part counts.
  template <class Items>
  static engine::OrderedMap<FashionPartType, std::int32_t> ToFashionPart(const Items& clothes) {
    engine::OrderedMap<FashionPartType, std::int32_t> parts;
    for (const std::int32_t itemId : clothes) {
      const auto part = FindPart(itemId);
      if (part && !parts.contains(*part)) parts[*part] = itemId;
    }
    return parts;
  }
  // The joint that carries what is worn there; empty for no part.
  static std::string_view GetBonePoint(FashionPartType part);
  // The look of that skin, or the species' plain one when there is no such skin. Null for an
  // unknown species.
  static engine::AthleteSkin* GetSkinAsset(std::int32_t modelId, std::int32_t skinId);
  static std::string GetDressUpRarityDesc(net::RarityType rarity);
};

struct SkinUtil {
  // The species that a skin is for.
  static constexpr std::int32_t SkinToAnimal(std::int32_t skinId) { return skinId / 10000; }
};

}  // namespace racer::roster
