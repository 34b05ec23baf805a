#pragma once

#include <filesystem>
#include <string>

#include "engine/task/task.h"

namespace racer::net {

// The pass phrase of a user's database. It follows from the user id and from two settings, which
// are taken from the game's own into a file that only the player can read when he first needs them;
// from then on that file counts, since another pair would not open his databases.
std::string GetPassPhrase(const std::string& userId);

// What opens the file: the key that the database would make of the pass phrase, as it takes one.
// Making it takes longer than all else at a login, so that the latest is kept, protected.
std::string GetFileKey(const std::filesystem::path& file, const std::string& passPhrase);
// Makes it on a worker when it is not kept, before the user's database is opened.
engine::Task<> PrepareFileKey(std::string userId);

// Where the user's database stands. User ids are decimal numbers; empty for any other text.
std::filesystem::path GetDatabaseFile(const std::string& userId);

}  // namespace racer::net
