/*
 * Maps the numeric model of a track object to a template under Race/objects/ and creates a copy of
 * it, or of a placeholder if there is none.
 */
#include "race/units/interact_unit.h"

#include "engine/base/log.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"

namespace racer::race {

std::string InteractUnitUtil::GetAssetName(int modelId) {
  switch (modelId) {
    case 125:
      return "InteractCow";
    case 225:
      return "InteractBarrier";
    case 325:
      return "InteractDonut_Chocolate";
    case 425:
      return "InteractSandstorm";
    case 525:
      return "InteractCactuso";
    case 625:
      return "InteractIceCube";
    case 725:
      return "InteractSnailo";
    case 825:
      return "InteractBoosterArrow";
    default:
      return {};
  }
}

InteractUnit& InteractUnitUtil::Create(int modelId, engine::SceneObject* parent) {
  const std::string folder = "Race/objects/";
  // Both an unknown model, whose empty name leaves the bare folder, and a listed one without a
  // template end in the fallback below.
  const auto* source = engine::FindTemplate<InteractUnit>(folder + GetAssetName(modelId));
  if (!source) {
    engine::LogError(fmt::format("there is no track object {}", modelId));
    source = &engine::RequireTemplate(folder + "InteractUnknown").Require<InteractUnit>();
  }
  return engine::Instantiate(*source, parent);
}

}  // namespace racer::race
