#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The files under assets/, by name. The index is built once from the folder, and a name such as
// "lang/en.csv" is only ever a key of it, never a piece of a path: it may come from a server, a
// table or another player. For any thread.
namespace racer::engine {

// Found beside the build tree or where the game is installed.
const std::filesystem::path& GetAssetsFolder();

std::optional<std::filesystem::path> FindAssetFile(std::string_view name);
std::optional<std::string> ReadAssetFile(std::string_view name);

// From now on the name stands for this file: a downloaded one, or a test's. An empty path takes the
// name away.
void SetAssetFile(std::string name, std::filesystem::path path);
// All names stand for what came with the game again.
void ResetAssetFiles();

// The names that begin with the folder and end in the extension, sorted.
std::vector<std::string> ListAssetFiles(std::string_view folder, std::string_view extension);

}  // namespace racer::engine
