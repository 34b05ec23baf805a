#pragma once

#include <boost/json/fwd.hpp>
#include <string>

#include "engine/data/type_description.h"

namespace racer::engine {

// ReadJson of json.h for a document that has been parsed already, into a map or a described class.
[[nodiscard]] bool ReadJson(const boost::json::object& document, const TypeDescription& type,
                            void* value, std::string& problem);

}  // namespace racer::engine
