#pragma once

namespace racer::net {

// Checks the tables that come with the game. Throws if one is invalid, and names the fault.
void CheckBuiltInTables();

}  // namespace racer::net
