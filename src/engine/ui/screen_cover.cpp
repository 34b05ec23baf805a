/*
 * Keeps a list of the enabled covers and, when asked, tests them until one hides the whole screen.
 * Nothing is remembered between calls, so moving or fading a cover counts at once.
 */
#include "engine/ui/screen_cover.h"

#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/mask.h"

namespace racer::engine {

RACER_COMPONENT(ScreenCover);

namespace {

// Raw pointers, so a cover must be disabled before it is destroyed.
std::vector<ScreenCover*> covers;

}  // namespace

void ScreenCover::OnEnabled() { covers.push_back(this); }
void ScreenCover::OnDisabled() { std::erase(covers, this); }

bool ScreenCover::IsCovering() const {
  for (const SceneObject* at = &GetObject(); at; at = at->GetParent()) {
    const auto* const group = at->GetComponent<CanvasGroup>();
    // A mask can cut the image and a faded group lets the world show through, whether on this
    // object or an ancestor.
    if (at->GetComponent<Mask>() || (group && group->GetAlpha() < 1)) return false;
  }
  const Canvas* const canvas = GetComponentInParent<Canvas>();
  if (!canvas) return false;
  // Compares only two corners, because neither rectangle is rotated.
  const RectTransform& screen = canvas->GetRootCanvas().GetRect();
  const Rect own = GetRect().GetLocalRect(), whole = screen.GetLocalRect();
  const Matrix4 toOwn = glm::inverse(GetRect().GetMatrix()) * screen.GetMatrix();
  // With a left edge at -540, a screen corner at -540.3 still counts as covered.
  constexpr float Rounding = 0.5f;
  const Vector2 low(toOwn * Vector4(whole.x, whole.y, 0, 1)),
      high(toOwn * Vector4(whole.x + whole.width, whole.y + whole.height, 0, 1));
  return low.x >= own.x - Rounding && low.y >= own.y - Rounding &&
         high.x <= own.x + own.width + Rounding && high.y <= own.y + own.height + Rounding;
}

const Camera* ScreenCover::FindCamera() {
  const auto cover = std::ranges::find_if(covers, &ScreenCover::IsCovering);
  return cover == covers.end() ? nullptr
                               : Ref((*cover)->GetComponentInParent<Canvas>())->GetCamera();
}

}  // namespace racer::engine
