// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/units/emoji_info.h"

namespace racer::race {

void EmojiInfo::ShowEmoji(int emoji) {}

}  // namespace racer::race
