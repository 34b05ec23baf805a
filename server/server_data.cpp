#include "server/server_data.h"

#include <boost/json.hpp>
#include <map>

#include "engine/data/asset_json.h"

namespace racer::server {

const boost::json::object& GetServerData(const std::string& file) {
  static std::map<std::string, boost::json::object> files;
  auto found = files.find(file);
  if (found == files.end()) {
    found = files.emplace(file, engine::ParseAsset("server/" + file).as_object()).first;
  }
  return found->second;
}

}  // namespace racer::server
