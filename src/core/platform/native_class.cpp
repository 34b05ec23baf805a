/*
 * Keeps the process-wide table of native classes and searches it by name.
 */
#include "core/platform/native_class.h"

#include <algorithm>

#include "engine/base/find_value.h"

namespace racer::core {

bool NativeClass::Has(const std::string& name) const {
  // Argument types are ignored here, so Call can still throw for a name that is found.
  return std::ranges::any_of(methods, [&](const auto& one) { return one.first.first == name; });
}

void NativeClass::Remove(const std::string& name) {
  // Removes all overloads of the name.
  std::erase_if(methods, [&](const auto& one) { return one.first.first == name; });
}

std::map<std::string, NativeClass>& NativeClass::All() {
  // Never deleted, so references from Load outlive static destruction.
  static auto* classes = new std::map<std::string, NativeClass>();
  return *classes;
}

const NativeClass& NativeClass::Load(const std::string& fullName) {
  const auto* const found = engine::FindValue(All(), fullName);
  if (!found) throw std::runtime_error("There is no native class " + fullName);
  return *found;
}

}  // namespace racer::core
