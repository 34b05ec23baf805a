#include "core/settings/player_prefs.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/data/preferences.h"
#include "engine/data/text_form.h"

namespace racer::core {

using engine::Preferences;

bool CPlayerPrefs::HasKey(std::string_view key) { return Preferences::HasKey(key); }
void CPlayerPrefs::DeleteKey(std::string_view key) { Preferences::DeleteKey(key); }
void CPlayerPrefs::DeleteAll() { Preferences::DeleteAll(); }
void CPlayerPrefs::Save() { Preferences::Save(); }

int CPlayerPrefs::GetInt(std::string_view key, int defaultValue) {
  return Preferences::GetInt(key, defaultValue);
}
float CPlayerPrefs::GetFloat(std::string_view key, float defaultValue) {
  return Preferences::GetFloat(key, defaultValue);
}
std::string CPlayerPrefs::GetString(std::string_view key, std::string_view defaultValue) {
  return Preferences::GetString(key, defaultValue);
}
void CPlayerPrefs::SetInt(std::string_view key, int value) { Preferences::SetInt(key, value); }
void CPlayerPrefs::SetFloat(std::string_view key, float value) {
  Preferences::SetFloat(key, value);
}
void CPlayerPrefs::SetString(std::string_view key, std::string_view value) {
  Preferences::SetString(key, value);
}

bool CPlayerPrefs::GetBool(std::string_view key, bool defaultValue) {
  return HasKey(key) ? GetInt(key) == 1 : defaultValue;
}
void CPlayerPrefs::SetBool(std::string_view key, bool value) { SetInt(key, value ? 1 : 0); }
void CPlayerPrefs::AddInt(std::string_view key, int value) { SetInt(key, GetInt(key) + value); }

void CPlayerPrefs::SetIntList(std::string_view key, const std::vector<int>& numbers) {
  if (numbers.empty()) {
    DeleteKey(key);
  } else {
    SetString(key, fmt::format("{}", fmt::join(numbers, ",")));
  }
}

std::optional<std::vector<int>> CPlayerPrefs::GetIntList(std::string_view key) {
  const std::string text = GetString(key);
  if (text.empty() || text == ",") return std::nullopt;
  std::vector<int> numbers;
  for (std::size_t start = 0; start <= text.size();) {
    const std::size_t end = std::min(text.find(',', start), text.size());
    int number;
    if (!engine::ParseText(std::string_view(text).substr(start, end - start), number)) {
      engine::LogWarning(fmt::format("The preference {} holds no list of numbers", key));
      return std::nullopt;
    }
    numbers.push_back(number);
    start = end + 1;
  }
  return numbers;
}

}  // namespace racer::core
