#pragma once

#include "engine/model/athlete.h"

namespace racer::economy {

// An athlete that can be won, alive in the interface: its species, or one of its looks. Stands
// around a kit/figure.
class RewardFigure : public engine::Component {
 public:
  void Setup(std::int32_t itemId);

 private:
  engine::Ref<engine::Athlete> athlete;

  BOOST_DESCRIBE_CLASS(RewardFigure, (Component), (), (), (athlete))
};

}  // namespace racer::economy
