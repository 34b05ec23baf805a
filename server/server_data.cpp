#include "server/server_data.h"

#include <boost/json.hpp>
#include <map>

#include "engine/data/asset_files.h"

namespace racer::server {

const boost::json::object& GetServerData(const std::string& file) {
  static std::map<std::string, boost::json::object> files;
  auto found = files.find(file);
  if (found == files.end()) {
    const std::string text = engine::ReadAssetFile("server/" + file).value_or("{}");
    found = files.emplace(file, boost::json::parse(text).as_object()).first;
  }
  return found->second;
}

}  // namespace racer::server
