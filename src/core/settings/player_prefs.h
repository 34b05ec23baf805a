#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/settings/pref_keys.h"

namespace racer::core {

// Small values that persist across restarts. Stores booleans as 1 and 0, and integer lists as text.
class CPlayerPrefs {
 public:
  static bool HasKey(const PrefKey& key);
  static void DeleteKey(const PrefKey& key);
  static void DeleteAll();
  static void Save();

  static int GetInt(const PrefKey& key, int defaultValue = 0);
  static float GetFloat(const PrefKey& key, float defaultValue = 0);
  static std::string GetString(const PrefKey& key, std::string_view defaultValue = {});
  static void SetInt(const PrefKey& key, int value);
  static void SetFloat(const PrefKey& key, float value);
  static void SetString(const PrefKey& key, std::string_view value);

  static bool GetBool(const PrefKey& key, bool defaultValue = false);
  static void SetBool(const PrefKey& key, bool value);
  static void AddInt(const PrefKey& key, int value);
  // An empty list deletes the key.
  static void SetIntList(const PrefKey& key, const std::vector<int>& numbers);
  // Returns nullopt if the key is missing or its value is not a list.
  static std::optional<std::vector<int>> GetIntList(const PrefKey& key);
};

}  // namespace racer::core
