#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Whole files at once. For any thread.
namespace racer::engine {

// Nothing when the file is missing, unreadable or larger than the limit.
std::optional<std::string> ReadFile(const std::filesystem::path& path,
                                    std::size_t limit = std::size_t{1} << 30);

// Written beside and renamed, so that a crash leaves either the old or the new file; missing
// folders are made. False, with a line in the log, when it failed.
bool WriteFile(const std::filesystem::path& path, std::string_view content);
// The same for secrets: only the owner can read the file.
bool WritePrivateFile(const std::filesystem::path& path, std::string_view content);

}  // namespace racer::engine
