/*
 * Turns typed keys into the text under which a value is stored, and passes reads and writes on to
 * the engine's preferences. A device key keeps its plain name, while a player key gets the
 * signed-in player's id appended. Booleans, sums and lists are built on the int and string calls,
 * so they follow the same key rules.
 */
#include "core/settings/player_prefs.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/data/preferences.h"
#include "engine/data/text_form.h"

namespace racer::core {

using engine::Preferences;

// The id is read at construction, so a PrefKey kept across a change of player still points to the
// earlier player's value. For example, the name "level" and the id "42" give "level@42". With
// nobody signed in, the plain name is used.
PrefKey::PrefKey(PlayerKey key) : text(key.name) {
  const std::string player = getPlayerId();
  if (player.empty()) return;
  text += "@" + player;
  // Runs at each conversion of a player key while somebody is signed in, so even a read can change
  // what is stored.
  Preferences::MoveKey(key.name, text);
}

bool CPlayerPrefs::HasKey(const PrefKey& key) { return Preferences::HasKey(key); }
void CPlayerPrefs::DeleteKey(const PrefKey& key) { Preferences::DeleteKey(key); }
void CPlayerPrefs::DeleteAll() { Preferences::DeleteAll(); }
void CPlayerPrefs::Save() { Preferences::Save(); }

int CPlayerPrefs::GetInt(const PrefKey& key, int defaultValue) {
  return Preferences::GetInt(key, defaultValue);
}
float CPlayerPrefs::GetFloat(const PrefKey& key, float defaultValue) {
  return Preferences::GetFloat(key, defaultValue);
}
std::string CPlayerPrefs::GetString(const PrefKey& key, std::string_view defaultValue) {
  return Preferences::GetString(key, defaultValue);
}
void CPlayerPrefs::SetInt(const PrefKey& key, int value) { Preferences::SetInt(key, value); }
void CPlayerPrefs::SetFloat(const PrefKey& key, float value) { Preferences::SetFloat(key, value); }
void CPlayerPrefs::SetString(const PrefKey& key, std::string_view value) {
  Preferences::SetString(key, value);
}

bool CPlayerPrefs::GetBool(const PrefKey& key, bool defaultValue) {
  // The default applies only to a missing key. A stored number other than 1 reads as false.
  return HasKey(key) ? GetInt(key) == 1 : defaultValue;
}
void CPlayerPrefs::SetBool(const PrefKey& key, bool value) { SetInt(key, value ? 1 : 0); }
void CPlayerPrefs::AddInt(const PrefKey& key, int value) { SetInt(key, GetInt(key) + value); }

void CPlayerPrefs::SetIntList(const PrefKey& key, const std::vector<int>& numbers) {
  if (numbers.empty()) {
    DeleteKey(key);
  } else {
    SetString(key, fmt::format("{}", fmt::join(numbers, ",")));
  }
}

std::optional<std::vector<int>> CPlayerPrefs::GetIntList(const PrefKey& key) {
  const std::string text = GetString(key);
  if (text.empty() || text == ",") return std::nullopt;
  std::vector<int> numbers;
  // For "3,14", the first piece ends at 1 and the next starts at 2. No further comma is found, so
  // it ends at the size, 4, and start becomes 5, which stops the loop. With <=, the empty piece
  // after a trailing comma is parsed too instead of being ignored.
  for (std::size_t start = 0; start <= text.size();) {
    const std::size_t end = std::min(text.find(',', start), text.size());
    int number;
    if (!engine::ParseText(std::string_view(text).substr(start, end - start), number)) {
      engine::LogWarning(
          fmt::format("The preference {} is not a list of numbers", std::string_view(key)));
      // One unreadable piece discards the numbers read so far, so callers never get part of a
      // list.
      return std::nullopt;
    }
    numbers.push_back(number);
    start = end + 1;
  }
  return numbers;
}

}  // namespace racer::core
