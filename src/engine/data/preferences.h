#pragma once

#include <string>
#include <string_view>

namespace racer::engine {

// Small values that persist across restarts. A value is an integer, a float or a string. Getters
// return the default if the key is missing or has another type. Changes are written at the end of
// the frame, so that a crash does not lose them. Main thread only.
class Preferences {
 public:
  static int GetInt(std::string_view key, int otherwise = 0);
  static float GetFloat(std::string_view key, float otherwise = 0);
  static std::string GetString(std::string_view key, std::string_view otherwise = {});
  static void SetInt(std::string_view key, int value);
  static void SetFloat(std::string_view key, float value);
  static void SetString(std::string_view key, std::string_view value);

  static bool HasKey(std::string_view key);
  static void DeleteKey(std::string_view key);
  // Moves a value to another key. Does nothing if it is missing or the other key has a value.
  static void MoveKey(std::string_view from, std::string_view to);
  static void DeleteAll();
  // Writes changes now, not at the end of the frame.
  static void Save();
};

}  // namespace racer::engine
