#pragma once

#include <boost/json/fwd.hpp>
#include <string>

#include "engine/data/type_description.h"

namespace racer::engine {

// Like ReadJson in json.h, but for a parsed document. `value` is a map or an object of a class with
// BOOST_DESCRIBE_CLASS.
[[nodiscard]] bool ReadJson(const boost::json::object& document, const TypeDescription& type,
                            void* value, std::string& problem);

}  // namespace racer::engine
