#include "engine/text/icons.h"

#include <boost/json.hpp>

#include "engine/data/asset_json.h"
#include "engine/data/text_form.h"

namespace racer::engine {
namespace {

using Icons = std::unordered_map<std::string, IconLook>;

// Says "as a colour picture", which all these glyphs are anyway.
constexpr std::string_view EmojiForm = "\uFE0F";

IconLook ReadLook(const boost::json::value& value) {
  IconLook look;
  if (const boost::json::string* glyph = value.if_string()) {
    look.text = *glyph;
    const std::size_t form = look.text.find(EmojiForm);
    if (form != look.text.npos) look.text.erase(form, EmojiForm.size());
    return look;
  }
  const boost::json::object& parts = value.as_object();
  if (const auto* text = parts.if_contains("text")) look.text = text->as_string();
  if (const auto* face = parts.if_contains("face")) look.face = face->as_string();
  if (const auto* fill = parts.if_contains("fill")) {
    ParseText(std::string_view(fill->as_string()), look.fill.emplace());
  }
  return look;
}

void AddIcons(Icons& icons, const boost::json::value& table, const std::string& prefix = "") {
  for (const auto& [name, value] : table.as_object()) {
    icons.emplace(prefix + std::string(name), ReadLook(value));
  }
}

const Icons& AllIcons() {
  static const Icons icons = [] {
    Icons all;
    const boost::json::value game = ParseAsset("icons.json");
    AddIcons(all, game.at("assets"));
    for (const auto& [list, entries] : game.at("lists").as_object()) {
      AddIcons(all, entries, std::string(list) + "/");
    }
    const boost::json::value look = ParseAsset("look/tokens.json");
    AddIcons(all, look.at("icon"));
    AddIcons(all, look.at("species"));
    return all;
  }();
  return icons;
}

// Without "_large" or "_<number>" at the end; empty when there is neither.
std::string_view GetPlainName(std::string_view name) {
  const std::size_t end = name.rfind('_');
  if (end == name.npos) return {};
  const std::string_view suffix = name.substr(end + 1);
  int size = 0;
  return suffix == "large" || ParseText(suffix, size) ? name.substr(0, end) : std::string_view();
}

}  // namespace

const IconLook* FindIconLook(std::string_view name) {
  for (; !name.empty(); name = GetPlainName(name)) {
    const auto found = AllIcons().find(std::string(name));
    if (found != AllIcons().end()) return &found->second;
  }
  return nullptr;
}

}  // namespace racer::engine
