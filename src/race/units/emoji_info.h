#pragma once

#include "engine/effects/sprite_renderer.h"

namespace racer::race {

// The emoji bubble over a unit.
class EmojiInfo : public engine::Component {
 public:
  float baseScale = 1;

  // Does nothing while another emoji is shown.
  void ShowEmoji(int emoji);
  bool IsShowing() const { return Showing; }

  void OnDisabled() override { Showing = false; }

 private:
  void Open();
  void Close();

  engine::Ref<engine::SpriteRenderer> emojiSpriteRenderer;
  bool Showing = false;

  BOOST_DESCRIBE_CLASS(EmojiInfo, (Component), (baseScale), (), (emojiSpriteRenderer))
};

}  // namespace racer::race
