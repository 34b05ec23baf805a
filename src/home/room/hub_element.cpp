/*
 * Gives the living room's furniture and signs their reactions to taps, selection, dragging and
 * unlocking. The tap and drag animations work on `content`, and each tap, selection or drag start
 * first stops the unlock animation, so that the two do not move it at once. While a piece is
 * dragged, its overlap query decides the color of the mark below it. Lamp, capsule machine and
 * signs add their own behavior on top.
 */
#include "home/room/hub_element.h"

#include "athletes/capture/capture_screens.h"
#include "engine/data/templates.h"
#include "engine/effects/sprite_renderer.h"
#include "engine/scene/copy.h"
#include "home/room/mono_anim.h"
#include "home/room/sub_scene_home_hub.h"

namespace racer::home {

using engine::Tween;

RACER_COMPONENT(HubElementStatic);
RACER_COMPONENT(HubElementDraggable);
RACER_COMPONENT(HubInteractParlourLamp);
RACER_COMPONENT(HubInteractGacha);
RACER_COMPONENT(HubInteractObstacle);
RACER_COMPONENT(HubInteractTip3D);

void HubInteractPlayData::SetPlayableAnim(const std::string& key, Tween tween) {
  // For a new key, the lookup first creates an empty tween, so Kill also runs on one that has
  // never been started.
  keyTweens[key].Kill();
  keyTweens[key] = std::move(tween);
}

void HubInteractPlayData::Clear() {
  // Empties the lists first, because killing an animation may add a new one.
  for (Tween& tween : std::exchange(tweens, {})) tween.Kill();
  for (auto& [key, tween] : std::exchange(keyTweens, {})) tween.Kill();
}

Tween HubElement::PlayUnlockAnim() {
  constexpr float UntilItRests = 1.7f;
  // Only the delay and the bobbing that follows are kept in unlockAnim. The pop-up itself goes to
  // the caller, so CloseUnlockAnim within the first 1.7 seconds cancels the bobbing but does not
  // stop the pop-up.
  unlockAnim.SetPlayableAnim(engine::DelayedCall(*this, UntilItRests, [this] {
                               unlockAnim.SetPlayableAnim(MonoAnim::UnlockIdleAnim(GetContent()));
                             }).SetUnscaled());
  return MonoAnim::UnlockAnim(GetTransform());
}

void HubElement::ShowStars() {
  constexpr float Height = 0.8f, Life = 1;
  engine::SceneObject& stars =
      engine::Instantiate(engine::RequireTemplate("effects/burst"), &GetObject());
  stars.GetTransform().SetLocalPosition({0, Height, 0});
  engine::DelayedCall(stars, Life, [&stars] { engine::Destroy(&stars); });
}

void HubElement::OnClickInteract() {
  CloseUnlockAnim();
  MonoAnim::Click(GetContent());
}

void HubElementDraggable::EnterSelect() {
  CloseUnlockAnim();
  MonoAnim::Click(GetContent());
  eventEnterSelect.Raise();
  selectedMark->GetObject().SetActive(true);
}

void HubElementDraggable::ExitSelect() {
  eventExitSelect.Raise();
  selectedMark->GetObject().SetActive(false);
}

void HubElementDraggable::OnDragStart() {
  CloseUnlockAnim();
  MonoAnim::DragStart(GetContent());
}

void HubElementDraggable::OnDragging() {
  selectedMark->UpdateFitter();
  selectedMark->SetColor(OverlappingObjects().empty());
}

void HubElementDraggable::OnDragEnd() {
  MonoAnim::DragEnd(GetContent());
  // Undoes what OnDragging did to the mark: the color goes back to positive wherever the piece
  // ended up, and the zero offset replaces the ground position set by UpdateFitter.
  selectedMark->SetColor(true);
  selectedMark->GetTransform().SetLocalPosition(engine::Vector3(0));
}

void HubInteractParlourLamp::SetLight(bool enable) {
  for (const auto& object : lightObj) object->SetActive(enable);
  // Needs two sprites, since `at` throws if the index is out of range.
  tipRenderer->sprite = tipSprites.at(enable ? 1 : 0);
}

void HubInteractGacha::OnClickInteract() {
  HubElementStatic::OnClickInteract();
  // Stacks the dialog. On a visit, the dialog with the host's card then stays open below it.
  core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{},
                                           core::DialogShowOption::kStack);
}

void HubInteractTip3D::SetActive(bool active) {
  const auto hub = SubSceneHomeHub::Instance();
  // Without a hub the sign keeps its current visibility. With the default flags, SetActive(true)
  // shows it at home and hides it on a visit.
  if (!hub) return;
  const bool isAtHome = hub->GetDataFetcher().HubData->ModeType == HubModeType::UserMode;
  GetObject().SetActive(active && (isAtHome ? showsAtHome : showsOnVisits));
}

// Records the resting size and place once, before any animation changes them. OnDisabled may stop
// the bobbing halfway, so OnEnabled must start from these values; otherwise the sign would creep
// upwards. The size is taken from the y axis and applied to all axes.
void HubInteractTip3D::OnCreated() {
  size = GetTransform().GetLocalScale().y;
  place = GetTransform().GetLocalPosition();
}

void HubInteractTip3D::OnEnabled() {
  constexpr float Wait = 0.08f, Height = 0.03f;
  GetTransform().SetLocalScale(0);
  GetTransform().SetLocalPosition(place);
  Tween::Scale(*this, size, 0.2f).SetEase(engine::Ease::OutBack).SetDelay(Wait);
  Tween::LocalMoveY(*this, place.y + Height, 0.8f)
      .SetEase(engine::Ease::InOutSine)
      .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
}

}  // namespace racer::home
