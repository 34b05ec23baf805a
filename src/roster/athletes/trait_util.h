#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/math/math.h"
#include "net/config/athlete_records.h"

namespace racer::roster {

struct AthleteInfo;

// The colours of a trait's rarity, as the style guide calls them.
struct TraitAsset {
  std::string PanelEdge, MarkFill;
  std::string Face;  // of a tag
  engine::Color TextColor;
};

// What traits do. They are items too: name and rarity are at ui::ResDisplayHandler.
struct TraitUtil {
  // The athlete's trait and its level; zeros when it has none.
  static std::pair<std::int32_t, std::int32_t> GetTrait(const AthleteInfo& athlete);
  static std::string GetTraitRarityDesc(net::RarityType rarity);
  // That of a common one when it has no rarity.
  static const TraitAsset& GetTraitAsset(std::int32_t traitId);
  // With the strength that it has at this level; empty for a level that it does not have.
  static std::string GetTraitDesc(std::int32_t traitId, std::int32_t traitLv);
  // Null for a level that it does not have.
  static const std::vector<net::EffectData>* FindTraitEffects(std::int32_t traitId,
                                                              std::int32_t traitLv);
  // How many uses the trait adds to those that the athlete's skill has in a race.
  static std::int32_t GetTraitSkillTimesAdd(const AthleteInfo& athlete, std::int32_t baseCnt);
};

}  // namespace racer::roster
