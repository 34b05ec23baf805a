/*
 * Lays out pictures in a grid of interface elements and lets an engine of its own draw them to a
 * file. The grid is computed first, because the engine's screen is created at exactly the size of
 * the sheet. MakeSheet then sets up a pixel scale, Add fills one cell per picture, and a single
 * frame draws everything before the screen is read.
 */
#include "app/contact_sheet.h"

#include "app/pictures.h"
#include "engine/loop/engine.h"
#include "engine/render/camera.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr float Gap = 24, TitleHeight = 40;  // pixels
constexpr Color Background{0.2f, 0.14f, 0.31f, 1};

void Place(SceneObject& object, Vector2 corner, Vector2 size) {
  // Corners are measured downwards from the top left, but y points up in a rect, hence the minus.
  object.GetRect()->Place(
      fmt::format("top-left {}x{} x={} y={}", size.x, size.y, corner.x, -corner.y));
}

void Add(SceneObject& sheet, const SheetPicture& entry, Vector2 corner, Vector2 size) {
  SceneObject& picture = SceneObject::CreateRect("picture", &sheet);
  Place(picture, corner, size);
  picture.AddComponent<RawImage>().SetTexture(
      &Texture::Create(entry.picture.width, entry.picture.height, PixelFormat::Rgba8,
                       std::as_bytes(std::span(entry.picture.pixels))));
  SceneObject& title = SceneObject::CreateRect("title", &sheet);
  Place(title, corner + Vector2(0, size.y), {size.x, TitleHeight});
  Text& text = title.AddComponent<Text>();
  text.SetFace("white");
  text.SetSize(TitleHeight * 0.5f);
  text.SetText(entry.title);
}

// Creates an empty sheet on which positions and sizes are given in pixels instead of canvas units.
SceneObject& MakeSheet(Vector2 size) {
  Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
  camera.isOrthographic = true;
  camera.background = Background;
  SceneObject& canvas = SceneObject::CreateRect("canvas");
  canvas.AddComponent<Canvas>();
  SceneObject& sheet = SceneObject::CreateRect("sheet", &canvas);
  sheet.GetRect()->SetSize(size);
  // The screen has the proportions of the sheet, so scaling by the width alone makes the height
  // fit too.
  sheet.GetTransform().SetLocalScale(Canvas::GetScreenSize().x / size.x);
  return sheet;
}

}  // namespace

void SaveContactSheet(const std::vector<SheetPicture>& pictures,
                      const std::filesystem::path& file) {
  if (pictures.empty()) throw std::invalid_argument("a contact sheet needs pictures");
  // The first picture sets the cell size for the whole sheet; one of another shape would be
  // stretched.
  const Vector2 size(pictures.front().picture.width / 2, pictures.front().picture.height / 2);
  const Vector2 step = size + Vector2(Gap, Gap + TitleHeight);
  // Chooses the number of columns so that the sheet is about as wide as it is high.
  const float count = static_cast<float>(pictures.size());
  // Ten pictures of 640x360 have a step of 344x244: the root of 10 * 244 / 344 is 2.66, so there
  // are 3 columns and 4 rows, and the sheet measures 1056x1000. The last Gap is the margin at the
  // left and top, as each step already ends with one.
  const float columns = std::ceil(std::sqrt(count * step.y / step.x));
  const Vector2 sheetSize = Vector2(columns, std::ceil(count / columns)) * step + Gap;

  Engine engine(MakePictureHost(sheetSize));
  SceneObject& sheet = MakeSheet(sheetSize);
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    const Vector2 cell(i % static_cast<std::size_t>(columns),
                       i / static_cast<std::size_t>(columns));
    Add(sheet, pictures[i], Gap + cell * step, size);
  }
  // A frame of no duration is enough, since nothing on the sheet moves.
  engine.RunFrame(0);
  SavePng(ReadScreen(), file);
}

}  // namespace racer::app
