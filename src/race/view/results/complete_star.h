#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/tween/tween.h"

namespace racer::engine {
class Sprite;
}

namespace racer::race {

class CompleteStarItem;

// A row with a star and what earns it.
struct CompleteStarVm {
  bool StarEnable = false;
  engine::Ref<engine::Sprite> StarSprite;
  std::string DescTxt;
  bool NewStar = false;  // earned in this race
  std::function<void(CompleteStarItem&)> OnSetup;
};

}  // namespace racer::race
