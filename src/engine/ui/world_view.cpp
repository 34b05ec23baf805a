#include "engine/ui/world_view.h"

#include "engine/loop/engine.h"
#include "engine/ui/canvas.h"

namespace racer::engine {

RACER_COMPONENT(WorldView);

namespace {

// Before the cameras of the screen, so that they show the picture of the same frame.
constexpr float Depth = -1000;

// The places for the views' own subjects, far below the game's scenes; a flag tells which are
// taken.
constexpr float FirstSpot = -5000, SpotDistance = 50;

std::vector<bool>& GetSpots() {
  static std::vector<bool> spots;
  return spots;
}

std::size_t TakeSpot() {
  std::vector<bool>& spots = GetSpots();
  const auto free = std::find(spots.begin(), spots.end(), false);
  const std::size_t spot = free - spots.begin();
  if (free == spots.end()) spots.push_back(true);
  spots[spot] = true;
  return spot;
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
  constexpr float Tolerance = 0.05f;  // so far down, places are not exact
  if (glm::distance(subject->GetPosition(), place) > Tolerance) subject->SetPosition(place);
}

void WorldView::OnLateUpdate() {
  if (!camera) return;
  FitPicture();
  camera->target = picture;
  camera->fieldOfView = fieldOfView;
  // What pops up begins without any size.
  const Vector3 scale = subject ? subject->GetWorldScale() : Vector3(0);
  const bool isSeen = scale.y > 1e-3f;
  camera->layers = isSeen ? layers : 0;
  if (!isSeen) return;
  SeparateSubject();
  const Vector3 origin = subject->GetPosition();
  camera->GetTransform().SetPosition(origin + eye * scale);
  camera->GetTransform().LookAt(origin + target * scale);
}

void WorldView::Draw(GraphicMesh& mesh) {
  if (!picture) return;
  mesh.AddPicture(GetRect().GetLocalRect(), {0, 0, 1, 1}, mesh.UseTexture(picture), GetColor(),
                  GetColor(), GraphicKind::CameraPicture);
}

}  // namespace racer::engine
