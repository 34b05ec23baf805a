#pragma once

namespace racer::net {

// Throws, with the file, the line and the word, when a table that came with the game is none.
void CheckBuiltInTables();

}  // namespace racer::net
