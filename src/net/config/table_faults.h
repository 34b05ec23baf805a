#pragma once

#include <string>

#include "engine/data/type_description.h"

namespace racer::net {

// Returns why the game cannot be played with a decoded table; empty if it can be played. Checks
// everything that features take for granted. May be called on any thread.
std::string FindTableFault(const engine::TypeDescription& type, const void* table);

}  // namespace racer::net
