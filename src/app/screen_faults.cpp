/*
 * Searches a screen for visible mistakes, such as keys instead of texts, cut lines and missing
 * pictures, and reports each with the path of its object. FindScreenFaults first collects all
 * visible texts, icons and images, including those without a fault, because they are needed to
 * decide whether an empty element is covered by other content. Only then does it build the report.
 * World texts are checked separately, and only for cut lines.
 */
#include "app/screen_faults.h"

#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/text/text_input.h"
#include "engine/text/world_text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::app {

using namespace engine;

namespace {

// Also marks an element as empty: IsReplaced and FindScreenFaults compare faults with this text,
// so no other kind of fault may use it.
constexpr const char* Nothing = "nothing is written or shown here";

// Whether the text looks like a key, such as "label_shop".
bool IsKey(std::string_view text) {
  const auto isPart = [](char c) { return std::islower(c) || std::isdigit(c) || c == '_'; };
  // The underscore is required, so that an ordinary word such as "shop" is not taken for a key. A
  // capital letter or a space also rules a key out.
  return text.find('_') != std::string_view::npos && std::ranges::all_of(text, isPart);
}

// Whether the text may be empty, because it belongs to an input field or a progress bar.
bool MayBeEmpty(const Text& text) {
  return text.GetComponentInParent<TextInput>() || text.GetComponentInParent<ui::WrappedSlider>();
}

bool IsCut(const StyledText& text) {
  const auto& lines = text.GetLayout().GetLines();
  return std::ranges::any_of(lines, [](const TextLine& line) { return line.isCut; });
}

bool LacksGlyphs(const Text& text) {
  const auto& glyphs = text.GetLayout().GetGlyphs();
  // Glyph 0 is the one that fonts reserve for characters they do not have.
  return std::ranges::any_of(glyphs, [](const TextGlyph& g) { return g.glyph == 0; });
}

// Returns only the first fault that applies, or an empty string. A key that is also cut is
// reported as a key, since its missing translation is the cause to look at first.
std::string FindFault(const Text& text) {
  const std::string& words = text.GetText();
  if (words.empty()) return MayBeEmpty(text) ? "" : Nothing;
  if (IsKey(words)) return fmt::format("\"{}\" is the key of a text", words);
  if (IsCut(text)) return fmt::format("\"{}\" has no room", words);
  if (LacksGlyphs(text)) return fmt::format("\"{}\" has letters that no font has", words);
  return {};
}

std::string FindFault(const Icon& icon) {
  const std::string& name = icon.GetIcon();
  if (name.empty()) return Nothing;
  return FindIconLook(name) ? "" : fmt::format("there is no icon \"{}\"", name);
}

std::string FindFault(const Image& image) {
  // Recognizes the placeholder for a missing image by its size, a single pixel.
  const Ref<Sprite>& sprite = image.GetSprite();
  if (sprite) return sprite->GetNativeSize() == Vector2(1) ? "the picture is missing" : "";
  // Without a sprite, the image is a plain box. Only the default color counts as a fault, because
  // a box with a color of its own can be a background.
  return image.GetColor() == Color() ? "the image is a white box" : "";
}

std::string GetPlace(const SceneObject& object, const SceneObject& screen) {
  std::string place = object.GetName();
  // Puts each parent in front and stops below the screen, which gives paths such as
  // "panel/button/label".
  for (const SceneObject* at = object.GetParent(); at && at != &screen; at = at->GetParent()) {
    place = at->GetName() + "/" + place;
  }
  return place;
}

// Whether the player can see the element. An animation may have faded it out or scaled it to zero.
bool IsVisible(const Graphic& graphic) {
  if (!graphic.IsActiveAndEnabled() || graphic.GetAlpha() <= 0) return false;
  // Starts at the element itself and climbs to the root, because one faded or shrunken parent
  // hides everything below it.
  for (const SceneObject* at = &graphic.GetObject(); at; at = at->GetParent()) {
    const CanvasGroup* group = at->GetComponent<CanvasGroup>();
    if (group && group->GetAlpha() <= 0) return false;
    if (at->GetTransform().GetLocalScale().x == 0) return false;
  }
  return true;
}

// An empty fault means that the element is fine. The pointer belongs to the scene, so the objects
// must outlive the list.
struct Found {
  const Graphic* graphic;
  std::string fault;
};

// The type selects the matching FindFault. Hidden elements are left out entirely, so they cannot
// count as cover for an empty one either.
template <class T>
void AddAll(const SceneObject& screen, std::vector<Found>& found) {
  for (const T* graphic : screen.GetComponentsInChildren<T>()) {
    if (IsVisible(*graphic)) found.push_back({graphic, FindFault(*graphic)});
  }
}

// Compares two opposite corners of each element in world space, which suits boxes that are not
// rotated. Boxes that only touch do not overlap: for 0 to 10 and 10 to 20, 10 < 10 is false.
bool Overlap(const Graphic& one, const Graphic& other) {
  const auto getCorners = [](const RectTransform& rect) {
    const Rect area = rect.GetLocalRect();
    return std::pair(rect.ToWorld({area.x, area.y, 0}),
                     rect.ToWorld({area.x + area.width, area.y + area.height, 0}));
  };
  const auto [min, max] = getCorners(one.GetRect());
  const auto [otherMin, otherMax] = getCorners(other.GetRect());
  return min.x < otherMax.x && otherMin.x < max.x && min.y < otherMax.y && otherMin.y < max.y;
}

// Whether other content covers the empty element. This is not a fault, because screens may replace
// parts of a kit template.
bool IsReplaced(const Found& empty, const std::vector<Found>& all) {
  // The test for Nothing also keeps the element from covering itself, and two empty elements from
  // excusing each other. Content with another fault, such as a cut text, still counts as cover.
  return std::ranges::any_of(all, [&](const Found& other) {
    return other.fault != Nothing && Overlap(*empty.graphic, *other.graphic);
  });
}

}  // namespace

std::vector<std::string> FindScreenFaults(const SceneObject& screen) {
  std::vector<Found> all;
  AddAll<Text>(screen, all);
  AddAll<Icon>(screen, all);
  AddAll<Image>(screen, all);
  std::vector<std::string> faults;
  // Needs the complete list, because an image collected last may cover a text collected first.
  for (const Found& found : all) {
    if (found.fault.empty() || (found.fault == Nothing && IsReplaced(found, all))) continue;
    faults.push_back(GetPlace(found.graphic->GetObject(), screen) + ": " + found.fault);
  }
  // World texts are not in the list above, so they neither cover empty elements nor are excused by
  // others.
  for (const WorldText* text : screen.GetComponentsInChildren<WorldText>()) {
    if (!text->IsActiveAndEnabled() || !IsCut(*text)) continue;
    faults.push_back(fmt::format("{}: \"{}\" has no room", GetPlace(text->GetObject(), screen),
                                 text->GetText()));
  }
  return faults;
}

// Uses the same visibility test and paths as the search for faults, so that the two lists can be
// compared.
std::vector<std::string> GetVisibleTexts(const SceneObject& screen) {
  std::vector<std::string> words;
  for (const Text* text : screen.GetComponentsInChildren<Text>()) {
    if (!IsVisible(*text) || text->GetText().empty()) continue;
    words.push_back(GetPlace(text->GetObject(), screen) + ": " + text->GetText());
  }
  return words;
}

}  // namespace racer::app
