#include "engine/ui/world_view.h"

#include "engine/loop/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/mask.h"

namespace racer::engine {

RACER_COMPONENT(WorldView);

namespace {

// Draws before the cameras of the screen, so that they show the image of the same frame.
constexpr float Depth = -1000;

// Places for subjects that belong to a view, far below the game's scenes. GetSpots tells which
// places are taken.
constexpr float FirstSpot = -5000, SpotDistance = 50;

std::vector<bool>& GetSpots() {
  static std::vector<bool> spots;
  return spots;
}

std::size_t TakeSpot() {
  std::vector<bool>& spots = GetSpots();
  const auto free = std::ranges::find(spots, false);
  const std::size_t spot = free - spots.begin();
  if (free == spots.end()) spots.push_back(true);
  spots[spot] = true;
  return spot;
}

struct Area {
  explicit Area(const RectTransform& rect) {
    const Rect local = rect.GetLocalRect();
    for (const float x : {local.x, local.x + local.width}) {
      for (const float y : {local.y, local.y + local.height}) {
        const Vector2 corner(rect.ToWorld({x, y, 0}));
        min = glm::min(min, corner);
        max = glm::max(max, corner);
      }
    }
  }
  bool Meets(const Area& other) const {
    return glm::all(glm::lessThanEqual(min, other.max)) &&
           glm::all(glm::lessThanEqual(other.min, max));
  }
  Vector2 min{std::numeric_limits<float>::max()}, max{std::numeric_limits<float>::lowest()};
};

// Whether the groups, masks and canvases above the rectangle leave any part of it visible.
bool IsVisible(const RectTransform& rect) {
  const Area area(rect);
  for (const SceneObject* at = &rect.GetObject(); at && at->GetRect(); at = at->GetParent()) {
    const auto* const group = at->GetComponent<CanvasGroup>();
    if (group && group->GetAlpha() <= 0) return false;
    const bool cuts = at->GetComponent<Mask>() || at->GetComponent<Canvas>();
    if (cuts && !area.Meets(Area(*at->GetRect()))) return false;
  }
  return true;
}

}  // namespace

void WorldView::OnEnabled() {
  Graphic::OnEnabled();
  camera = &SceneObject::Create(GetName() + " camera").AddComponent<Camera>();
  camera->GetObject().SetIsPersistent(true);
  camera->depth = Depth;
  camera->background = {0, 0, 0, 0};
  spot = TakeSpot();
  OnLateUpdate();
}

void WorldView::OnDisabled() {
  Graphic::OnDisabled();
  if (camera) Destroy(&camera->GetObject());
  Destroy(picture);
  GetSpots()[spot] = false;
}

void WorldView::FitPicture() {
  const float pixelsPerUnit =
      Engine::Instance().GetHost().GetScreenSize().x / Canvas::GetScreenSize().x;
  const Vector2 size = glm::max(glm::round(GetRect().GetSize() * pixelsPerUnit), Vector2(1));
  if (picture && picture->GetSize() == size) return;
  Destroy(picture);
  picture = &RenderTexture::Create(static_cast<int>(size.x), static_cast<int>(size.y));
  Redraw();
}

void WorldView::SeparateSubject() {
  if (!subject->GetObject().IsDescendantOf(GetObject())) return;
  const Vector3 place(0, FirstSpot - SpotDistance * static_cast<float>(spot), 0);
  constexpr float Tolerance = 0.05f;  // so far from the origin, positions are rounded
  if (glm::distance(subject->GetPosition(), place) > Tolerance) subject->SetPosition(place);
}

void WorldView::OnLateUpdate() {
  if (!camera) return;
  FitPicture();
  camera->target = picture;
  camera->fieldOfView = fieldOfView;
  const Vector3 scale = subject ? subject->GetWorldScale() : Vector3(0);
  const bool hasSize = scale.y > 1e-3f;  // zero when a window starts to pop up
  if (hasSize) SeparateSubject();  // even if unseen, because another view might show the subject
  const bool isSeen = hasSize && IsVisible(GetRect());
  camera->layers = isSeen ? layers : 0;
  if (!isSeen) return;
  const Vector3 origin = subject->GetPosition();
  camera->GetTransform().SetPosition(origin + eye * scale);
  camera->GetTransform().LookAt(origin + target * scale);
}

void WorldView::Draw(GraphicMesh& mesh) {
  if (!picture) return;
  mesh.AddPicture(GetRect().GetLocalRect(), {0, 0, 1, 1}, mesh.UseTexture(picture), GetColor());
}

}  // namespace racer::engine
