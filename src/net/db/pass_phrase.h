#pragma once

#include <filesystem>
#include <string>

namespace racer::net {

// The pass phrase of a user's database. It follows from the user id and from two settings, which
// are taken from the game's own into a file that only the player can read when he first needs them;
// from then on that file counts, since another pair would not open his databases.
std::string GetPassPhrase(const std::string& userId);

// What opens the file: the key that the database would make of the pass phrase, as it takes one.
// Making it takes longer than all else at a login, so that the latest is kept, protected.
std::string GetFileKey(const std::filesystem::path& file, const std::string& passPhrase);

}  // namespace racer::net
