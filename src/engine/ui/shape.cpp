/*
 * Turns the attributes of a shape into a look and paints it in layers. Resolve merges the style
 * with the shape's own attributes, GetLook keeps the result until a setter clears it, and Draw
 * applies the size and tint. The look holds fractions rather than units, so it stays valid when
 * the rectangle is resized. FindTemplateError runs the same Resolve, so checking and drawing
 * accept the same names.
 */
#include "engine/ui/shape.h"

#include "engine/base/log.h"
#include "engine/data/split_words.h"
#include "engine/data/templates.h"
#include "engine/data/text_form.h"

namespace racer::engine {

RACER_COMPONENT(Shape);
RACER_COMPONENT(LaneLines);
RACER_TEMPLATE_CHECK(Shape, [](const Shape& shape) { return shape.FindTemplateError(); });

namespace {

constexpr float FaceBorder = 4;

void Report(std::string* problem, std::string_view what, std::string_view name) {
  // Keeps the first problem only. Callers that pass null get the fallback values without a
  // message.
  if (problem && problem->empty()) *problem = fmt::format("no {} \"{}\"", what, name);
}

// The first name sets both ends of the gradient. A second name replaces the lower end.
std::optional<StyleGuide::Tones> FindFill(std::string_view text, std::string* problem) {
  std::optional<StyleGuide::Tones> fill;
  for (const std::string_view word : SplitWords(text)) {
    const auto tones = StyleGuide::Get().FindTones(word);
    if (!tones) {
      Report(problem, "colour", word);
    } else if (fill) {
      fill->bottom = tones->bottom;
    } else {
      fill = tones;
    }
  }
  return fill;
}

std::optional<StyleGuide::Shadow> FindShadow(std::string_view text, std::string* problem) {
  // "none" removes the shadow that the style would give, while an empty attribute never gets here
  // unless the style has no shadow either.
  if (text.empty() || text == "none") return std::nullopt;
  if (const auto* found = StyleGuide::Get().FindShadow(text)) return *found;
  const auto words = SplitWords(text);
  StyleGuide::Shadow own;
  if (words.size() == 3 && ParseText(words[0], own.y) && ParseText(words[1], own.blur) &&
      ParseText(words[2], own.color)) {
    return own;
  }
  Report(problem, "shadow", text);
  return std::nullopt;
}

Color operator*(const Color& a, const Color& b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

// Values below 1 are fractions of the height.
float ToUnits(float value, float height) { return value < 1 ? value * height : value; }

Rect Inset(const Rect& area, float border, float lip) {
  // The lip is taken from the bottom only. A height of 100 with a border of 4 and a lip of 10
  // leaves 82, starting 14 above the lower edge.
  return {area.x + border, area.y + border + lip, area.width - 2 * border,
          area.height - 2 * border - lip};
}

}  // namespace

// Takes each value from the shape's own attribute first, then from the surface, then from the face
// or a default.
Shape::Look Shape::Resolve(std::string* problem) const {
  StyleGuide::Surface surface;
  std::string_view face;
  for (const std::string_view word : SplitWords(style)) {
    if (const auto* found = StyleGuide::Get().FindSurface(word)) {
      // A name that is both a surface and a color counts as a surface. Of several surfaces, the
      // last one wins, but their order relative to the face does not matter.
      surface = *found;
    } else if (StyleGuide::Get().FindTones(word)) {
      face = word;
    } else {
      Report(problem, "style", word);
    }
  }
  // The colors of a face replace those of the surface, except for a white edge.
  if (face.empty()) {
    face = surface.face;
  } else {
    // FindFill returns nothing for an empty name, which lets the tones of the face take over
    // below.
    surface.fill = surface.lipColor = "";
    if (surface.edge != "white") surface.edge = "";
  }

  Look result;
  const auto faceTones = FindFill(face, problem);
  const auto ownFill = FindFill(fill.empty() ? surface.fill : fill, problem);
  const auto ownEdge = FindFill(edge.empty() ? surface.edge : edge, problem);
  const auto ownLip = FindFill(lipColor.empty() ? surface.lipColor : lipColor, problem);
  result.fill = ownFill ? ownFill : faceTones;
  const std::optional<Color> faceEdge = faceTones ? faceTones->edge : std::nullopt;
  result.edge = ownEdge ? ownEdge->top : faceEdge;
  // Without a lip color of its own, the lip takes the edge of the face, and only then the edge of
  // the shape.
  result.lipColor = ownLip ? ownLip->top : faceEdge.value_or(result.edge.value_or(Color()));
  result.shadow = FindShadow(shadow.empty() ? surface.shadow : shadow, problem);
  result.radius = radius.x < 0 ? surface.radius : radius;
  // 0 is a valid setting that removes the border, so only negative values fall through to the
  // style and then to the default.
  result.border = border >= 0 ? border : surface.border >= 0 ? surface.border : FaceBorder;
  // Draw insets the face by the border, so a border without a color would leave an empty gap.
  if (!result.edge) result.border = 0;
  result.lip = lip >= 0 ? lip : surface.lip;
  return result;
}

std::string Shape::FindTemplateError() const {
  std::string problem;
  Resolve(&problem);
  return problem;
}

const Shape::Look& Shape::GetLook() const {
  if (look) return *look;
  std::string mistake;
  look = Resolve(&mistake);
  // Logged when the look is resolved, not on each redraw, because the look is kept.
  if (!mistake.empty()) LogError(fmt::format("{}: {}", GetName(), mistake));
  return *look;
}

void Shape::Draw(GraphicMesh& mesh) {
  const Look& surface = GetLook();
  const Color& tint = GetColor();
  const Rect area = GetRect().GetLocalRect();
  // At a height of 120, a border of 0.05 becomes 6 units, while 4 stays 4. Exactly 1 means one
  // unit, not the full height.
  const float thickness = ToUnits(surface.border, area.height);
  const float lipHeight = ToUnits(surface.lip, area.height);
  Vector4 round = surface.radius;
  for (int i = 0; i < 4; ++i) round[i] = ToUnits(round[i], area.height);
  // Keeps the inner corners concentric with the outer ones: a radius of 36 inside a border of 4
  // becomes 32.
  const Vector4 inner = glm::max(round - thickness, Vector4(0));

  // The order from here on is shadow, edge, lip, face, each partly covering the one before.
  if (surface.shadow) {
    mesh.AddShadow(area, round, surface.shadow->y, surface.shadow->blur,
                   surface.shadow->color * tint);
  }
  // Without a fill only the outline is drawn, and the lip is ignored.
  if (!surface.fill) {
    if (surface.edge) {
      mesh.AddBox(area, round, *surface.edge * tint, *surface.edge * tint, thickness);
    }
    return;
  }
  // A lip in the color of the edge is drawn as part of the edge. If there is no edge, the
  // comparison is true and the lip is drawn by itself.
  const bool hasOwnLip = lipHeight > 0 && surface.lipColor != surface.edge;
  if (surface.edge && thickness + lipHeight > 0) {
    mesh.AddEdge(area, round, *surface.edge * tint, thickness, hasOwnLip ? 0 : lipHeight);
  }
  if (hasOwnLip) {
    mesh.AddEdge(Inset(area, thickness, 0), inner, surface.lipColor * tint, 0, lipHeight);
  }
  mesh.AddBox(Inset(area, thickness, lipHeight), inner, surface.fill->top * tint,
              surface.fill->bottom * tint);
}

LaneLines::LaneLines() {
  SetColor({1, 1, 1, 0.16f});
  // Lets touches through to the elements behind the lines.
  catchesTouches = false;
}

void LaneLines::Draw(GraphicMesh& mesh) {
  Rect area = GetRect().GetLocalRect();
  for (int i = 0; i < count; ++i) {
    mesh.AddBox(area, area.height, GetColor(), GetColor(), width);
    // Each outline lies one step inside the last. With the default step of 84, the fifth is inset
    // by 336 on every side.
    area = Inset(area, step, 0);
  }
}

}  // namespace racer::engine
