#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Whole files at once. For any thread.
namespace racer::engine {

// Nothing when the file is missing, unreadable or larger than the limit.
[[nodiscard]] std::optional<std::string> ReadFile(const std::filesystem::path& path,
                                                  std::size_t limit = std::size_t{1} << 30);

// Written beside and renamed, so that a crash leaves either the old or the new file; missing
// folders are made, and a folder in the file's place is put aside. False, with a line in the log,
// when it failed.
bool WriteFile(const std::filesystem::path& path, std::string_view content);
// The same for secrets: only the owner can read the file.
bool WritePrivateFile(const std::filesystem::path& path, std::string_view content);
// What can be made or fetched again: it never takes the last room on a disk.
void WriteCacheFile(const std::filesystem::path& path, std::string_view content);
bool HasSpareRoom(const std::filesystem::path& path);
// Where the folder of the path has room for so many bytes more.
bool HasRoom(const std::filesystem::path& path, std::uintmax_t size);
// Removes the oldest files of a folder until the others take no more than so many bytes.
void RemoveOldestFiles(const std::filesystem::path& folder, std::uintmax_t limit);

// Who keeps what is the player's without WriteFile reports when that fails.
void ReportUnsaved();
// Whether something could not be kept: true once in the life of the program, for who tells the
// player.
bool TakeUnsavedNews();

// Removes what writes have left behind that a crash cut off, in all folders below.
void RemoveUnfinishedFiles(const std::filesystem::path& folder);

}  // namespace racer::engine
