/*
 * Maps asset names to files on disk through one index shared by all threads. The first use locates
 * the assets folder and fills the index from it; later, SetAssetFile redirects single names and
 * ResetAssetFiles fills the index anew. Lookups lock the mutex shared and changes lock it
 * exclusively, and a change raises the version.
 */
#include "engine/data/asset_files.h"

#include <atomic>
#include <map>
#include <mutex>
#include <shared_mutex>

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/authored.h"
#include "engine/data/files.h"

namespace racer::engine {
namespace {

namespace fs = std::filesystem;

// The mutex guards `files` and `isOriginal`. `version` is atomic, because GetAssetFilesVersion
// reads it without the lock.
struct Index {
  std::shared_mutex mutex;
  std::map<std::string, fs::path, std::less<>> files;
  std::atomic<int> version = 0;
  bool isOriginal = true;
};

// Searches upward from the program, which is in the build tree, or in bin/ next to share/racer/.
fs::path LocateAssets() {
  std::error_code error;
  const fs::path program = fs::read_symlink("/proc/self/exe", error);
  for (fs::path at = program.parent_path(); !error && at.has_relative_path();
       at = at.parent_path()) {
    for (const fs::path& folder : {at / "share/racer/assets", at / "assets"}) {
      if (fs::is_directory(folder / "lang", error)) return folder;
    }
    // A failed check can leave an error, which would end the search at the first parent.
    error.clear();
  }
  LogError("The assets folder is missing");
  return {};
}

// Takes the index as a parameter, because GetIndex is still initializing its static when it calls
// this. If the folder is missing, the index stays empty.
void Fill(Index& index) {
  std::error_code error;
  const fs::path& folder = GetAssetsFolder();
  for (fs::recursive_directory_iterator at(folder, error), end; !error && at != end;
       at.increment(error)) {
    if (!at->is_regular_file(error)) continue;
    index.files.emplace(at->path().lexically_relative(folder).generic_string(), at->path());
  }
}

Index& GetIndex() {
  static Index& index = []() -> Index& {
    auto* built = new Index();
    Fill(*built);
    return *built;
  }();
  return index;
}

}  // namespace

const fs::path& GetAssetsFolder() {
  static const fs::path folder = LocateAssets();
  return folder;
}

std::optional<fs::path> FindAssetFile(std::string_view name) {
  Index& index = GetIndex();
  const std::shared_lock lock(index.mutex);
  const auto* const found = FindValue(index.files, name);
  if (!found) return std::nullopt;
  // Copies the path while the lock is held, because another thread may replace the entry
  // afterwards.
  return *found;
}

std::optional<std::string> ReadAssetFile(std::string_view name) {
  const auto path = FindAssetFile(name);
  std::optional<std::string> content = path ? ReadFile(*path) : std::nullopt;
  // Removes the mark that some editors put at the start of a text file.
  constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
  if (content && content->starts_with(ByteOrderMark)) content->erase(0, ByteOrderMark.size());
  return content;
}

void SetAssetFile(std::string name, fs::path path) {
  Index& index = GetIndex();
  const std::unique_lock lock(index.mutex);
  index.isOriginal = false;
  ++index.version;
  if (path.empty()) {
    index.files.erase(name);
  } else {
    index.files[std::move(name)] = std::move(path);
  }
}

void ResetAssetFiles() {
  Index& index = GetIndex();
  const std::unique_lock lock(index.mutex);
  // Without a change since the last fill, skips the walk over the folder and leaves the version
  // alone.
  if (std::exchange(index.isOriginal, true)) return;
  ++index.version;
  index.files.clear();
  Fill(index);
}

int GetAssetFilesVersion() { return GetIndex().version; }

std::vector<std::string> ListAssetFiles(std::string_view folder, std::string_view extension) {
  Index& index = GetIndex();
  const std::shared_lock lock(index.mutex);
  std::vector<std::string> names;
  for (const auto& [name, path] : index.files) {
    // Compares plain prefixes: "lang" would also match "language/a.csv", while "lang/" would not.
    if (name.starts_with(folder) && name.ends_with(extension)) names.push_back(name);
  }
  return names;
}

}  // namespace racer::engine
