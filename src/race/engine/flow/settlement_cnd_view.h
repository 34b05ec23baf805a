#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "race/view/results/complete_star.h"

namespace racer::race {

// What earns stars in this race, as rows of the HUD.
class SettlementCndView : public engine::Component {
 public:
  void Setup(const std::vector<CompleteStarVm>& viewModels);
};

}  // namespace racer::race
