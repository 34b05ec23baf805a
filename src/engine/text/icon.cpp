/*
 * Turns icon names into sprites and shows them in the user interface. LoadIcon is registered for
 * Sprite assets and chooses between the chip, a portrait and a picture in the glyph atlas. An Icon
 * holds just its name until layout or drawing asks for the sprite; SetIcon drops the sprite, so
 * that the next request looks up the new name.
 */
#include "engine/text/icon.h"

#include "engine/data/assets.h"
#include "engine/data/templates.h"
#include "engine/model/portraits.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/icon_picture.h"
#include "engine/text/shaping.h"

namespace racer::engine {
namespace {

GlyphPicture FindPicture(const IconLook& look) {
  GlyphAtlas& atlas = GlyphAtlas::Instance();
  // Faces and fills are drawn here. Other looks are shaped as text, of which the first glyph alone
  // is shown.
  if (!look.face.empty() || look.fill) return atlas.Add(DrawIcon(look));
  std::vector<ShapedGlyph> glyphs;
  ShapeText(look.text, FontWeight::Bold, glyphs);
  return glyphs.empty() ? GlyphPicture() : atlas.Find(*glyphs.front().font, glyphs.front().glyph);
}

// The background of names in the 3D world: a white disc. A sliced image stretches it into a bar
// with round ends. ChipHeight is the bar's height in world units.
constexpr std::string_view ChipName = "chip";
constexpr float ChipHeight = 0.54f;

Sprite* MakeChip() {
  const GlyphPicture disc = GlyphAtlas::Instance().Add(DrawDisc());
  const float side = disc.pixels.width;
  // A disc 160 pixels wide gets about 296 pixels per world unit and borders of 80 pixels, which
  // meet in the middle.
  return new Sprite(disc.texture, disc.pixels, {0.5f, 0.5f}, side / ChipHeight, Vector4(side / 2));
}

Sprite* LoadIcon(std::string_view name) {
  if (name == ChipName) return MakeChip();
  if (name.starts_with(PortraitPrefix)) return CreatePortrait(name.substr(PortraitPrefix.size()));
  const IconLook* look = FindIconLook(name);
  if (!look) return nullptr;
  if (!look->portrait.empty()) {
    // Icons of the same model share its portrait.
    Sprite* portrait = FindAsset<Sprite>(std::string(PortraitPrefix) + look->portrait);
    if (portrait) return portrait;
  }
  // Also reached if the portrait was not found, so that the look's other parts replace it.
  const GlyphPicture picture = FindPicture(*look);
  return picture.texture ? new Sprite(picture.texture, picture.pixels) : nullptr;
}

// An empty name is no error, and names with the portrait prefix pass unchecked.
std::string FindTemplateError(const Icon& icon) {
  const std::string& name = icon.GetIcon();
  return name.empty() || FindIconLook(name) ? "" : "no icon \"" + name + "\"";
}

RACER_ASSET(Sprite, &LoadIcon);
RACER_COMPONENT(Icon);
RACER_TEMPLATE_CHECK(Icon, &FindTemplateError);

}  // namespace

void Icon::SetIcon(std::string_view value) {
  if (name == value) return;
  name = value;
  sprite = nullptr;
  RedrawAndLayout();
}

const Ref<Sprite>& Icon::FindSprite() const {
  if (!sprite && !name.empty()) sprite = FindAsset<Sprite>(name);
  return sprite;
}

WantedSize Icon::GetWantedSize(Axis axis) const {
  if (!FindSprite()) return {};
  const Vector2 size = sprite->GetNativeSize();
  return {.preferred = axis == Axis::Horizontal ? size.x : size.y};
}

void Icon::Draw(GraphicMesh& mesh) {
  if (!FindSprite()) return;
  const Rect area = GetRect().GetLocalRect();
  const Vector2 size = sprite->GetNativeSize();
  // One factor for both axes keeps the proportions. A sprite of 100 by 100 in a rectangle of 400
  // by 300 gets min(4, 3, 1.76), so it is 176 wide.
  const float scale = std::min({area.width / size.x, area.height / size.y, LargestWidth / size.x});
  const Vector2 corner = area.Center() - size * scale * 0.5f;
  mesh.AddPicture({corner.x, corner.y, size.x * scale, size.y * scale}, sprite->GetCoordinates(),
                  mesh.UseTexture(sprite->GetTexture()), GetColor());
}

}  // namespace racer::engine
