#pragma once

#include <string>
#include <string_view>

#include "engine/base/log.h"
#include "engine/data/type_description.h"

// JSON to and from described types.
//
// Reading is lenient where servers and older versions differ: a member is found by its exact name,
// then by ignoring the case; missing members and nulls keep the default, unknown ones are skipped;
// numbers may stand as text and the other way round, fractions are cut off for whole numbers;
// enumerations come by name or number. Maps are objects, with numbers or enumerations as keys too;
// lists and sets are arrays; vectors are {"x":1,"y":2}, arrays or text.
//
// Writing is compact and keeps the order of the members.
namespace racer::engine {

enum class JsonEnums { Numbers, Names };

// False, with the reason in `problem`, when the text is no such value.
[[nodiscard]] bool ReadJson(std::string_view text, const TypeDescription& type, void* value,
                            std::string& problem);
// For files under assets/, whose authors are told the word that is wrong and its line. Unknown
// members are mistakes in them, unless their names begin with "//": those are notes.
[[nodiscard]] bool ReadAuthoredJson(std::string_view text, const TypeDescription& type, void* value,
                                    std::string& problem);
// ": "cubee" in line 12", for what else such a file gets wrong.
std::string DescribeWord(std::string_view text, std::string_view word);
std::string WriteJson(const TypeDescription& type, const void* value, JsonEnums enums);

// Replaces the value by the one in the text. Otherwise leaves it alone, logs why and returns false;
// `source` names the text in that line, which never shows the text itself.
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
// For what has a sound value already and goes on with it when the text does not fit.
template <class T>
void ReadJsonOrKeep(std::string_view text, T& value, std::string_view source) {
  if (!ReadJson(text, value, source)) return;
}

template <class T>
std::string WriteJson(const T& value, JsonEnums enums = JsonEnums::Numbers) {
  return WriteJson(TypeOf<T>(), &value, enums);
}

}  // namespace racer::engine
