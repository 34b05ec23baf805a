#pragma once

#include <string>

namespace racer::net {

// The pass phrase of a user's database. It follows from the user id and from two settings, which
// are taken from the game's own into a file that only the player can read when he first needs them;
// from then on that file counts, since another pair would not open his databases.
std::string GetPassPhrase(const std::string& userId);

}  // namespace racer::net
