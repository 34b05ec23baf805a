#pragma once

#include "engine/scene/scene_object.h"

namespace racer::athletes {

// A tag over an athlete that names its trait; it pops up while the trait works.
class AthleteTraitTip : public engine::Component {
 public:
  void Setup();
  void SetTrait(int traitType);
  void ShowTrait();
  void HideTrait();
};

}  // namespace racer::athletes
