#pragma once

#include <string_view>

namespace racer::engine {

// The class's own name without its namespaces: "ShopDialog". A forward declaration is enough.
template <class T>
constexpr std::string_view ClassName() {
  std::string_view name = __PRETTY_FUNCTION__;
  name.remove_prefix(name.find("T = ") + 4);
  name = name.substr(0, name.find_first_of(";]<"));
  const std::size_t colon = name.rfind("::");
  return colon == std::string_view::npos ? name : name.substr(colon + 2);
}

}  // namespace racer::engine
