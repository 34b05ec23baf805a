#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The files under assets/, by name. The index is built once from the folder. A name such as
// "lang/en.csv" is only looked up in the index and never used as a path, because it may come from a
// server, a table or another player. Thread-safe.
namespace racer::engine {

// In the source tree or, for an installed game, in share/racer/.
const std::filesystem::path& GetAssetsFolder();

std::optional<std::filesystem::path> FindAssetFile(std::string_view name);
std::optional<std::string> ReadAssetFile(std::string_view name);

// Maps the name to another file, such as a downloaded file or a test file. An empty path removes
// the name.
void SetAssetFile(std::string name, std::filesystem::path path);
// Maps all names back to the files that came with the game.
void ResetAssetFiles();

// The names that begin with the folder and end in the extension, sorted.
std::vector<std::string> ListAssetFiles(std::string_view folder, std::string_view extension);

}  // namespace racer::engine
