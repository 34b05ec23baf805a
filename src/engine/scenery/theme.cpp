/*
 * Collects the themes from the theme.json files and finds them by name or id. Both FindTheme
 * overloads search the list of GetThemes in order, so the first match wins if a name or id occurs
 * twice.
 */
#include "engine/scenery/theme.h"

#include "engine/base/failure.h"
#include "engine/data/asset_files.h"
#include "engine/data/authored.h"
#include "engine/data/read_asset.h"
#include "engine/model/model_asset.h"

namespace racer::engine {
namespace {

void CheckModel(const std::string& name) {
  // While no models are known at all, a missing name proves nothing and is accepted.
  if (!FindModel(name) && !GetModels().empty()) throw UnknownName("there is no model", name);
}

void CheckModels(const Theme& theme) {
  if (theme.edge) CheckModel(theme.edge->model);
  for (const Theme::Piece& piece : theme.kit) CheckModel(piece.model);
}

}  // namespace

const std::vector<Theme>& GetThemes() {
  static Authored<std::vector<Theme>> themes(+[] {
    std::vector<Theme> read;
    for (const std::string& file : ListAssetFiles("art/props/scenery/", "/theme.json")) {
      Theme theme;
      // A file that cannot be read is skipped, and the others still load.
      if (!ReadAsset(file, theme)) continue;
      Guard("theme", [&] { RunWithAssetErrors(file, [&] { CheckModels(theme); }); });
      read.push_back(std::move(theme));
    }
    return read;
  });
  return themes.Get();
}

static const Theme* Find(const auto& isWanted) {
  const auto& themes = GetThemes();
  const auto found = std::ranges::find_if(themes, isWanted);
  // Points into the list itself, so it must not be used after the list is replaced.
  return found == themes.end() ? nullptr : &*found;
}

const Theme* FindTheme(std::string_view name) {
  return Find([&](const Theme& theme) { return theme.theme == name; });
}
const Theme* FindTheme(int id) {
  return Find([&](const Theme& theme) { return theme.id == id; });
}

}  // namespace racer::engine
