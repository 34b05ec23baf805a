#pragma once

#include <optional>
#include <string_view>

#include "engine/render/picture.h"

namespace racer::engine {

// A PNG or JPEG file as pixels; nothing when the bytes are no such image, or one of more than 4096
// pixels a side. For any thread: images come from other players too.
[[nodiscard]] std::optional<Picture> ReadPicture(std::string_view bytes);

}  // namespace racer::engine
