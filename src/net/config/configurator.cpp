/*
 * Finds a table's record by name, first in the download folder and then among the copies that come
 * with the game, decodes its Base64 content into the requested type and shares the result through
 * a cache. Storing a newer record drops the cached table, so the next load decodes it again, and a
 * count of the writes stops a decode that was already running on a worker from caching an older
 * result. A table's type must have been declared with Expect before IsTable or CheckBuiltInTables
 * can check the table against it.
 */
#include "net/config/configurator.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/json.hpp>

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/data/asset_files.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "engine/data/read_asset.h"
#include "engine/data/zip.h"
#include "engine/host/device.h"
#include "engine/task/worker.h"
#include "net/config/built_in.h"
#include "net/config/config_type.h"
#include "net/config/table_faults.h"

namespace racer::net {
namespace {

using engine::TypeDescription;
using AnyTable = Configurator::Table<void>;

// The tables that come with the game have version 1.
constexpr std::int32_t BuiltInVersion = 1;

// The table is a pointer to void, so the type beside it is the only record of what it may be cast
// to. Types are compared by address.
struct CachedTable {
  const TypeDescription* type = nullptr;
  AnyTable table;
};
// Has no lock. Only main-thread code touches it; the work given to worker threads is limited to
// reading and decoding.
engine::OrderedMap<std::string, CachedTable> configCache;
// Goes up with every stored record. LoadAsync compares it before and after its wait to notice that
// a newer copy has arrived.
int writes = 0;
bool isLaunching = false;

using ExpectedTypes = std::map<std::string, const TypeDescription& (*)(), std::less<>>;
// The map is created on the first call, so Expect also works while static objects of other source
// files are being constructed.
ExpectedTypes& GetExpectedTypes() {
  static ExpectedTypes types;
  return types;
}

// Whether the JSON text has any member of the record.
bool HasMember(std::string_view text, const TypeDescription& record) {
  // This overload throws on invalid JSON, so ReadTable calls the function only after ReadJson has
  // accepted the text.
  const boost::json::value document = boost::json::parse({text.data(), text.size()});
  return document.is_object() &&
         std::ranges::any_of(document.get_object(), [&](const auto& member) {
           // Looks at the top level only and ignores case: "stagelist" counts as the field
           // StageList.
           return std::ranges::any_of(record.fields, [&](const engine::FieldDescription& field) {
             return boost::algorithm::iequals(member.key(), field.name);
           });
         });
}

// Returns null and sets the problem if the content is not a table of that type. A table may be
// empty, but JSON with none of its members is something else, such as a server's error message.
AnyTable ReadTable(std::string_view content, const TypeDescription& type, std::string& problem) {
  // Stays at its defaults, as a reference for whether reading the JSON changed anything.
  const AnyTable untouched(type.create(), type.destroy);
  const std::shared_ptr<void> table(type.create(), type.destroy);
  if (!engine::ReadJson(content, type, table.get(), problem)) return nullptr;
  problem = "it has no member of the table";
  constexpr engine::JsonEnums enums = engine::JsonEnums::Numbers;
  // Both objects are compared in their JSON form because their type is known only at run time. If
  // they are equal, the content either holds an empty table or has nothing to do with the type.
  const bool isSame = engine::WriteJson(type, table.get(), enums) ==
                      engine::WriteJson(type, untouched.get(), enums);
  // Tells those two cases apart. For a record with a field List, {"List":[]} names a member and
  // passes, while {"code":500} does not. Other kinds, such as a plain list, have no member names
  // to look for, so they pass.
  const bool isEmptied = type.kind != engine::Kind::Record || HasMember(content, type);
  if (isSame && !isEmptied) return nullptr;
  // Replaces the message set above, because an empty problem stands for success from here on.
  problem = FindTableFault(type, table.get());
  return problem.empty() ? table : nullptr;
}

// A bad name, a missing or empty file and an unreadable record all give an empty result, so
// callers move on to the built-in copy.
std::optional<LocalConfigMeta> ReadStored(std::string_view modelName) {
  const std::string text = Configurator::LoadConfigFile(Configurator::GetDownloadPath(), modelName);
  LocalConfigMeta record;
  if (text.empty() || !engine::ReadJson(text, record, modelName)) return std::nullopt;
  return record;
}

// Missing content and invalid Base64 both become an empty string; callers cannot tell them apart.
std::string GetContent(const LocalConfigMeta& record) {
  return engine::DecodeBase64(record.Content.value_or(std::string())).value_or(std::string());
}

std::optional<std::string> ReadBuiltInContent(std::string_view modelName) {
  if (modelName != ConfigType::LanguageCfg) {
    return engine::ReadAssetFile(fmt::format("tables/{}.json", modelName));
  }
  // Packs one "<fileCode>.csv" per language, the entry name that LanguageHelper looks for. A
  // language without an asset gets an empty file, so the archive is made in any case.
  std::vector<engine::ZipEntry> texts;
  for (const engine::Language& language : engine::GetLanguages()) {
    const std::string name = fmt::format("{}.csv", language.fileCode);
    texts.push_back({name, engine::ReadAssetFile("lang/" + name).value_or(std::string())});
  }
  return engine::WriteZip(texts);
}

std::optional<LocalConfigMeta> ReadBuiltIn(std::string_view modelName) {
  const std::optional<std::string> content = ReadBuiltInContent(modelName);
  if (!content) return std::nullopt;
  LocalConfigMeta record;
  record.ModelName = modelName;
  record.LatestVersion = BuiltInVersion;
  // Encoded only to give built-in and stored records the same form, so that GetContent can read
  // both.
  record.Content = engine::EncodeBase64(*content);
  return record;
}

// May be called on any thread.
AnyTable Decode(const std::string& modelName, const TypeDescription& type) {
  std::string problem;
  // The order matters: the stored copy takes precedence, and the built-in one is read only if the
  // stored copy is missing or does not fit.
  for (const auto read : {&ReadStored, Configurator::LocalFileLoader}) {
    const std::optional<LocalConfigMeta> record = read(modelName);
    if (!record) continue;
    if (AnyTable table = ReadTable(GetContent(*record), type, problem)) return table;
    engine::LogError(fmt::format("A copy of the table {} is damaged: {}", modelName, problem));
  }
  // An empty problem means that neither source had a record, which is not an error. If a copy
  // existed but none could be read, the caller gets an exception with the last problem.
  if (problem.empty()) return nullptr;
  throw std::runtime_error(fmt::format("The table {} cannot be read: {}", modelName, problem));
}

}  // namespace

// Covers just the tables declared with Expect, and stops at the first one that fails.
void CheckBuiltInTables() {
  for (const auto& [name, getType] : GetExpectedTypes()) {
    const TypeDescription& type = getType();
    const std::shared_ptr<void> table(type.create(), type.destroy);
    engine::ParseAsset(fmt::format("tables/{}.json", name), type, table.get(),
                       engine::UnknownMembers::None);
    const std::string fault = FindTableFault(type, table.get());
    if (!fault.empty()) throw std::runtime_error(fmt::format("tables/{}.json: {}", name, fault));
  }
}

Configurator::LocalLoader Configurator::LocalFileLoader = &ReadBuiltIn;

std::filesystem::path Configurator::GetDownloadPath() {
  return engine::Device::GetDataFolder() / "Configs";
}

std::string Configurator::LoadConfigFile(const std::filesystem::path& path,
                                         std::string_view modelName) {
  // Must come before the name is joined to the path: a name with a slash or dots could lead out of
  // the folder.
  if (!IsModelName(modelName)) return {};
  return engine::ReadFile(path / modelName).value_or(std::string());
}

// Unlike Load, this uses neither the cache nor a second copy, so content that does not fit ends in
// an exception.
AnyTable Configurator::Deserialize(const std::string& content, const TypeDescription& type) {
  const std::optional<std::string> text = engine::DecodeBase64(content);
  // Applies only if the decoding fails, since ReadTable is not called then.
  std::string problem = "it is not valid Base64";
  AnyTable table = text ? ReadTable(*text, type, problem) : nullptr;
  if (!table) throw std::runtime_error("Not a valid table: " + problem);
  return table;
}

bool Configurator::IsModelName(std::string_view name) {
  return !name.empty() && std::ranges::all_of(name, [](char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' ||
           c == '-';
  });
}

bool Configurator::IsTable(std::string_view modelName, std::string_view content) {
  if (modelName == ConfigType::LanguageCfg) {
    // Only an exception counts as damage here; the unpacked text is not looked at.
    try {
      std::ignore = engine::ReadZipFile(content, "en.csv");
      return true;
    } catch (const std::runtime_error&) {
      return false;
    }
  }
  // The texts of one language are CSV rows, which are not checked.
  if (modelName.starts_with("lang_")) return true;
  // A table with a declared type must fit it. One that was never declared only has to be
  // well-formed JSON.
  const auto expected = GetExpectedTypes().find(modelName);
  std::string problem;
  if (expected != GetExpectedTypes().end()) {
    return ReadTable(content, expected->second(), problem) != nullptr;
  }
  boost::json::error_code error;
  // With an error code, the parser reports invalid text there instead of throwing.
  boost::json::parse({content.data(), content.size()}, error);
  return !error;
}

std::optional<LocalConfigMeta> Configurator::LoadConfigMeta(std::string_view modelName) {
  if (!IsModelName(modelName)) return std::nullopt;
  std::optional<LocalConfigMeta> stored = ReadStored(modelName);
  if (!stored) return LocalFileLoader(modelName);
  // A record without content does not count as damaged. It is returned as stored, with its version
  // and URL, and the built-in copy does not replace it.
  const bool isEmpty = stored->Content.value_or(std::string()).empty();
  if (isEmpty || IsTable(modelName, GetContent(*stored))) return stored;
  engine::LogError(fmt::format("The stored table {} is damaged", modelName));
  return LocalFileLoader(modelName);
}

engine::Task<std::string> Configurator::LoadConfigContentAsync(std::string modelName) {
  // The closure owns the name, because it runs after this function has returned.
  return engine::OnWorker([modelName = std::move(modelName)] {
    for (const auto read : {&ReadStored, LocalFileLoader}) {
      if (const std::optional<LocalConfigMeta> record = read(modelName)) return GetContent(*record);
    }
    return std::string();
  });
}

void Configurator::Expect(std::string_view modelName, GetType type) {
  // Declaring a name again replaces the earlier type.
  GetExpectedTypes()[std::string(modelName)] = type;
}

void Configurator::WriteNewestConfig(const LocalConfigMeta& record) {
  if (!IsModelName(record.ModelName)) throw std::invalid_argument("not the name of a table");
  // Raised before the file is written, so a decode that began earlier cannot put its table into
  // the cache afterwards.
  ++writes;
  configCache.erase(record.ModelName);
  engine::WriteFile(GetDownloadPath() / record.ModelName, engine::WriteJson(record));
  // Limits the size of the folder, because a server may keep announcing new names.
  constexpr std::uintmax_t MaxBytes = 100 << 20;
  // The limit is 104,857,600 bytes. A table whose file is removed here is next read from the
  // built-in copy, if it has one.
  engine::RemoveOldestFiles(GetDownloadPath(), MaxBytes);
}

bool Configurator::IsLaunching() { return isLaunching; }
void Configurator::SetIsLaunching(bool value) { isLaunching = value; }

AnyTable Configurator::Load(std::string_view modelName, const TypeDescription& type) {
  const std::string name(modelName);
  if (const auto* const cached = engine::FindValue(configCache, name)) {
    // A table cached as another type gives null, since casting its pointer to this type would be
    // undefined behaviour.
    return cached->type == &type ? cached->table : nullptr;
  }
  AnyTable table = Decode(name, type);
  // A missing table is not cached, so each further call searches for it again.
  if (table) configCache[name] = {&type, table};
  return table;
}

engine::Task<AnyTable> Configurator::LoadAsync(std::string modelName, const TypeDescription& type) {
  if (configCache.contains(modelName)) co_return Load(modelName, type);
  const int writesBefore = writes;
  // Copies the name because it is needed again after the wait. The type is captured by reference
  // and must outlive the work.
  const auto work = [modelName, &type] { return Decode(modelName, type); };
  engine::Task<AnyTable> decoding = engine::OnWorker(work);
  const AnyTable table = co_await decoding;
  // Keeps the table unless another caller has loaded it in the meantime, or a newer copy has
  // arrived.
  if (table && writes == writesBefore && !configCache.contains(modelName)) {
    configCache[modelName] = {&type, table};
  }
  // Goes through Load so that all callers share one object. If a newer copy arrived during the
  // wait, the cache is empty and Load decodes that copy here; if another caller cached the table
  // as a different type, the result is null.
  co_return table ? Load(modelName, type) : nullptr;
}

}  // namespace racer::net
