#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Reads and writes whole files. Thread-safe.
namespace racer::engine {

// Returns nothing if the file is missing, unreadable or larger than the limit.
[[nodiscard]] std::optional<std::string> ReadFile(const std::filesystem::path& path,
                                                  std::size_t limit = std::size_t{1} << 30);

// Replaces the file atomically, so that a crash leaves either the old or the new one. Creates
// missing folders, and renames a folder that has the name of the file. Returns false and logs the
// reason on failure.
bool WriteFile(const std::filesystem::path& path, std::string_view content);
// Like WriteFile, but only the owner can read the file. For secrets.
bool WritePrivateFile(const std::filesystem::path& path, std::string_view content);
// Writes a file that can be recreated. Does nothing if the disk is almost full.
void WriteCacheFile(const std::filesystem::path& path, std::string_view content);
bool HasSpareRoom(const std::filesystem::path& path);
// Whether the disk of the path has room for `size` more bytes.
bool HasRoom(const std::filesystem::path& path, std::uintmax_t size);
// Removes the oldest files of a folder until the others take up at most `limit` bytes.
void RemoveOldestFiles(const std::filesystem::path& folder, std::uintmax_t limit);

// Makes TakeSaveFailure report that player data could not be saved. WriteFile calls this itself.
void ReportSaveFailure();
// Whether player data could not be saved. Returns true only once per process, because the player is
// shown the message only once.
bool TakeSaveFailure();

// Removes partial files that interrupted writes have left in the folder and its subfolders.
void RemoveUnfinishedFiles(const std::filesystem::path& folder);

}  // namespace racer::engine
