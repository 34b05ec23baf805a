#pragma once

#include <boost/json/value.hpp>
#include <string_view>

namespace racer::engine {

// Parses a JSON file under assets/. Throws with its name and line if it is missing or not valid
// JSON.
boost::json::value ParseAsset(std::string_view name);

}  // namespace racer::engine
