/*
 * Finds what an icon shows by its name. AllIcons merges the entries of two asset files into one
 * table, with ReadLook converting each entry. FindIconLook sends names with the portrait prefix to
 * a map that grows on demand, and looks up others in the table under ever shorter names.
 */
#include "engine/text/icons.h"

#include <boost/json.hpp>

#include "engine/base/find_value.h"
#include "engine/data/asset_json.h"
#include "engine/data/authored.h"
#include "engine/data/read_asset.h"
#include "engine/data/text_form.h"
#include "engine/text/style_guide.h"

namespace racer::engine {
namespace {

using Icons = std::unordered_map<std::string, IconLook>;

// The character that requests the emoji form of a glyph. Removed, because all these glyphs have
// that form anyway.
constexpr std::string_view EmojiForm = "\uFE0F";

// A plain string is the text itself; an object can combine several properties. Unknown properties,
// unknown faces and invalid colors throw, so mistakes surface when the file is read.
IconLook ReadLook(const boost::json::value& value) {
  IconLook look;
  if (const boost::json::string* glyph = value.if_string()) {
    look.text = *glyph;
    const std::size_t form = look.text.find(EmojiForm);
    if (form != look.text.npos) look.text.erase(form, EmojiForm.size());
    return look;
  }
  for (const auto& [part, written] : value.as_object()) {
    const std::string text(written.as_string());
    if (part == "text") {
      look.text = text;
    } else if (part == "portrait") {
      look.portrait = text;
    } else if (part == "face") {
      look.face = text;
      if (!StyleGuide::Get().FindTones(text)) throw UnknownName("there is no face", text);
    } else if (part != "fill") {
      // After this check the part can only be "fill", so the last condition parses the color
      // straight into the look.
      throw UnknownName("unknown property of an icon", std::string(part));
    } else if (!ParseText(text, look.fill.emplace())) {
      throw UnknownName("not a valid Color", text);
    }
  }
  return look;
}

const boost::json::value& GetPart(const boost::json::value& file, const char* name) {
  const auto* part = file.as_object().if_contains(name);
  if (!part) throw UnknownName("a part is missing", name);
  return *part;
}

// The first entry of a name wins, because emplace does not overwrite. With the prefix "skill/",
// the entry "12" becomes "skill/12".
void AddIcons(Icons& icons, const boost::json::value& table, const std::string& prefix = "") {
  for (const auto& [name, value] : table.as_object()) {
    icons.emplace(prefix + std::string(name), ReadLook(value));
  }
}

const Icons& AllIcons() {
  static Authored<Icons> icons(+[] {
    Icons all;
    RunWithAssetErrors("icons.json", [&] {
      const boost::json::value game = ParseAsset("icons.json");
      AddIcons(all, GetPart(game, "assets"));
      for (const auto& [list, entries] : GetPart(game, "lists").as_object()) {
        AddIcons(all, entries, std::string(list) + "/");
      }
    });
    // Read second, so a name that is in both files keeps its look from icons.json.
    RunWithAssetErrors("look/tokens.json", [&] {
      const boost::json::value look = ParseAsset("look/tokens.json");
      AddIcons(all, GetPart(look, "icon"));
      AddIcons(all, GetPart(look, "species"));
    });
    return all;
  });
  return icons.Get();
}

// Returns the icon of a portrait. Does not check the name, because no file lists dressed athletes.
const IconLook& FindPortrait(std::string_view name) {
  // A map does not move its entries, so the returned references stay valid as names are added.
  static std::map<std::string, IconLook, std::less<>> portraits;
  if (const auto* const known = FindValue(portraits, name)) return *known;
  return portraits.emplace(name, IconLook{.portrait = std::string(name)}).first->second;
}

// Removes "_large" or "_<number>" from the end. Returns an empty name if there is neither.
std::string_view GetPlainName(std::string_view name) {
  // "fox_large" gives "fox" and "icon_item_201" gives "icon_item", but "icon_item" gives an empty
  // name, which ends the loop in FindIconLook.
  const std::size_t end = name.rfind('_');
  if (end == name.npos) return {};
  const std::string_view suffix = name.substr(end + 1);
  int size = 0;
  return suffix == "large" || ParseText(suffix, size) ? name.substr(0, end) : std::string_view();
}

}  // namespace

const IconLook* FindIconLook(std::string_view name) {
  if (name.starts_with(PortraitPrefix)) return &FindPortrait(name.substr(PortraitPrefix.size()));
  // The full name comes first, so "icon_item_201" can have its own entry although its end looks
  // like a size.
  for (; !name.empty(); name = GetPlainName(name)) {
    const Icons& icons = AllIcons();
    if (const auto* const found = FindValue(icons, std::string(name))) return found;
  }
  return nullptr;
}

}  // namespace racer::engine
