#include "app/suggest_names.h"

#include "engine/data/edit_distance.h"

namespace racer::app {
namespace {

std::string ToLower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  return lower;
}

// Returns how much the name differs from the wanted name. Ignores folders. A name that contains the
// wanted name is nearer than a name with a typo.
std::size_t GetDistance(const std::string& wanted, const std::string& name) {
  const std::string file = ToLower(name.substr(name.rfind('/') + 1));
  return file.find(wanted) != std::string::npos ? 1 : 1 + engine::GetEditDistance(wanted, file);
}

}  // namespace

std::string SuggestNames(const std::string& wanted, const std::vector<std::string>& names) {
  constexpr std::size_t Most = 8;
  const std::string word = ToLower(wanted.substr(wanted.rfind('/') + 1));
  std::vector<std::pair<std::size_t, std::string>> near;
  for (const std::string& name : names) {
    const std::size_t distance = GetDistance(word, name);
    if (distance <= 1 + word.size() / 3) near.emplace_back(distance, name);
  }
  std::ranges::stable_sort(near, [](const auto& a, const auto& b) { return a.first < b.first; });
  if (near.size() > Most) near.resize(Most);
  std::string list;
  for (const auto& [distance, name] : near) list += (list.empty() ? "; near it are " : ", ") + name;
  return list;
}

}  // namespace racer::app
