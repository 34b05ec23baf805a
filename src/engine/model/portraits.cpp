#include "engine/model/portraits.h"

#include <boost/algorithm/string/split.hpp>

#include "engine/base/failure.h"
#include "engine/data/assets.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/model/athlete.h"
#include "engine/model/model.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"

namespace racer::engine {
namespace {

// Sizes in pixels. The margin keeps portraits from bleeding into each other when they are drawn
// small.
constexpr int Side = 160, Margin = 4, Room = Side + 2 * Margin, PageSize = 1024;
constexpr int PerRow = PageSize / Room, PerPage = PerRow * PerRow;
// The number of portraits that are kept, which takes up 45 MB. Beyond it, new portraits replace
// portraits that no icon shows.
constexpr std::size_t MostPortraits = 8 * PerPage;
constexpr double FrameSeconds = 0.004;  // no further portrait is drawn in a frame after this time

constexpr int Layer = 28;  // object layer with nothing but the model that is being drawn

struct Look {
  std::string model, skin;
  std::vector<std::string> wears;
  float tilt = 0;  // of a prop, in degrees
};

Look ReadLook(std::string_view name) {
  std::vector<std::string> parts;
  boost::split(parts, name, [](char c) { return c == '/'; });
  parts.resize(3);
  Look look{parts[0], parts[1], {}};
  ParseText(parts[1], look.tilt);
  if (!parts[2].empty()) boost::split(look.wears, parts[2], [](char c) { return c == ','; });
  return look;
}

// Puts on a fashion item. Removes what the skin has on the same part of the body.
void Wear(Athlete& athlete, const std::string& item) {
  const ModelEntry* entry = FindModel(item);
  const Transform* part = entry ? athlete.FindJoint(entry->bone) : nullptr;
  if (!part) return;
  for (const Model* worn : part->GetObject().GetComponentsInChildren<Model>()) {
    Destroy(&worn->GetObject());
  }
  athlete.Wear(item);
}

// Shows an athlete with a large head, short ears, and no legs or tail, so that its face is readable
// at 40 pixels. Its clothes are still visible.
void ShowAthlete(const Look& look, SceneObject& stage) {
  auto& athlete = stage.AddComponent<Athlete>();
  athlete.Show(look.model, look.skin);
  athlete.ShowDetail(AthleteDetail::Fine);
  for (const std::string& item : look.wears) Wear(athlete, item);
  const auto scale = [&](const char* joint, float size) {
    if (Transform* part = athlete.FindJoint(joint)) part->SetLocalScale(size);
  };
  scale("head", 1.7f);
  for (const char* ear : {"left_Ear", "right_Ear"}) scale(ear, 0.8f);
  for (const char* hidden : {"left_UpLeg", "right_UpLeg", "tail1"}) scale(hidden, 1e-4f);
  stage.GetTransform().SetLocalEuler({0, 12, 0});
}

void ShowProp(const Look& look, SceneObject& stage) {
  stage.AddComponent<Model>().Show(look.model);
  const bool isOnBack = FindModel(look.model)->bone == "Back Point";
  stage.GetTransform().SetLocalEuler({0, isOnBack ? 200 : 20, look.tilt});
}

// Turns and zooms the camera so that the model fills the image.
void FitView(Camera& camera, const SceneObject& model) {
  constexpr float Border = 1.03f;
  const Matrix4 view = camera.GetView();
  Vector2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (const MeshRenderer* part : model.GetComponentsInChildren<MeshRenderer>()) {
    if (!part->mesh || !part->IsEnabled()) continue;
    for (const Vertex& vertex : part->mesh->GetData().vertices) {
      const Matrix4& matrix = part->GetJointMatrix(vertex.joint);
      const Vector3 seen(view * (matrix * Vector4(vertex.position, 1)));
      low = glm::min(low, Vector2(seen) / seen.z);
      high = glm::max(high, Vector2(seen) / seen.z);
    }
  }
  if (low.x > high.x) return;  // nothing is shown
  const Vector2 middle = (low + high) / 2.0f, half = (high - low) / 2.0f;
  Transform& place = camera.GetTransform();
  place.LookAt(place.GetPosition() + place.GetRotation() * Vector3(middle, 1));
  camera.fieldOfView = glm::degrees(2 * std::atan(std::max(half.x, half.y) * Border));
}

void AddLight(SceneObject& booth) {
  SceneObject& sun = SceneObject::Create("sun", &booth);
  sun.SetLayer(Layer);
  sun.GetTransform().SetLocalEuler({48, 200, 0});
  auto& light = sun.AddComponent<Light>();
  light.intensity = 0.85f;
  light.shadowStrength = 0;
  sun.AddComponent<Atmosphere>().lightPower = 0.62f;
}

// Draws the model into the image. `booth` gets the model, its light and the camera.
void DrawModel(const Look& look, SceneObject& booth, RenderTexture& image) {
  AddLight(booth);
  SceneObject& stage = SceneObject::Create("stage", &booth);
  stage.SetLayer(Layer);
  AthleteSpecies::Exists(look.model) ? ShowAthlete(look, stage) : ShowProp(look, stage);
  Camera& camera = SceneObject::Create("camera", &booth).AddComponent<Camera>();
  camera.layers = 1u << Layer;
  camera.background = {0, 0, 0, 0};
  camera.target = &image;
  camera.GetTransform().SetPosition({0, 2, 8});
  camera.GetTransform().LookAt({0, 1, 0});
  FitView(camera, stage);
  DrawNow(camera);
}

// Starts to build the fine meshes of an athlete on a worker thread. Returns whether they exist.
bool Prepare(const Look& look) {
  if (!AthleteSpecies::Exists(look.model)) return true;
  auto* species = FindAsset<AthleteSpecies>(look.model);
  return !species || species->HasMeshes(AthleteDetail::Fine);
}

// Keeps the portraits, many in each texture. Draws them over several frames, so that a list of
// athletes opens without a delay. Skips portraits that nothing shows, such as those of rows that
// have already been scrolled away.
class Portraits : public SystemOf<Portraits> {
 public:
  void OnPhase(Phase) override {
    const double start = Time::Worked();
    for (std::size_t i = 0; i < portraits.size(); ++i) {
      if (!portraits[i].IsDue()) continue;
      if (Prepare(ReadLook(portraits[i].name))) Draw(i);
      if (Time::Worked() - start >= FrameSeconds) return;
    }
  }

