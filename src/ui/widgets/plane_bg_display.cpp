/*
 * Places and scales the plane just in front of the camera's far plane, on the first frame and
 * after each screen change. The size is measured in world units between corners of the view, then
 * converted to the local scale of the plane.
 */
#include "ui/widgets/plane_bg_display.h"

#include "core/kits/screen_kit.h"
#include "engine/data/templates.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen_change.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(PlaneBgDisplay);

void PlaneBgDisplay::OnFirstFrame() {
  ScreenChange() += Bind<&PlaneBgDisplay::Fit>(this);
  Fit();
}

void PlaneBgDisplay::Fit() {
  const Canvas* canvas = GetComponentInParent<Canvas>();
  if (!canvas || !plane || !mainCamera) return;
  constexpr float MeshSize = 10;
  const RectTransform& root = canvas->GetRootCanvas().GetRect();
  // Cancels the canvas scale and the mesh size. With a root scale of 0.5 the unit is 0.2, so a
  // height of 50 gives a local scale of 10, and 10 * 10 * 0.5 is 50 again.
  const float unit = 1 / root.GetLocalScale().x / MeshSize;

  const Vector2 screen = mainCamera->GetPixelSize();
  const auto corner = [&](float x, float y) {
    return mainCamera->ScreenToWorld({x * screen.x, y * screen.y, mainCamera->farPlane});
  };
  const Vector3 low = corner(0, 0), left = corner(0, 1), right = corner(1, 1);
  const Vector2 design = designedImageSize;
  if (core::ScreenKit::CalcScreenMatchType() == core::ScreenKit::ScreenMatchType::Height) {
    const float height = glm::distance(low, left) * design.y / root.GetHeight();
    plane->SetLocalScale({height * design.x / design.y * unit, unit, height * unit});
  } else {
    const float width = glm::distance(left, right) * design.x / root.GetWidth();
    plane->SetLocalScale({width * unit, unit, width * design.y / design.x * unit});
  }

  const Vector3 center = (low + right) * 0.5f;
  // One unit towards the camera, so that the far plane does not clip the image.
  plane->SetPosition(center + Normalize(mainCamera->GetTransform().GetPosition() - center));
  plane->SetLocalEuler({90, 180, 0});
  GetTransform().SetRotation(LookRotation(mainCamera->GetTransform().GetForward()));
}

}  // namespace racer::ui
