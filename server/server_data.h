#pragma once

#include <boost/json/object.hpp>
#include <string>

namespace racer::server {

// A file of assets/server, read once.
const boost::json::object& GetServerData(const std::string& file);

}  // namespace racer::server
