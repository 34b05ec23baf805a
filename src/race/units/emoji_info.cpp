/*
 * Pops up an emoji sprite over a unit, holds it for a moment and fades it out. ShowEmoji sets
 * Showing, opens the bubble and schedules Close, whose fade clears the flag again; until then
 * further requests are dropped.
 */
#include "race/units/emoji_info.h"

#include "core/settings/timer.h"
#include "engine/data/assets.h"
#include "engine/tween/tween.h"

namespace racer::race {

RACER_COMPONENT(EmojiInfo);

using engine::Ease;
using engine::Tween;

namespace {

constexpr float Height = 1.3f, Rise = 0.3f;

engine::Sprite* FindEmoji(int emoji) {
  auto* found = engine::FindAsset<engine::Sprite>("emoji/" + std::to_string(emoji));
  // Emoji 1 stands in for an id without a sprite.
  return found ? found : engine::FindAsset<engine::Sprite>("emoji/1");
}

}  // namespace

void EmojiInfo::ShowEmoji(int emoji) {
  constexpr float Seconds = 1;
  if (std::exchange(Showing, true)) return;
  emojiSpriteRenderer->GetObject().SetActive(true);
  // The previous Close has faded the sprite to 0.
  emojiSpriteRenderer->color.a = 1;
  emojiSpriteRenderer->sprite = FindEmoji(emoji);
  core::Timer::Schedule(
      Seconds, [this] { Close(); }, *this);
  Open();
}

void EmojiInfo::Open() {
  engine::Transform& place = emojiSpriteRenderer->GetTransform();
  place.SetLocalScale(0);
  place.SetLocalPosition({0, Height, 0});
  Tween::LocalMoveY(place, Height + Rise, 0.15f);
  // The bubble grows to its full size first and then settles at 80 percent of it.
  Sequence(*this)
      .Append(Tween::Scale(place, baseScale, 0.15f))
      .Append(Tween::Scale(place, 0.8f * baseScale, 0.03f).SetEase(Ease::InBack));
}

void EmojiInfo::Close() {
  engine::Transform& place = emojiSpriteRenderer->GetTransform();
  Tween::LocalMoveY(place, Height + 2 * Rise, 0.2f);
  Tween::Scale(place, baseScale, 0.2f).SetEase(Ease::InBack);
  // The fade outlasts the 0.2 second move and scaling, so a new emoji cannot start while they
  // still change the sprite.
  Tween::Fade(*emojiSpriteRenderer, 0, 0.3f).OnComplete([this] { Showing = false; });
}

}  // namespace racer::race
