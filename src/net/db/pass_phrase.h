#pragma once

#include <filesystem>
#include <string>

#include "engine/task/task.h"

namespace racer::net {

// Returns the pass phrase of a user's database, which is derived from the user id and two settings.
// The settings come with the game. On first use they are copied to a private file in the data
// folder. That file is used from then on, because existing databases cannot be opened with other
// settings.
std::string GetPassPhrase(const std::string& userId);

// Returns the raw key that SQLCipher would derive from the pass phrase, for sqlite3_key. Deriving
// it takes longer than the rest of a login, so the latest key is stored, encrypted.
std::string GetFileKey(const std::filesystem::path& file, const std::string& passPhrase);
// Derives the key on a worker thread if it is not stored. Await it before opening the database.
engine::Task<> PrepareFileKey(std::string userId);

// Returns the path of the user's database; empty if the user id is not a decimal number.
std::filesystem::path GetDatabaseFile(const std::string& userId);

}  // namespace racer::net
