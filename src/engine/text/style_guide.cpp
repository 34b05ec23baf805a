#include "engine/text/style_guide.h"

#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace racer::engine {
namespace {

template <class Map>
auto FindIn(const Map& map, std::string_view name) {
  const auto found = map.find(name);
  return found == map.end() ? nullptr : &found->second;
}

}  // namespace

BOOST_DESCRIBE_STRUCT(StyleGuide::Face, (), (top, bottom, edge, label, outline))
BOOST_DESCRIBE_STRUCT(StyleGuide::Type, (), (size, weight, outline))
BOOST_DESCRIBE_STRUCT(StyleGuide, (), (face, color, signal, type))

const StyleGuide& StyleGuide::Get() {
  static const StyleGuide guide = [] {
    const auto file = FindAssetFile("look/tokens.json");
    StyleGuide read;
    ReadJson(file ? ReadFile(*file).value_or("") : "", read, "look/tokens.json");
    return read;
  }();
  return guide;
}

const StyleGuide::Face* StyleGuide::FindFace(std::string_view name) const {
  return FindIn(face, name);
}
const StyleGuide::Type* StyleGuide::FindType(std::string_view name) const {
  return FindIn(type, name);
}
const Color* StyleGuide::FindColor(std::string_view name) const {
  const Color* found = FindIn(color, name);
  return found ? found : FindIn(signal, name);
}

}  // namespace racer::engine
