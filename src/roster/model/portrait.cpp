/*
 * Builds the name of an athlete's icon. Clothes that a portrait shows lead to a composed name;
 * without them, or for an unknown species, the icon of the skin or model serves.
 */
#include "roster/model/portrait.h"

#include <fmt/ranges.h>

#include "engine/model/athlete_species.h"
#include "ui/items/res_display_handler.h"

namespace racer::roster {

using ui::ResDisplayHandler;

namespace {

// A portrait shows the head and the chest.
bool IsInPortrait(FashionPartType part) {
  switch (part) {
    case FashionPartType::Hat:
    case FashionPartType::Glasses:
    case FashionPartType::Mouth:
    case FashionPartType::LeftEar:
    case FashionPartType::RightEar:
    case FashionPartType::Tie:
      return true;
    // A backpack alone, for example, leaves the athlete with its plain icon.
    default:
      return false;
  }
}

}  // namespace

std::string GetPortrait(std::int32_t modelId, std::int32_t skinId,
                        const engine::OrderedMap<FashionPartType, std::int32_t>& clothes) {
  const std::string species = ResDisplayHandler::ModelAddress(modelId);
  const bool hasSkin = ResDisplayHandler::GetAssetsModel(skinId);
  std::vector<std::string> items;
  for (const auto& [part, itemId] : clothes) {
    if (IsInPortrait(part)) items.push_back(ResDisplayHandler::ModelAddress(itemId));
  }
  if (items.empty() || !engine::AthleteSpecies::Exists(species)) {
    return ResDisplayHandler::IconAddress(hasSkin ? skinId : modelId);
  }
  std::ranges::sort(items);  // so that their order does not matter
  // For skin 120003 and items b and a the name ends in /120003/a,b; without a skin that segment is
  // empty but keeps its slashes.
  return fmt::format("portrait/{}/{}/{}", species, hasSkin ? std::to_string(skinId) : "",
                     fmt::join(items, ","));
}

}  // namespace racer::roster
