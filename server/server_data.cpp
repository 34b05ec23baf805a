/*
 * Loads the server's JSON files and compares them with the code that reads them. Static DataReader
 * objects record which member or which type reads a file, and FindDataErrors holds the files
 * against these records. It therefore has to run after static initialisation, which the start step
 * does before it logs the result. GetServerData parses a file on first use and keeps it, while
 * ReadMessage turns a part of a file into a protobuf message.
 */
#include "server/server_data.h"

#include <fmt/core.h>

#include <boost/json.hpp>
#include <map>

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/asset_json.h"
#include "engine/data/read_asset.h"
#include "proto/message_json.h"
#include "server/world.h"

namespace racer::server {

namespace {

constexpr std::string_view Folder = "server/";

struct Readers {
  std::map<std::string, std::vector<std::string>> parts;  // by file
  std::multimap<std::string, engine::TypeGetter> rules;
};
// The static is inside the function because DataReader objects in other source files may be
// constructed before the variables of this one.
Readers& GetReaders() {
  static Readers readers;
  return readers;
}

// Besides registered names, this accepts any field of a type registered for the file, the name
// "push", and names that begin with "//", so a file can hold remarks as members.
bool IsRead(const std::string& file, const std::string& part) {
  const Readers& readers = GetReaders();
  const auto* const parts = engine::FindValue(readers.parts, file);
  if (parts && std::ranges::count(*parts, part) > 0) return true;
  const auto [first, last] = readers.rules.equal_range(file);
  return part == "push" || part.starts_with("//") ||
         std::any_of(first, last,
                     [&](const auto& rules) { return rules.second().FindField(part); });
}

void CheckParts(const std::string& path) {
  const boost::json::value content = engine::ParseAsset(path);
  engine::RunWithAssetErrors(path, [&] {
    for (const auto& member : content.as_object()) {
      const std::string part(member.key());
      // Readers register without the folder, so "server/shop.json" is looked up as "shop.json".
      if (!IsRead(path.substr(Folder.size()), part))
        throw engine::UnknownName("unused member", part);
    }
  });
}

void CheckRules(const std::string& path, const engine::TypeDescription& type) {
  const std::unique_ptr<void, void (*)(void*)> value(type.create(), type.destroy);
  engine::ParseAsset(path, type, value.get(), engine::UnknownMembers::AtTop);
}

// Members that are read by the practice store and assets/validate, not by the server.
const DataReader others[] = {
    {"shop.json", "storePrice"}, {"shop.json", "style"}, {"environment.json", "weather"}};

// The list is static, so the files are checked once per process even if the step runs again for
// another world.
const StartStep logDataErrors(+[](World&) {
  static const std::vector<std::string> mistakes = FindDataErrors();
  for (const std::string& mistake : mistakes) engine::LogError(mistake);
});

// Returns the invalid word that an error message names: before "Cannot find field", or in quotes.
std::string FindWord(const std::string& mistake) {
  const std::size_t end = mistake.find(": Cannot find field");
  if (end != mistake.npos) {
    // In "x naem: Cannot find field", the search runs back from the colon to the space and yields
    // "naem". If there is no separator, npos + 1 is 0 and the word starts at the beginning.
    const std::size_t start = mistake.find_last_of(" :", end - 1) + 1;
    return mistake.substr(start, end - start);
  }
  const std::size_t quote = mistake.find('"');
  if (quote == mistake.npos) return "";
  return mistake.substr(quote + 1, mistake.find('"', quote + 1) - quote - 1);
}

}  // namespace

DataReader::DataReader(const char* file, const char* part) {
  GetReaders().parts[file].push_back(part);
}
DataReader::DataReader(const char* file, engine::TypeGetter rules) {
  GetReaders().rules.emplace(file, rules);
}

const boost::json::object& GetServerData(const std::string& file) {
  static std::map<std::string, boost::json::object> files;
  auto found = files.find(file);
  if (found == files.end()) {
    // A std::map never moves its elements, so returned references stay valid when more files are
    // added.
    found = files.emplace(file, engine::ParseAsset("server/" + file).as_object()).first;
  }
  return found->second;
}

void ReadMessage(const std::string& file, const boost::json::value& data,
                 google::protobuf::Message& message) {
  engine::RunWithAssetErrors(file, [&] {
    try {
      FromJson(boost::json::serialize(data), message);
    } catch (const std::invalid_argument& mistake) {
      const std::string word = FindWord(mistake.what());
      if (word.empty()) throw std::runtime_error(fmt::format("{}: {}", file, mistake.what()));
      throw engine::UnknownName(mistake.what(), word);
    }
  });
}

std::vector<std::string> FindDataErrors() {
  std::vector<std::string> mistakes;
  // Catches errors for one check at a time, so that a broken file does not hide the mistakes in
  // the files after it.
  const auto check = [&](auto&& action) {
    try {
      action();
    } catch (const std::runtime_error& mistake) {
      mistakes.push_back(mistake.what());
    }
  };
  for (const std::string& path : engine::ListAssetFiles(Folder, ".json"))
    check([&] { CheckParts(path); });
  for (const auto& reader : GetReaders().rules)
    check([&] { CheckRules(std::string(Folder) + reader.first, reader.second()); });
  return mistakes;
}

}  // namespace racer::server
