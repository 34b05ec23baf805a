#pragma once

#include <string_view>

namespace racer::engine {

// Extracts the class name from the __PRETTY_FUNCTION__ of a template whose first parameter is T.
constexpr std::string_view ReadClassName(std::string_view name) {
  name.remove_prefix(name.find("T = ") + 4);
  name = name.substr(0, name.find_first_of(";]<"));
  const std::size_t colon = name.rfind("::");
  return colon == std::string_view::npos ? name : name.substr(colon + 2);
}

// The class name without namespaces: "ShopDialog". A forward declaration is enough.
template <class T>
constexpr std::string_view ClassName() {
  return ReadClassName(__PRETTY_FUNCTION__);
}

}  // namespace racer::engine
