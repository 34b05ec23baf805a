/*
 * Looks up fields, methods and enumerators by name in type descriptions, and makes short type
 * names for messages. The searches are linear, return the first match, and give null if a field or
 * method is missing.
 */
#include "engine/data/type_description.h"

#include <cxxabi.h>
#include <fmt/core.h>

namespace racer::engine {

const FieldDescription* TypeDescription::FindField(std::string_view wanted) const {
  for (const FieldDescription& field : fields) {
    if (field.name == wanted) return &field;
  }
  return nullptr;
}

const MethodDescription* TypeDescription::FindMethod(std::string_view wanted) const {
  for (const MethodDescription& method : methods) {
    if (method.name == wanted) return &method;
  }
  return nullptr;
}

namespace detail {

std::string TypeName(const std::type_info& type) {
  int status = 0;
  // The demangled text is allocated with malloc, so it must be released with free. It is null on
  // failure, hence the check of the status.
  const std::unique_ptr<char, decltype(&std::free)> text(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), &std::free);
  std::string name = status == 0 ? text.get() : type.name();
  // In "glm::vec<3, …", the character at 9 is the size, which gives "Vector3".
  if (name.starts_with("glm::vec<")) return fmt::format("Vector{}", name[9]);
  const std::size_t arguments = name.find('<');
  // Searches backward from the template arguments, so "a::List<b::Item>" becomes "List<b::Item>".
  const std::size_t scope = name.rfind("::", arguments);
  return scope == std::string::npos ? name : name.substr(scope + 2);
}

bool ParseEnumerator(const TypeDescription& type, std::string_view text, std::int64_t& value) {
  for (const Enumerator& enumerator : type.enumerators) {
    if (enumerator.name == text) {
      value = enumerator.value;
      return true;
    }
  }
  // Numbers are accepted even without a matching enumerator, so what PrintEnumerator writes for an
  // unnamed value can be read back.
  return ParseText(text, value);
}

std::string PrintEnumerator(const TypeDescription& type, std::int64_t value) {
  for (const Enumerator& enumerator : type.enumerators) {
    if (enumerator.value == value) return std::string(enumerator.name);
  }
  return std::to_string(value);
}

}  // namespace detail
}  // namespace racer::engine
