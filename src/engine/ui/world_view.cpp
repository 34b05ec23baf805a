#include "engine/ui/world_view.h"

#include "engine/loop/engine.h"
#include "engine/ui/canvas.h"

namespace racer::engine {

RACER_COMPONENT(WorldView);

namespace {

// Before the cameras of the screen, so that they show the picture of the same frame.
constexpr float Depth = -1000;

}  // namespace

void WorldView::OnEnabled() {
  Graphic::OnEnabled();
  camera = &SceneObject::Create(GetName() + " camera").AddComponent<Camera>();
  camera->GetObject().SetIsPersistent(true);
  camera->depth = Depth;
  camera->background = {0, 0, 0, 0};
  OnLateUpdate();
}

void WorldView::OnDisabled() {
  Graphic::OnDisabled();
  if (camera) Destroy(&camera->GetObject());
  Destroy(picture);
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

void WorldView::OnLateUpdate() {
  if (!camera) return;
  FitPicture();
  camera->target = picture;
  camera->fieldOfView = fieldOfView;
  camera->layers = subject ? layers : 0;
  if (!subject) return;
  const Vector3 origin = subject->GetPosition();
  camera->GetTransform().SetPosition(origin + eye);
  camera->GetTransform().LookAt(origin + target);
}

void WorldView::Draw(GraphicMesh& mesh) {
  if (!picture) return;
  mesh.AddPicture(GetRect().GetLocalRect(), {0, 0, 1, 1}, mesh.UseTexture(picture), GetColor(),
                  GetColor(), GraphicKind::CameraPicture);
}

}  // namespace racer::engine
