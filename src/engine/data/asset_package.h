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

// Assets that a server brings up to date. A build is a list of manifests; a manifest lists assets
// by name, each with the file that holds it. Files land in a folder of their own and take the place
// of the installed ones as soon as their manifest is loaded.
namespace racer::engine {

// A file that a server offers. Its name is that of a manifest, or of the asset that it holds.
struct AssetFile {
  std::string name, file;
  std::int64_t size = 0;
  std::string hash;    // its MD5; not checked when empty
  int updateType = 0;  // of manifests: when the game loads them

  bool operator==(const AssetFile&) const = default;
};
BOOST_DESCRIBE_STRUCT(AssetFile, (), (name, file, size, hash, updateType))

struct AssetVersions {
  std::int64_t timestamp = 0;
  bool encryptionEnabled = false, binaryEnabled = false, offlineMode = false, autoUpdate = false;
  std::vector<AssetFile> data;
  std::string downloadUrl;
  int clientVersion = 0, assetVersion = 0, battleVersion = 0;
  bool isWhole = true;  // of a stored list: nothing of it is still to come

  const AssetFile* Find(std::string_view name) const;
};
std::optional<AssetVersions> ReadVersions(const std::filesystem::path& path);
bool WriteVersions(const std::filesystem::path& path, const AssetVersions& versions);

// Some files on their way, one after the other.
class AssetDownload {
 public:
  enum class Status { Idle, Processing, Success, Failed };

  Status GetStatus() const { return status; }
  // Success or failure; a task awaits Until it holds.
  bool IsDone() const { return status == Status::Success || status == Status::Failed; }
  const std::vector<AssetFile>& GetFiles() const { return files; }
  std::int64_t GetDownloadedBytes() const { return downloadedBytes; }
  std::int64_t GetTotalBytes() const { return totalBytes; }
  // Called while bytes come in.
  std::function<void(const AssetDownload&)> updated;

 private:
  friend class AssetPackage;

  std::vector<AssetFile> files;
  std::string address;  // of their folder
  Status status = Status::Idle;
  std::int64_t downloadedBytes = 0, totalBytes = 0;
};

class AssetPackage : public Singleton<AssetPackage> {
 public:
  // Development with the assets at hand, and play without a network: the game downloads nothing.
  bool isSimulation = false, isOffline = false;

  // Takes into use what earlier runs have downloaded. The engine does so when it starts.
  void Initialize();
  // The list that is in use; its timestamp is 0 for the assets that came with the game.
  const AssetVersions& GetVersions() const { return versions; }
  // Takes over the list's versions, not its timestamp.
  void Publish(const AssetVersions& offered);

  // In the folder of downloads. Nothing for what is no plain file name.
  static std::optional<std::filesystem::path> GetPath(std::string_view file);
  static bool Exists(const AssetFile& file);
  static bool HasRoomFor(std::int64_t size);
  // Whether the manifest's file is another one than this.
  bool Differs(const AssetFile& manifest) const;
  // Makes the file the current version of its manifest.
  bool Load(const AssetFile& manifest);
  // The files that these manifests still lack. Each is named by its name, once it is loaded, or by
  // its file.
  std::vector<AssetFile> FindMissing(const std::vector<std::string>& manifests) const;

  // From the folder with that address. What another download is fetching comes once for both.
  std::shared_ptr<AssetDownload> Download(std::vector<AssetFile> files, std::string address);
  // Since the game was started one of them has come, and was not what was announced.
  bool HasRefusedAny(const std::vector<AssetFile>& files) const;
  // Gets what a failed download still lacks.
  void Retry(const std::shared_ptr<AssetDownload>& download);
  // Of all downloads together.
  std::int64_t GetDownloadedBytes() const { return downloadedBytes; }
  std::int64_t GetTotalBytes() const { return totalBytes; }
  std::int64_t GetBandwidth() const { return bandwidth; }  // bytes a second

 private:
  struct Manifest {
    std::string file;
    std::vector<AssetFile> assets;
  };

  static Task<> Run(std::shared_ptr<AssetDownload> download);
  static Task<bool> FetchFile(std::shared_ptr<AssetDownload> download, AssetFile file);
  void Count(AssetDownload& download, std::int64_t bytes);
  void UseFiles();
  void RemoveLeftovers() const;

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
