#pragma once

#include "engine/scene/scene_object.h"

namespace racer::race {

// The bubble in which a unit shows a feeling.
class EmojiInfo : public engine::Component {
 public:
  // Dropped while one is showing.
  void ShowEmoji(int emoji);
};

}  // namespace racer::race
