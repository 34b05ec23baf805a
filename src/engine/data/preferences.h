#pragma once

#include <string>
#include <string_view>

namespace racer::engine {

// Small values that outlive the program, by key. A key holds a whole number, a real one or a text;
// asked for another kind, or when absent, it gives the default. Changes reach the disk at the end
// of the frame, so that a crash loses none. Main thread only.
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
  // To another key, unless that holds something. Nothing happens without a value.
  static void MoveKey(std::string_view from, std::string_view to);
  static void DeleteAll();
  // Now, not at the end of the frame.
  static void Save();
};

}  // namespace racer::engine
