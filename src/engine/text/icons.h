#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/math.h"

namespace racer::engine {

// What an icon shows: an emoji, letters on a face of the style guide, a plain color, or a 3D model.
struct IconLook {
  std::string portrait;  // the name of a portrait (model/portraits.h); texts show `text` instead
  std::string text;
  std::string face;
  std::optional<Color> fill;
};

// The name of an icon can be this prefix, followed by the name of a portrait.
inline constexpr std::string_view PortraitPrefix = "portrait/";

// Finds an icon by its name in tables and templates ("icon_item_201", "coins", "fox", or "skill/12"
// from a numbered list). The name may end in "_large" or "_<number>". "portrait/<name>" finds a
// portrait. Returns null if there is no such icon.
const IconLook* FindIconLook(std::string_view name);

}  // namespace racer::engine
