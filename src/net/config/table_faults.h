#pragma once

#include <string>

#include "engine/data/type_description.h"

namespace racer::net {

// What makes a table one that no game can be played with, though it can be read; empty when there
// is nothing. What features rely on without asking stands here. For any thread.
std::string FindTableFault(const engine::TypeDescription& type, const void* table);

}  // namespace racer::net