  Sprite* Create(std::string_view name) {
    const std::size_t place = FindPlace(), onPage = place % PerPage;
    const Rect part{static_cast<float>(onPage % PerRow * Room + Margin),
                    static_cast<float>(onPage / PerRow * Room + Margin), Side, Side};
    auto* sprite = new Sprite(pages[place / PerPage], part);
    portraits[place] = {std::string(name), sprite, !Engine::Instance().GetHost().HasGraphics()};
    return sprite;
  }

  // Returns false if there was nothing to draw.
  bool DrawMissing() {
    bool hasDrawn = false;
    for (std::size_t i = 0; i < portraits.size(); ++i) {
      if (!portraits[i].IsDue()) continue;
      Draw(i);
      hasDrawn = true;
    }
    return hasDrawn;
  }

 private:
  struct Portrait {
    std::string name;
    Ref<Sprite> sprite;
    bool isDrawn = false;

    bool IsShown() const {
      // The sprite itself, the loaded assets and this record refer to the sprite. A portrait that
      // icons.json names has a further reference: it always counts as shown and is never replaced.
      constexpr std::uint32_t OwnReferences = 3;
      return sprite && sprite->GetControlBlock()->references > OwnReferences;
    }
    bool IsDue() const { return !isDrawn && IsShown(); }
  };

  void Draw(std::size_t place) {
    portraits[place].isDrawn = true;
    const Ref<Sprite> sprite = portraits[place].sprite;
    const Look look = ReadLook(portraits[place].name);
    if (!image) image = &RenderTexture::Create(Side, Side);
    SceneObject& booth = SceneObject::Create("portrait");
    const bool hasWorked = Guard("portrait", [&] { DrawModel(look, booth, *image); });
    Destroy(&booth);
    if (!hasWorked) return;
    const Rect& part = sprite->GetPart();
    sprite->GetTexture()->Copy(*image, static_cast<int>(part.x), static_cast<int>(part.y));
  }

  // Returns a new place. Once there are MostPortraits, returns the place of a portrait that nothing
  // shows, if there is one.
  std::size_t FindPlace() {
    if (portraits.size() >= MostPortraits) {
      for (std::size_t i = 0; i < portraits.size(); ++i) {
        // Continues after the last replaced portrait, so that the newest ones stay the longest.
        lastReplaced = (lastReplaced + 1) % portraits.size();
        const Portrait& oldest = portraits[lastReplaced];
        if (oldest.IsShown()) continue;
        if (oldest.sprite) {
          Clear(*oldest.sprite);
          Destroy(oldest.sprite);
        }
        return lastReplaced;
      }
    }
    if (portraits.size() % PerPage == 0) {
      pages.push_back(&Texture::Create(PageSize, PageSize, PixelFormat::CameraRgba8, {},
                                       TextureFilter::Mipmapped));
    }
    portraits.emplace_back();
    return portraits.size() - 1;
  }

  static void Clear(const Sprite& sprite) {
    const std::vector<std::byte> nothing(4 * Side * Side);
    const Rect& part = sprite.GetPart();
    sprite.GetTexture()->Update(static_cast<int>(part.x), static_cast<int>(part.y), Side, Side,
                                nothing);
  }

  std::vector<Ref<Texture>> pages;
  std::vector<Portrait> portraits;  // by their place on the pages
  std::size_t lastReplaced = MostPortraits - 1;
  Ref<RenderTexture> image;
};
// Runs at the start of the frame. If a screen opens later in the frame, its portraits are drawn in
// the next frames, so that no frame has to do both.
RACER_SYSTEM(Portraits, Phase::Input);

}  // namespace

Sprite* CreatePortrait(std::string_view name) {
  const std::string_view model = name.substr(0, name.find('/'));
  const bool exists = AthleteSpecies::Exists(model) || FindModel(model);
  return exists ? Portraits::Instance().Create(name) : nullptr;
}

bool DrawMissingPortraits() { return Portraits::Instance().DrawMissing(); }

}  // namespace racer::engine
