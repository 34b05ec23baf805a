#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/singleton.h"
#include "engine/task/task.h"

// Updates assets from a server. A version of the assets is a list of manifests. A manifest lists
// assets by name, each with the file that contains it. The files are downloaded to a folder of
// their own and replace the installed files as soon as their manifest is loaded.
namespace racer::engine {

// A file that a server offers. `name` is the name of the manifest or asset that the file contains.
struct AssetFile {
  std::string name, file;
  std::int64_t size = 0;
  std::string hash;    // MD5; not checked if empty
  int updateType = 0;  // for manifests: when the game loads them

  bool operator==(const AssetFile&) const = default;
};
BOOST_DESCRIBE_STRUCT(AssetFile, (), (name, file, size, hash, updateType))

struct AssetVersions {
  std::int64_t timestamp = 0;
  bool encryptionEnabled = false, binaryEnabled = false, offlineMode = false, autoUpdate = false;
  std::vector<AssetFile> data;
  std::string downloadUrl;
  int clientVersion = 0, assetVersion = 0, battleVersion = 0;
  bool isWhole = true;  // for a stored list: whether it has all optional files

  const AssetFile* Find(std::string_view name) const;
};
std::optional<AssetVersions> ReadVersions(const std::filesystem::path& path);
bool WriteVersions(const std::filesystem::path& path, const AssetVersions& versions);

// A download of several files, one after the other.
class AssetDownload {
 public:
  enum class Status { Idle, Processing, Success, Failed };

  Status GetStatus() const { return status; }
  // True after success or failure. Tasks wait for it with Until.
  bool IsDone() const { return status == Status::Success || status == Status::Failed; }
  const std::vector<AssetFile>& GetFiles() const { return files; }
  std::int64_t GetDownloadedBytes() const { return downloadedBytes; }
  std::int64_t GetTotalBytes() const { return totalBytes; }
  // Called as bytes arrive.
  std::function<void(const AssetDownload&)> updated;

 private:
  friend class AssetPackage;

  std::vector<AssetFile> files;
  std::string address;  // URL of the folder that contains the files
  Status status = Status::Idle;
  std::int64_t downloadedBytes = 0, totalBytes = 0;
};

class AssetPackage : public Singleton<AssetPackage> {
 public:
  // Each of these disables downloads: for development with local assets, and for play without a
  // network.
  bool isSimulation = false, isOffline = false;

  // Starts using the files that earlier runs have downloaded. Called when the engine starts.
  void Initialize();
  // The version list in use. Its timestamp is 0 for the assets that came with the game.
  const AssetVersions& GetVersions() const { return versions; }
  // Copies only the version numbers of the offered list.
  void Publish(const AssetVersions& offered);

  // Returns the path of the file in the download folder, or nothing if `file` is not a plain file
  // name.
  static std::optional<std::filesystem::path> GetPath(std::string_view file);
  static bool Exists(const AssetFile& file);
  static bool HasRoomFor(std::int64_t size);
  // Whether the manifest is not loaded yet, or was loaded from a different file.
  bool Differs(const AssetFile& manifest) const;
  // Loads the manifest from its file and starts to use its assets. Returns false if the file is
  // missing.
  bool Load(const AssetFile& manifest);
  // Returns the files of these manifests that are not downloaded yet. Pass loaded manifests by
  // name, all others by file name.
  std::vector<AssetFile> FindMissing(const std::vector<std::string>& manifests) const;

  // Downloads files from the folder at `address`. If another download is already fetching a file,
  // waits for it instead of fetching it again.
  std::shared_ptr<AssetDownload> Download(std::vector<AssetFile> files, std::string address);
  // Whether one of the files was fetched but could not be stored, because its content was wrong or
  // the disk was full.
  bool HasRefusedAny(const std::vector<AssetFile>& files) const;
  // Restarts a failed download for the files that are still missing.
  void Retry(const std::shared_ptr<AssetDownload>& download);
  // Totals of all downloads.
  std::int64_t GetDownloadedBytes() const { return downloadedBytes; }
  std::int64_t GetTotalBytes() const { return totalBytes; }
  std::int64_t GetBandwidth() const { return bandwidth; }  // bytes per second

 private:
  struct Manifest {
    std::string file;
    std::vector<AssetFile> assets;
  };

  static Task<> Run(std::shared_ptr<AssetDownload> download);
  static Task<bool> FetchFile(std::shared_ptr<AssetDownload> download, AssetFile file);
  void Count(AssetDownload& download, std::int64_t bytes);
  void UseFiles();
  void RemoveUnusedFiles() const;

  AssetVersions versions;
  std::map<std::string, Manifest, std::less<>> manifests;
  std::set<std::string> underWay;  // files that are being fetched
  std::set<std::string> refused;
  std::int64_t downloadedBytes = 0, totalBytes = 0, bandwidth = 0;
  std::int64_t secondStart = 0, bytesBefore = 0;
};

// "1.2 MB"
std::string GetSizeText(std::int64_t bytes);

}  // namespace racer::engine
