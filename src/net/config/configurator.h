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

// A configuration table as it is stored on the device.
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

// Loads configuration tables by name (ConfigType): the last downloaded copy or, if there is none,
// the copy that comes with the game. A table is decoded into a type with BOOST_DESCRIBE:
//
//   const auto road = Configurator::LoadConfig<CareerRoadCfgBundle>(ConfigType::CareerRoadCfg);
//
// Tables are decoded once and shared by all callers that use the same type. Main thread only.
class Configurator {
 public:
  template <class T>
  using Table = std::shared_ptr<const T>;

  // Null if there is no such table, or if it was loaded as another type before. A downloaded copy
  // that does not fit the type is ignored. Throws if no copy fits.
  template <class T>
  static Table<T> LoadConfig(std::string_view modelName) {
    return std::static_pointer_cast<const T>(Load(modelName, engine::TypeOf<T>()));
  }
  // Like LoadConfig, but decodes the table on a worker thread.
  template <class T>
  static engine::Task<Table<T>> LoadConfigAsync(std::string modelName) {
    engine::Task<Table<void>> loading = LoadAsync(std::move(modelName), engine::TypeOf<T>());
    co_return std::static_pointer_cast<const T>(co_await loading);
  }

  // Declares the type of a table, so that downloaded copies can be checked against it.
  template <class T>
  static void Expect(std::string_view modelName) {
    Expect(modelName, &engine::TypeOf<T>);
  }

  // Decodes the content of a table. Throws if it does not fit the type.
  template <class T>
  static Table<T> Deserialize(const std::string& content) {
    return std::static_pointer_cast<const T>(Deserialize(content, engine::TypeOf<T>()));
  }

  // Returns the copy of a table that comes with the game, if any. Tools may replace the function
  // before the first table is read. It may be called on worker threads.
  using LocalLoader = std::optional<LocalConfigMeta> (*)(std::string_view modelName);
  static LocalLoader LocalFileLoader;
  static std::filesystem::path GetDownloadPath();  // the folder of the stored records
  // Returns the record as it is stored; empty if there is none.
  static std::string LoadConfigFile(const std::filesystem::path& path, std::string_view modelName);

  static std::optional<LocalConfigMeta> LoadConfigMeta(std::string_view modelName);
  // Reads the content of a table on a worker thread. Empty if there is no such table.
  static engine::Task<std::string> LoadConfigContentAsync(std::string modelName);
  // Makes the record the current copy of its table. Callers that hold the table keep the old copy.
  static void WriteNewestConfig(const LocalConfigMeta& record);

  // Whether a launch is in progress, so that newer tables may still arrive.
  static bool IsLaunching();
  static void SetIsLaunching(bool value);

  // Accepts only letters, digits, "_" and "-", because names come from the server and become file
  // names.
  static bool IsModelName(std::string_view name);
  // Whether the content is valid for that table: an archive for the texts, otherwise JSON with at
  // least one of the expected members.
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
