#pragma once

#include <optional>
#include <string>

#include "server/door.h"

namespace racer::server {

struct World;

// The tables and assets that games fetch once they were announced. Nothing for other paths.
std::optional<Door::Answer> Download(World& world, const std::string& path);

}  // namespace racer::server
