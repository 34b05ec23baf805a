#include "engine/scenery/theme.h"

#include "engine/model/read_asset.h"

namespace racer::engine {
namespace {

const std::vector<Theme>& GetThemes() {
  static const std::vector<Theme> themes = [] {
    std::vector<Theme> read;
    for (const std::string& file : ListAssetFiles("art/props/scenery/", "/theme.json")) {
      Theme theme;
      if (ReadAsset(file, theme)) read.push_back(std::move(theme));
    }
    return read;
  }();
  return themes;
}

const Theme* Find(const auto& isWanted) {
  const auto& themes = GetThemes();
  const auto found = std::find_if(themes.begin(), themes.end(), isWanted);
  return found == themes.end() ? nullptr : &*found;
}

}  // namespace

const Theme* FindTheme(std::string_view name) {
  return Find([&](const Theme& theme) { return theme.theme == name; });
}
const Theme* FindTheme(int id) {
  return Find([&](const Theme& theme) { return theme.id == id; });
}

}  // namespace racer::engine
