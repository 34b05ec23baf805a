#pragma once

#include <boost/json/value.hpp>
#include <string_view>

namespace racer::engine {

// A JSON file under assets/ as it stands. Throws, with its name and line, when it is missing or no
// JSON.
boost::json::value ParseAsset(std::string_view name);

}  // namespace racer::engine
