#pragma once

#include "engine/model/athlete.h"

namespace racer::economy {

// Shows an athlete that can be won as an animated figure: the species, or one of its skins.
// Contains a kit/figure.
class RewardFigure : public engine::Component {
 public:
  void Setup(std::int32_t itemId);

 private:
  engine::Ref<engine::Athlete> athlete;

  BOOST_DESCRIBE_CLASS(RewardFigure, (Component), (), (), (athlete))
};

}  // namespace racer::economy
