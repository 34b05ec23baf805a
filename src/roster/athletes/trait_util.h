#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/math/math.h"
#include "net/config/athlete_records.h"

namespace racer::roster {

struct AthleteInfo;

// The colors of a trait's rarity, as named in the style guide.
struct TraitAsset {
  std::string PanelEdge, MarkFill;
  std::string Face;  // the face for tags
  engine::Color TextColor;
};

// The effects of traits. Traits are items, so ui::ResDisplayHandler knows their names and rarities.
struct TraitUtil {
  // Returns the athlete's trait and its level, or zeros if it has none.
  static std::pair<std::int32_t, std::int32_t> GetTrait(const AthleteInfo& athlete);
  static std::string GetTraitRarityDesc(net::RarityType rarity);
  // Returns the colors of the common rarity for an unknown trait.
  static const TraitAsset& GetTraitAsset(std::int32_t traitId);
  // Includes the strength at this level. Empty if the trait does not have the level.
  static std::string GetTraitDesc(std::int32_t traitId, std::int32_t traitLv);
  // Returns null if the trait does not have the level.
  static const std::vector<net::EffectData>* FindTraitEffects(std::int32_t traitId,
                                                              std::int32_t traitLv);
  // The number of uses per race that the trait adds to the athlete's skill.
  static std::int32_t GetTraitSkillTimesAdd(const AthleteInfo& athlete, std::int32_t baseCnt);
};

}  // namespace racer::roster
