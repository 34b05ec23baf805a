/*
 * Downloads updated assets, checks them and maps them over the files that came with the game. A
 * manifest lists assets with their file name, size and hash; `manifests` holds the loaded ones.
 * Run fetches the files of a download one after another, StoreFile checks and writes each on a
 * worker thread, and UseFiles then maps those that prove usable and reloads what changed.
 * Initialize or Load has to read a manifest before UseFiles can apply its assets; Initialize does
 * so for the downloads that are already on disk.
 */
#include "engine/data/asset_package.h"

#include <boost/json.hpp>

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/asset_json.h"
#include "engine/data/assets.h"
#include "engine/data/csv.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/data/format.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "engine/data/template_reader.h"
#include "engine/data/update_rollback.h"
#include "engine/host/device.h"
#include "engine/net/web_request.h"
#include "engine/task/worker.h"
#include "engine/text/font.h"

namespace racer::engine {
BOOST_DESCRIBE_STRUCT(AssetVersions, (),
                      (timestamp, encryptionEnabled, binaryEnabled, offlineMode, autoUpdate, data,
                       downloadUrl, clientVersion, assetVersion, battleVersion, isWhole))

namespace {

constexpr std::string_view VersionsFile = "versions.json";
// In bytes: 256 MiB for a download and 4 MiB for a list that is read from disk.
constexpr std::int64_t LargestFile = 256 << 20, LargestList = 4 << 20;
constexpr std::uintmax_t SpareRoom = 1 << 20;  // bytes left for the lists and the player's files
constexpr std::chrono::days LeftoversStay(30);

// Returns nothing if the file cannot be read or parsed, so callers can fall back to an empty
// value.
template <class T>
std::optional<T> ReadJsonFile(const std::filesystem::path& path) {
  T value;
  const auto text = ReadFile(path, LargestList);
  if (!text || !ReadJson(*text, value, path.filename().string())) return std::nullopt;
  return value;
}

// Returns false for the game's own lists, which are in the same folder and must not be overwritten.
bool CanFetch(const AssetFile& file) {
  // StoreFile uses the path from GetPath without a check, so names that GetPath refuses must be
  // stopped here.
  return AssetPackage::GetPath(file.file) && file.file != VersionsFile &&
         file.file != UpdateRollback::File;
}

std::vector<AssetFile> ReadManifest(std::string_view file) {
  const auto path = AssetPackage::GetPath(file);
  return path ? ReadJsonFile<std::vector<AssetFile>>(*path).value_or(std::vector<AssetFile>())
              : std::vector<AssetFile>();
}

// Returns false for the first scene and the splash screen. They load the updates, so if an update
// broke them, no later update could repair them.
bool CanChange(const std::string& asset) {
  return asset != "templates/First.xml" && !asset.starts_with("templates/Loading/") &&
         !asset.starts_with("templates/app/");
}

// Returns the names that other code looks up in the asset, such as the keys of a table. Throws if
// the asset is damaged.
std::set<std::string> ReadParts(const std::string& asset) {
  std::set<std::string> parts;
  if (asset.ends_with(".xml")) {
    std::vector<std::string> problems;
    const auto file = ParseTemplate(ReadAssetFile(asset).value_or(""), asset, problems);
    if (!file) throw std::runtime_error(problems.front());
    if (file->xml.document_element().first_child()) parts.insert("content");
  } else if (asset.ends_with(".json")) {
    const boost::json::value file = ParseAsset(asset);
    if (file.is_array() && !file.get_array().empty()) parts.insert("rows");
    if (file.is_object()) {
      for (const auto& [name, value] : file.get_object()) parts.insert(name);
    }
  } else if (asset.ends_with(".csv")) {
    for (std::vector<std::string>& row : ReadCsv(ReadAssetFile(asset).value_or(""))) {
      parts.insert(std::move(row.front()));
    }
  } else if (asset.ends_with(".ttf")) {
    // Adds no part: the font is built only to see whether it loads.
    const Font font(FindAssetFile(asset).value().string(), 0);
  }
  return parts;
}

// Throws if the asset's new file is unusable, because it is damaged or has different content, such
// as an error page.
void CheckParts(const std::string& asset, const std::set<std::string>& before) {
  const std::set<std::string> parts = ReadParts(asset);
  const auto isThere = [&](const std::string& part) { return parts.contains(part); };
  // An update must keep all parts of these files, because screens need them. Of any other file, it
  // must keep one.
  const bool needsAll = asset == "look/tokens.json" || asset == "icons.json";
  // If the old parts are a and b and the new ones b and c, the update passes, except for the two
  // files above. The test for an empty set is needed, because any_of is false for it.
  const bool isSame = needsAll ? std::ranges::all_of(before, isThere)
                               : before.empty() || std::ranges::any_of(before, isThere);
  if (!isSame) throw std::runtime_error("parts are missing");
}

// Returns false if the new file is unusable and the old one stays.
bool Replace(const std::string& asset, const std::filesystem::path& file) {
  const auto before = FindAssetFile(asset);
  std::set<std::string> parts;
  try {
    if (before) parts = ReadParts(asset);
  } catch (const std::runtime_error&) {
    // Accepts any new file, because the old file is damaged.
  }
  // Comes before the check, because CheckParts reads the new file by the asset's name.
  SetAssetFile(asset, file);
  try {
    CheckParts(asset, parts);
    return true;
  } catch (const std::runtime_error& fault) {
    LogError(fmt::format("Cannot use the update of {}: {}", asset, fault.what()));
    // An asset that had no file before gets an empty path, which removes its name again.
    SetAssetFile(asset, before.value_or(std::filesystem::path()));
    return false;
  }
}

std::filesystem::path GetFolder() { return Device::GetDataFolder() / "assets"; }

std::string JoinUrl(std::string_view folder, std::string_view file) {
  return fmt::format("{}{}{}", folder, folder.ends_with('/') ? "" : "/", file);
}

// Runs on a worker thread.
bool StoreFile(const AssetFile& file, const std::string& bytes) {
  const bool isWhole =
      std::ssize(bytes) == file.size && (file.hash.empty() || GetMd5(bytes) == file.hash);
  if (!isWhole) LogError(file.file + " is not what the server has announced");
  // Checks the room again, because the disk may have filled up during the download.
  return isWhole && AssetPackage::HasRoomFor(file.size) &&
         WriteFile(*AssetPackage::GetPath(file.file), bytes);
}

// Marks a file as being fetched, until the download or the game ends.
struct Claim {
  Claim(std::set<std::string>& files, const std::string& file) : files(files), file(file) {
    files.insert(file);
  }
  // Runs however FetchFile ends, so that a Run waiting for this file can go on.
  ~Claim() { files.erase(file); }
  Claim(const Claim&) = delete;
  Claim& operator=(const Claim&) = delete;

