#pragma once

#include <optional>
#include <string_view>

#include "engine/render/picture.h"

namespace racer::engine {

// Decodes a PNG or JPEG file. Returns nothing if it is invalid or a side exceeds 4096 pixels.
// Thread-safe, and safe for images from other players.
[[nodiscard]] std::optional<Picture> ReadPicture(std::string_view bytes);

}  // namespace racer::engine
