#pragma once

#include <functional>
#include <stdexcept>
#include <string>

#include "engine/base/log.h"
#include "engine/data/type_description.h"

// Reads values from JSON files under assets/. Their classes must have BOOST_DESCRIBE_CLASS. Errors
// name the file, the line and the wrong word.
namespace racer::engine {

// Which members a file may have although the type lacks them. Notes, whose names start with "//",
// are always allowed.
enum class UnknownMembers {
  None,
  AtTop,  // members at the top level, which other code reads
  Some    // all members, except those that look like a typo of a missing member
};

// Throws if the file is missing or does not fit the type.
void ParseAsset(std::string_view name, const TypeDescription& type, void* value,
                UnknownMembers others);
template <class T>
T ParseAsset(std::string_view name, UnknownMembers others = UnknownMembers::None) {
  T value{};
  ParseAsset(name, TypeOf<T>(), &value, others);
  return value;
}
// For data that the game can do without. On failure, logs why, keeps the value and returns false.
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

// Thrown for a name that does not exist, such as the name of an unknown color or joint.
class UnknownName : public std::invalid_argument {
 public:
  UnknownName(const std::string& what, std::string word)
      : invalid_argument(what), word(std::move(word)) {}

  std::string word;
};
// Runs an action that uses the file's content. If it throws UnknownName, throws an error that also
// names the file and the line.
void RunWithAssetErrors(std::string_view name, const std::function<void()>& action);

}  // namespace racer::engine
