/*
 * Loads the style guide on first use and looks up its values by name. Most lookups search a single
 * map and return null for an unknown name. FindTones is the broad one: it tries each kind of value
 * in a fixed order and turns the first match into a top, bottom and edge color, so an earlier kind
 * hides a later one of the same name.
 */
#include "engine/text/style_guide.h"

#include "engine/base/find_value.h"
#include "engine/data/authored.h"
#include "engine/data/read_asset.h"

namespace racer::engine {
namespace {

// Finds names such as "sun.edge".
std::optional<StyleGuide::Tones> FindTonePart(const StyleGuide& guide, std::string_view name) {
  const std::size_t dot = name.find('.');
  // Calls back into FindTones with the part before the first dot. That has no dot itself, so the
  // recursion ends after one level.
  const auto whole = dot == name.npos ? std::nullopt : guide.FindTones(name.substr(0, dot));
  if (!whole) return std::nullopt;
  const std::string_view part = name.substr(dot + 1);
  const StyleGuide::Face* parent = guide.FindFace(name.substr(0, dot));
  std::optional<Color> found;
  if (part == "top") found = whole->top;
  if (part == "bottom") found = whole->bottom;
  if (part == "edge") found = whole->edge;
  if (part == "label" && parent) found = parent->label;
  // A face without an outline color answers with its label color, while a missing edge leaves
  // `found` empty and the whole name unknown.
  if (part == "outline" && parent) found = parent->outline.value_or(parent->label);
  return found ? std::optional(StyleGuide::Tones{*found, *found, std::nullopt}) : std::nullopt;
}

}  // namespace

// Boost.Describe only knows the members listed here, so a new member must be added to its list to
// be visible to code that walks them.
BOOST_DESCRIBE_STRUCT(StyleGuide::Face, (), (top, bottom, edge, label, outline))
BOOST_DESCRIBE_STRUCT(StyleGuide::Type, (), (size, weight, outline))
BOOST_DESCRIBE_STRUCT(StyleGuide::Rarity, (), (name, top, bottom, frame))
BOOST_DESCRIBE_STRUCT(StyleGuide::Shadow, (), (y, blur, color))
BOOST_DESCRIBE_STRUCT(StyleGuide::Surface, (),
                      (face, fill, edge, lipColor, shadow, radius, border, lip))
BOOST_DESCRIBE_STRUCT(StyleGuide, (),
                      (face, color, signal, glass, backdrop, rarity, elevation, surface, type))

const StyleGuide& StyleGuide::Get() {
  static Authored<StyleGuide> guide(
      +[] { return ParseAsset<StyleGuide>("look/tokens.json", UnknownMembers::Some); });
  return guide.Get();
}

const StyleGuide::Face* StyleGuide::FindFace(std::string_view name) const {
  return FindValue(face, name);
}
const StyleGuide::Type* StyleGuide::FindType(std::string_view name) const {
  return FindValue(type, name);
}
const Color* StyleGuide::FindColor(std::string_view name) const {
  // If a name is in several maps, the first one in this order wins.
  for (const auto* colors : {&color, &signal, &glass}) {
    if (const Color* found = FindValue(*colors, name)) return found;
  }
  return nullptr;
}
const StyleGuide::Surface* StyleGuide::FindSurface(std::string_view name) const {
  return FindValue(surface, name);
}
const StyleGuide::Shadow* StyleGuide::FindShadow(std::string_view name) const {
  return FindValue(elevation, name);
}

std::optional<StyleGuide::Tones> StyleGuide::FindTones(std::string_view name) const {
  if (Color parsed; ParseText(name, parsed)) return Tones{parsed, parsed, std::nullopt};
  if (const Color* found = FindColor(name)) return Tones{*found, *found, std::nullopt};
  if (const Face* found = FindFace(name)) return Tones{found->top, found->bottom, found->edge};
  // Only a backdrop of exactly two colors can become a top and a bottom; with any other number the
  // search goes on.
  if (const auto* found = FindValue(backdrop, name); found && found->size() == 2) {
    return Tones{found->front(), found->back(), std::nullopt};
  }
  for (const auto& [number, found] : rarity) {
    // A rarity is found by its key or by its name, and its frame serves as the edge color.
    if (number == name || found.name == name) return Tones{found.top, found.bottom, found.frame};
  }
  return FindTonePart(*this, name);
}

}  // namespace racer::engine
