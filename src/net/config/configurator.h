#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/type_description.h"
#include "engine/task/task.h"

namespace racer::net {

// A configuration table as it is kept on the device.
struct LocalConfigMeta {
  std::string ModelName;
  std::int32_t LatestVersion = 0;
  std::int32_t MinVersion = 0;
  std::string DownloadUrl;
  std::int32_t UrlType = 0;
  std::optional<std::string> Content;  // Base64
};
BOOST_DESCRIBE_STRUCT(LocalConfigMeta, (),
                      (ModelName, LatestVersion, MinVersion, DownloadUrl, UrlType, Content))

// The configuration tables by their names (ConfigType): the copy downloaded last, else the one that
// came with the game. What a table holds is told by a described type:
//
//   const auto road = Configurator::LoadConfig<CareerRoadCfgBundle>(ConfigType::CareerRoadCfg);
//
// Tables are decoded once and shared by all who read them as the same type. Main thread only.
class Configurator {
 public:
  template <class T>
  using Table = std::shared_ptr<const T>;

  // Null when there is no such table, or when it was read as another type before. A downloaded copy
  // that does not fit the type counts as absent; throws when there is no other.
  template <class T>
  static Table<T> LoadConfig(std::string_view modelName) {
    return std::static_pointer_cast<const T>(Load(modelName, engine::TypeOf<T>()));
  }
  // The same, decoded on a worker.
  template <class T>
  static engine::Task<Table<T>> LoadConfigAsync(std::string modelName) {
    engine::Task<Table<void>> loading = LoadAsync(std::move(modelName), engine::TypeOf<T>());
    co_return std::static_pointer_cast<const T>(co_await loading);
  }

  // Tells as what a table is read, before any copy of it comes.
  template <class T>
  static void Expect(std::string_view modelName) {
    Expect(modelName, &engine::TypeOf<T>);
  }

  // The content of a record as its table. Throws when it is none.
  template <class T>
  static Table<T> Deserialize(const std::string& content) {
    return std::static_pointer_cast<const T>(Deserialize(content, engine::TypeOf<T>()));
  }

  // Gives the copies that came with the game; nothing for a table without one. Tools may put their
  // own in its place before the first table is read. It is called on workers, too.
  using LocalLoader = std::optional<LocalConfigMeta> (*)(std::string_view modelName);
  static LocalLoader LocalFileLoader;
  static std::filesystem::path GetDownloadPath();  // the folder of the stored records
  // The record as it is stored; empty when there is none.
  static std::string LoadConfigFile(const std::filesystem::path& path, std::string_view modelName);

  static std::optional<LocalConfigMeta> LoadConfigMeta(std::string_view modelName);
  // The bytes of the table, read on a worker; empty when there is no such table.
  static engine::Task<std::string> LoadConfigContentAsync(std::string modelName);
  // Makes the record the current copy of its table. Who read the table before keeps what he has.
  static void WriteNewestConfig(const LocalConfigMeta& record);

  // Whether the tables of a launch may still be on their way.
  static bool IsLaunching();
  static void SetIsLaunching(bool value);

  // Letters, digits, "_" and "-": names come from the server and become names of files.
  static bool IsModelName(std::string_view name);
  // Whether the bytes are that table: an archive for the texts, else JSON that tells something of
  // what is expected.
  static bool IsTable(std::string_view modelName, std::string_view content);

 private:
  using GetType = const engine::TypeDescription& (*)();
  static void Expect(std::string_view modelName, GetType type);
  static Table<void> Deserialize(const std::string& content, const engine::TypeDescription& type);
  static Table<void> Load(std::string_view modelName, const engine::TypeDescription& type);
  static engine::Task<Table<void>> LoadAsync(std::string modelName,
                                             const engine::TypeDescription& type);
};

}  // namespace racer::net
