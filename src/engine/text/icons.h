#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/math.h"

namespace racer::engine {

// What an icon shows: an emoji, letters on a face of the style guide, a plain color, or a 3D model.
struct IconLook {
  std::string portrait;  // see model/portraits.h; texts show `text` instead
  std::string text;
  std::string face;
  std::optional<Color> fill;
};

// Finds an icon by its name in tables and templates ("icon_item_201", "coins", "fox", or "skill/12"
// from a numbered list). The name may end in "_large" or "_<number>". "portrait/" and the name of a
// portrait is also an icon. Null if there is none.
const IconLook* FindIconLook(std::string_view name);

}  // namespace racer::engine
