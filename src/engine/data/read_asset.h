#pragma once

#include <functional>
#include <stdexcept>
#include <string>

#include "engine/base/log.h"
#include "engine/data/type_description.h"

// Described values from JSON files under assets/. Their authors are told the file, the line and the
// word that is wrong.
namespace racer::engine {

// Where a file may have more than the members of a type: nowhere; at its top, which others read,
// too; everywhere, and then only a word that looks like a missing member is a mistake. Notes, whose
// names begin with "//", never are.
enum class OtherMembers { None, AtTop, Some };

// Throws when the file is missing or no such value.
void ParseAsset(std::string_view name, const TypeDescription& type, void* value,
                OtherMembers others);
template <class T>
T ParseAsset(std::string_view name, OtherMembers others = OtherMembers::None) {
  T value{};
  ParseAsset(name, TypeOf<T>(), &value, others);
  return value;
}
// For what the game can do without: keeps the value, logs why and returns false.
template <class T>
bool ReadAsset(std::string_view name, T& value) {
  try {
    value = ParseAsset<T>(name);
    return true;
  } catch (const std::runtime_error& mistake) {
    LogError(mistake.what());
    return false;
  }
}

// Names what is not there: a colour, a joint.
class WrongWord : public std::invalid_argument {
 public:
  WrongWord(const std::string& what, std::string word)
      : invalid_argument(what), word(std::move(word)) {}

  std::string word;
};
// Makes something of what the file says. A wrong word is thrown on with its place there.
void UseAsset(std::string_view name, const std::function<void()>& action);

}  // namespace racer::engine
