#pragma once

#include <optional>
#include <string>

#include "server/connection_listener.h"

namespace racer::server {

struct World;

// Answers downloads of the tables and assets that were announced. Returns nothing for other paths.
std::optional<ConnectionListener::Answer> Download(World& world, const std::string& path);

}  // namespace racer::server
