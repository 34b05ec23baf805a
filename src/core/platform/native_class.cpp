#include "core/platform/native_class.h"

namespace racer::core {

std::map<std::string, NativeClass>& NativeClass::All() {
  static auto* classes = new std::map<std::string, NativeClass>();
  return *classes;
}

const NativeClass& NativeClass::Load(const std::string& fullName) {
  const auto found = All().find(fullName);
  if (found == All().end()) throw std::runtime_error("There is no native class " + fullName);
  return found->second;
}

}  // namespace racer::core