  std::set<std::string>& files;
  const std::string file;
};

// Reloads changed language files and updates the texts of open screens.
void ReloadTexts(const std::vector<std::string>& files) {
  Localisation& texts = Localisation::Instance();
  for (const Language& language : GetLanguages()) {
    const std::string file = fmt::format("lang/{}.csv", language.fileCode);
    if (std::ranges::count(files, file) == 0) continue;
    Terms terms;
    for (std::vector<std::string>& row : ReadCsv(ReadAssetFile(file).value_or(""))) {
      if (row.size() == 2) terms.emplace_back(std::move(row[0]), std::move(row[1]));
    }
    texts.SetTerms(language.code, terms);
  }
  texts.Refresh();
}

// Applies earlier downloads before the first scene loads.
class DownloadedAssets : public System {
 public:
  void OnStart() override { AssetPackage::Instance().Initialize(); }
  void OnPhase(Phase) override {}
};
RACER_SYSTEM(DownloadedAssets);

}  // namespace

const AssetFile* AssetVersions::Find(std::string_view name) const {
  const auto found =
      std::ranges::find_if(data, [&](const AssetFile& file) { return file.name == name; });
  return found == data.end() ? nullptr : &*found;
}

std::optional<AssetVersions> ReadVersions(const std::filesystem::path& path) {
  return ReadJsonFile<AssetVersions>(path);
}

bool WriteVersions(const std::filesystem::path& path, const AssetVersions& versions) {
  return WriteFile(path, WriteJson(versions));
}

// Accepts plain names only, so the result lies directly in the download folder: "a_1.bin" passes,
// while "", "../a", "b/c" and names of 200 or more bytes do not.
std::optional<std::filesystem::path> AssetPackage::GetPath(std::string_view file) {
  const bool isPlain = !file.empty() && file.front() != '.' && file.size() < 200 &&
                       std::ranges::all_of(file, [](unsigned char c) {
                         // Takes an unsigned char, because isalnum is undefined for negative
                         // values other than EOF.
                         return std::isalnum(c) || c == '.' || c == '_' || c == '-';
                       });
  if (!isPlain) return std::nullopt;
  return GetFolder() / file;
}

void AssetPackage::Initialize() {
  versions = ReadVersions(*GetPath(VersionsFile)).value_or(AssetVersions());
  UpdateRollback::Instance().OnStart(versions);
  manifests.clear();
  for (const AssetFile& manifest : versions.data) {
    // Leaves out a manifest whose file is missing or has the wrong size, so Differs reports it as
    // not loaded.
    if (Exists(manifest)) manifests[manifest.name] = {manifest.file, ReadManifest(manifest.file)};
  }
  UseFiles();
  RemoveUnusedFiles();
}

// Removes files of earlier versions. Keeps recent files, because they may belong to a version that
// is not in use yet.
void AssetPackage::RemoveUnusedFiles() const {
  std::set<std::string, std::less<>> used = {std::string(VersionsFile)};
  for (const auto& list : {versions.data, UpdateRollback::GetBefore()}) {
    for (const AssetFile& manifest : list) {
      used.insert(manifest.file);
      for (const AssetFile& asset : ReadManifest(manifest.file)) used.insert(asset.file);
    }
  }
  const auto limit = std::filesystem::file_time_type::clock::now() - LeftoversStay;
  std::error_code error;
  for (std::filesystem::directory_iterator file(GetFolder(), error), end; !error && file != end;
       file.increment(error)) {
    if (used.contains(file->path().filename().string())) continue;
    // A separate error code, so that a failure with one file does not end the loop.
    std::error_code kept;
    if (file->last_write_time(kept) < limit) std::filesystem::remove(file->path(), kept);
  }
}

bool AssetPackage::HasRoomFor(std::int64_t size) {
  // Treats a negative size as 0, because the cast would turn it into a huge number.
  return HasRoom(GetFolder() / VersionsFile,
                 SpareRoom + static_cast<std::uintmax_t>(std::max<std::int64_t>(size, 0)));
}

void AssetPackage::Publish(const AssetVersions& offered) {
  versions.clientVersion = offered.clientVersion;
  versions.assetVersion = offered.assetVersion;
  versions.battleVersion = offered.battleVersion;
}

bool AssetPackage::Exists(const AssetFile& file) {
  const auto path = GetPath(file.file);
  std::error_code error;
  // Compares only the size; StoreFile has checked the hash before writing. On an error, file_size
  // returns the largest value, which a size of -1 equals after the cast, so the error is tested as
  // well.
  return path &&
         std::filesystem::file_size(*path, error) == static_cast<std::uintmax_t>(file.size) &&
         !error;
}

bool AssetPackage::Differs(const AssetFile& manifest) const {
  const auto* const loaded = FindValue(manifests, manifest.name);
  // Compares file names, not contents, so a changed manifest is noticed only under a new file
  // name.
  return !loaded || loaded->file != manifest.file;
}

bool AssetPackage::Load(const AssetFile& manifest) {
  if (!Exists(manifest)) return false;
  manifests[manifest.name] = {manifest.file, ReadManifest(manifest.file)};
  UseFiles();
  return true;
}

void AssetPackage::UseFiles() {
  std::vector<std::string> changed;
  for (auto& [name, manifest] : manifests) {
    std::erase_if(manifest.assets, [&](const AssetFile& asset) {
      // Keeps assets that must not change, are not downloaded yet or are already in use. Only the
      // others are tried.
      if (!CanChange(asset.name) || !Exists(asset) ||
          FindAssetFile(asset.name) == GetPath(asset.file))
        return false;
      // Forgets an unusable asset, so later calls do not try it again until the manifest is read
      // anew.
      if (!Replace(asset.name, *GetPath(asset.file))) return true;
      changed.push_back(asset.name);
      return false;
    });
  }
  if (changed.empty()) return;
  ReloadAssets();
  ReloadTexts(changed);
}

std::vector<AssetFile> AssetPackage::FindMissing(const std::vector<std::string>& wanted) const {
  std::vector<AssetFile> missing;
  for (const std::string& name : wanted) {
    const auto* const loaded = FindValue(manifests, name);
    const std::vector<AssetFile> assets = loaded ? loaded->assets : ReadManifest(name);
    std::ranges::copy_if(assets, std::back_inserter(missing),
                         [](const AssetFile& asset) { return !Exists(asset); });
  }
  return missing;
}

std::shared_ptr<AssetDownload> AssetPackage::Download(std::vector<AssetFile> files,
                                                      std::string address) {
  auto download = std::make_shared<AssetDownload>();
  download->files = std::move(files);
  download->address = std::move(address);
  for (const AssetFile& file : download->files) download->totalBytes += file.size;
  Retry(download);
  return download;
}

bool AssetPackage::HasRefusedAny(const std::vector<AssetFile>& files) const {
  return std::ranges::any_of(files, [&](const auto& file) { return refused.contains(file.file); });
}

void AssetPackage::Retry(const std::shared_ptr<AssetDownload>& download) {
  // A download that is still running must not start again, or two Runs would count its bytes.
  if (download->status == AssetDownload::Status::Processing) return;
  download->status = AssetDownload::Status::Processing;
  download->downloadedBytes = 0;
  totalBytes += download->totalBytes;
  StartTask(Run(download));
}

// Takes the shared pointer by value, so the coroutine keeps the download alive while it is
// suspended. Stops at the first file that fails; files stored by then stay on disk, and a retry
// skips them.
Task<> AssetPackage::Run(std::shared_ptr<AssetDownload> download) {
  AssetPackage& package = Instance();
  bool isWhole = true;
  // Loops by index, because no iterator may be held across co_await.
  for (std::size_t i = 0; i < download->files.size() && isWhole; ++i) {
    const std::int64_t before = download->downloadedBytes, size = download->files[i].size;
    while (package.underWay.contains(download->files[i].file)) co_await NextFrame();
    // Tested after the wait, because another download may have stored the file meanwhile.
    if (!Exists(download->files[i])) {
      Task<bool> fetching = FetchFile(download, download->files[i]);
      isWhole = co_await fetching;
    }
    package.Count(*download, before + (isWhole ? size : 0));
  }
  // Applies the files only when all are there. After a failure, takes this download out of the
  // totals, so that Retry can add it again: with files of 100 and 50 bytes and the second one
  // failing, 150 and 100 are subtracted.
  if (isWhole) {
    package.UseFiles();
  } else {
    package.totalBytes -= download->totalBytes;
    package.downloadedBytes -= download->downloadedBytes;
  }
  // Set last, so that UseFiles has already run when Success becomes visible.
  download->status = isWhole ? AssetDownload::Status::Success : AssetDownload::Status::Failed;
}

Task<bool> AssetPackage::FetchFile(std::shared_ptr<AssetDownload> download, AssetFile file) {
  if (!CanFetch(file) || !HasRoomFor(file.size)) co_return false;
  AssetPackage& package = Instance();
  const Claim claim(package.underWay, file.file);
  const std::int64_t before = download->downloadedBytes;
  WebRequest request = WebRequest::Get(JoinUrl(download->address, file.file));
  // Accepts no more than the announced size, itself limited to LargestFile: an announced 300 MiB
  // still stops at 256 MiB.
  request.SetSizeLimit(
      static_cast<std::size_t>(std::clamp<std::int64_t>(file.size, 0, LargestFile)));
  request.Send();
  while (!request.IsDone()) {
    const double received = request.GetProgress() * static_cast<double>(file.size);
    package.Count(*download, before + static_cast<std::int64_t>(received));
    co_await NextFrame();
  }
  bool isStored = false;
  if (request.GetResult() == WebResult::Success) {
    // The lambda owns the body and a copy of `file`, so the worker does not depend on this
    // coroutine's variables.
    Task<bool> storing =
        OnWorker([file, bytes = request.TakeBody()] { return StoreFile(file, bytes); });
    isStored = co_await storing;
    package.refused.erase(file.file);
    // Remembers files that arrived but could not be stored. A failed request is not recorded, and
    // a later success clears the entry.
    if (!isStored) package.refused.insert(file.file);
  } else {
    LogWarning(fmt::format("{}: {}", file.file, request.GetError()));
  }
  co_return isStored;
}

void AssetPackage::Count(AssetDownload& download, std::int64_t bytes) {
  // `bytes` is the download's new total, so only the difference is added: going from 300 to 500
  // adds 200, and falling back to 300 after a failure takes them off again.
  downloadedBytes += bytes - std::exchange(download.downloadedBytes, bytes);
  const auto second = static_cast<std::int64_t>(Time::UnscaledNow());
  if (second != secondStart) {
    // Updated when the whole second changes: 6000 more bytes after 3 s give 2000. The lower limit
    // of 0 is for a total that fell because a download failed.
    bandwidth = std::max<std::int64_t>(downloadedBytes - bytesBefore, 0) /
                std::max<std::int64_t>(second - secondStart, 1);
    secondStart = second;
    bytesBefore = downloadedBytes;
  }
  if (download.updated) download.updated(download);
}

std::string GetSizeText(std::int64_t bytes) {
  static constexpr std::array<std::string_view, 4> units = {"B", "KB", "MB", "GB"};
  double size = static_cast<double>(bytes);
  std::size_t unit = 0;
  // Changes the unit from 1000 on, not from 1024, so 999 stays in B and 1000 becomes 0.98 KB
  // before rounding. Sizes past the last unit stay in GB.
  for (; size >= 1000 && unit + 1 < units.size(); ++unit) size /= 1024;
  return Format("{0:0.#} {1}", size, units[unit]);
}

}  // namespace racer::engine
