#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace racer::core {

// The stored preferences with the game's encodings on top: booleans as 1 and 0, lists of whole
// numbers as text.
class CPlayerPrefs {
 public:
  static bool HasKey(std::string_view key);
  static void DeleteKey(std::string_view key);
  static void DeleteAll();
  static void Save();

  static int GetInt(std::string_view key, int defaultValue = 0);
  static float GetFloat(std::string_view key, float defaultValue = 0);
  static std::string GetString(std::string_view key, std::string_view defaultValue = {});
  static void SetInt(std::string_view key, int value);
  static void SetFloat(std::string_view key, float value);
  static void SetString(std::string_view key, std::string_view value);

  static bool GetBool(std::string_view key, bool defaultValue = false);
  static void SetBool(std::string_view key, bool value);
  static void AddInt(std::string_view key, int value);
  // An empty list deletes the key.
  static void SetIntList(std::string_view key, const std::vector<int>& numbers);
  // Nothing when the key is missing or holds no list.
  static std::optional<std::vector<int>> GetIntList(std::string_view key);
};

}  // namespace racer::core
