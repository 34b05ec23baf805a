#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/math.h"

namespace racer::engine {

// What an icon of the game shows: an emoji, letters on the face colour of that name, or a plain
// colour.
struct IconLook {
  std::string text;
  std::string face;
  std::optional<Color> fill;
};

// By the name that tables and templates use ("icon_item_201", "coins", "fox"), also with "_large"
// or "_<number>" behind it; null when there is none. Icons of a numbered list are "skill/12".
const IconLook* FindIconLook(std::string_view name);

}  // namespace racer::engine
