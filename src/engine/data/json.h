#pragma once

#include <string>
#include <string_view>

#include "engine/base/log.h"
#include "engine/data/type_description.h"

// Converts values to and from JSON. Their classes must have BOOST_DESCRIBE_CLASS.
//
// Reading tolerates the differences between servers and versions. Members are found by their exact
// name, then ignoring case. Missing members and nulls keep the default, and unknown members are
// skipped. Numbers may be strings and the other way round; integers drop fractions. Enums may be
// names or numbers. Maps are objects, even with numbers or enums as keys. Lists and sets are
// arrays. Vectors are {"x":1,"y":2}, arrays or strings.
//
// Writing is compact and keeps the order of the members.
namespace racer::engine {

enum class JsonEnums { Numbers, Names };

// Returns false, with the reason in `problem`, if the text does not fit the type.
[[nodiscard]] bool ReadJson(std::string_view text, const TypeDescription& type, void* value,
                            std::string& problem);
// For files under assets/. Fails if the text has a member that the type lacks, except for notes.
// Their names start with "//". The reason names the wrong word and its line.
[[nodiscard]] bool ReadAuthoredJson(std::string_view text, const TypeDescription& type, void* value,
                                    std::string& problem);
// Returns `: "cubee" in line 12`, to complete a message about the word.
std::string DescribeLocation(std::string_view text, std::string_view word);
std::string WriteJson(const TypeDescription& type, const void* value, JsonEnums enums);

// Replaces the value with the one in the text. On failure, leaves the value alone, logs the reason
// and returns false. The log names the `source`, but never shows the text.
template <class T>
[[nodiscard]] bool ReadJson(std::string_view text, T& value, std::string_view source = "JSON") {
  T fresh{};
  std::string problem;
  if (!ReadJson(text, TypeOf<T>(), &fresh, problem)) {
    LogError(std::string(source) + ": " + problem);
    return false;
  }
  value = std::move(fresh);
  return true;
}
// Reads the value from the text. On failure, logs the reason and leaves the value alone.
template <class T>
void ReadJsonOrLog(std::string_view text, T& value, std::string_view source) {
  if (!ReadJson(text, value, source)) return;
}

template <class T>
std::string WriteJson(const T& value, JsonEnums enums = JsonEnums::Numbers) {
  return WriteJson(TypeOf<T>(), &value, enums);
}

}  // namespace racer::engine
