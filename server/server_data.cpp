#include "server/server_data.h"

#include <fmt/core.h>

#include <boost/json.hpp>
#include <map>

#include "engine/data/asset_json.h"
#include "engine/data/read_asset.h"
#include "proto/message_json.h"

namespace racer::server {

namespace {

// It stands before these words, or between quotes.
std::string FindWord(const std::string& mistake) {
  const std::size_t end = mistake.find(": Cannot find field");
  if (end != mistake.npos) {
    const std::size_t start = mistake.find_last_of(" :", end - 1) + 1;
    return mistake.substr(start, end - start);
  }
  const std::size_t quote = mistake.find('"');
  if (quote == mistake.npos) return "";
  return mistake.substr(quote + 1, mistake.find('"', quote + 1) - quote - 1);
}

}  // namespace

const boost::json::object& GetServerData(const std::string& file) {
  static std::map<std::string, boost::json::object> files;
  auto found = files.find(file);
  if (found == files.end()) {
    found = files.emplace(file, engine::ParseAsset("server/" + file).as_object()).first;
  }
  return found->second;
}

void ReadMessage(const std::string& file, const boost::json::value& data,
                 google::protobuf::Message& message) {
  engine::UseAsset(file, [&] {
    try {
      FromJson(boost::json::serialize(data), message);
    } catch (const std::invalid_argument& mistake) {
      const std::string word = FindWord(mistake.what());
      if (word.empty()) throw std::runtime_error(fmt::format("{}: {}", file, mistake.what()));
      throw engine::WrongWord(mistake.what(), word);
    }
  });
}

}  // namespace racer::server
