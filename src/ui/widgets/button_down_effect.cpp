/*
 * Scales a button while it is held and plays a sound on its click. Pointer events start, stop or
 * reverse a single tween, and isDownButton remembers between them that a press has begun. Only the
 * start and the changes during a press need an interactable button.
 */
#include "ui/widgets/button_down_effect.h"

#include <limits>

#include "core/audio/audio_controller.h"
#include "engine/scene/transform.h"
#include "engine/widgets/button.h"

namespace racer::ui {

RACER_COMPONENT(ButtonDownEffect);

void ButtonDownEffect::OnCreated() {
  // Every press is computed from this scale and not from the current one, so quick presses give
  // 0.9 each time and not 0.81.
  originalScale = GetTransform().GetLocalScale();
  selfButton = GetComponent<engine::Button>();
  if (selfButton && isPlayPressSound) {
    selfButton->click += engine::Bind<&ButtonDownEffect::PlayClipWithLoad>(this);
  }
}

bool ButtonDownEffect::IsPressable() const { return selfButton && selfButton->interactable; }

void ButtonDownEffect::OnPointerDown(engine::PointerEvent&) {
  if (!IsPressable() || !useScale) return;
  isDownButton = true;
  Press();
  if (isZoomIn) GetObject().SetSiblingIndex(std::numeric_limits<int>::max());
}

void ButtonDownEffect::OnPointerEnter(engine::PointerEvent&) {
  if (IsPressable() && isDownButton) Press();
}

void ButtonDownEffect::OnPointerExit(engine::PointerEvent&) {
  // The button stays at the scale it has reached until the finger returns or lifts.
  if (IsPressable() && isDownButton) tweener.Kill();
}

void ButtonDownEffect::OnPointerUp(engine::PointerEvent&) {
  // Does not ask IsPressable, so a button that was disabled while held still returns to its
  // original scale.
  if (std::exchange(isDownButton, false)) ScaleTo(originalScale);
}

void ButtonDownEffect::Press() { ScaleTo(originalScale * (isZoomIn ? zoomInScale : zoomOutScale)); }

void ButtonDownEffect::ScaleTo(const engine::Vector3& scale) {
  constexpr float Seconds = 0.1f;
  tweener.Kill();
  tweener = engine::Tween::Scale(*this, scale, Seconds);
}

void ButtonDownEffect::PlayClipWithLoad() {
  const std::string usual = core::AudioConstant::SfxConfirm;
  core::AudioController::PlayShotWithLoad(audioClip.empty() ? usual : audioClip);
}

}  // namespace racer::ui
