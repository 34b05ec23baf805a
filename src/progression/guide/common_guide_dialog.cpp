#include "progression/guide/common_guide_dialog.h"

#include "engine/input/input.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/screen_points.h"
#include "progression/guide/raised_target.h"
#include "ui/toolkit/game_dialog_auto_close.h"
#include "ui/widgets/animated_button.h"

namespace racer::progression {

using namespace engine;

// Reports touches on the target itself.
class CommonGuidePointer : public Component, public PointerDownHandler {
 public:
  std::function<void()> PointerDown;
  void OnPointerDown(PointerEvent&) override { PointerDown(); }

  BOOST_DESCRIBE_CLASS(CommonGuidePointer, (Component), (), (), ())
};

// Completes the guide when an athlete has finished the race, because the guide would only be in the
// way then.
class GameCommonGuideAutoClose : public ui::GameDialogAutoCloseBase<CommonGuideDialog> {
 public:
  void ExecutedClose() override { Dialog->OnPositiveClick(); }

  BOOST_DESCRIBE_CLASS(GameCommonGuideAutoClose, (GameDialogAutoCloseBase), (), (), ())
};

RACER_COMPONENT(CommonGuidePointer);
RACER_COMPONENT(GameCommonGuideAutoClose);
RACER_COMPONENT(CommonGuideDialog);

void CommonGuideDialog::Show() {
  below = GetTop();
  hasBelow = static_cast<bool>(below);
  hasTarget = static_cast<bool>(dialogContext.GuideClick);
  Dialog::Show();
  showing = true;
  textPlace = textGuide->GetAnchoredPosition();
  textGuide->GetObject().SetActive(!dialogContext.GuideText.empty());
  guideLabel->SetText(dialogContext.GuideText);
  continueText->SetActive(dialogContext.ClickAnyClose && !dialogContext.GuideText.empty());
  handClickTrans->GetObject().SetActive(false);
  if (dialogContext.BgTransparent) shade->SetAlpha(0);
  if (hasTarget) Listen();
  if (!hasTarget && below) {
    GetCanvas().SetOrder(std::max(GetCanvas().GetOrder(), below->GetCanvas().GetOrder() + 1));
  }
  if (dialogContext.ClosesAtFinish) {
    GetObject().AddComponent<GameCommonGuideAutoClose>();
    coach->SetActive(false);  // it would be in the athletes' way
  }
  Refresh();
}

void CommonGuideDialog::Listen() {
  const ICommonGuideClick& target = *dialogContext.GuideClick;
  if (dialogContext.PointerDownClose) {
    pointer = &target.GetClickTransform()->GetObject().AddComponent<CommonGuidePointer>();
    pointer->PointerDown = [self = Ref(this)] {
      if (self) self->OnPositiveClick();
    };
  } else if (ui::AnimatedButton* const button = target.GetClickButton()) {
    button->onClick += Bind<&CommonGuideDialog::OnPositiveClick>(this);
  }
}

void CommonGuideDialog::OnPositiveClick() {
  if (!std::exchange(showing, false)) return;
  const std::function<void()> action = std::move(dialogContext.GuidePositiveAction);
  Close();
  if (action) action();
}

std::optional<Vector2> CommonGuideDialog::GetPlace() const {
  if (!AcceptsTaps()) return std::nullopt;
  const RectTransform& place = hasTarget ? *handClickTrans : GetRect();
  return LocalToScreen(place, GetCanvas().GetCamera(), Vector2(0));
}

void CommonGuideDialog::OnDestroyed() {
  if (raised) raised->Release();
  if (pointer) Destroy(pointer);
}

void CommonGuideDialog::OnLateUpdate() {
  if (!showing) return;
  if (IsScreenGone()) return Close();
  Refresh();
  if (Input::WasPressed()) isTouched = AcceptsTaps() && !IsCovered(GetCanvas());
  const bool isTapped = isTouched && content->IsActive() && Input::WasReleased();
  if (dialogContext.ClickAnyClose && isTapped) OnPositiveClick();
}

bool CommonGuideDialog::AcceptsTaps() const {
  return showing && content->IsActive() && IsNoticed();
}

// A guide that only points at a button needs no time, because there is no text to miss.
bool CommonGuideDialog::IsNoticed() const {
  const bool onlyPoints = dialogContext.GuideText.empty() && !dialogContext.ClickAnyClose;
  return onlyPoints || appearance.IsNoticed();
}

bool CommonGuideDialog::IsScreenGone() const {
  return hasTarget ? !dialogContext.GuideClick : hasBelow && !below;
}

bool CommonGuideDialog::IsTargetReady() const {
  constexpr float Smallest = 0.5f;  // if the target is smaller, it is still popping up
  const RectTransform* const rect = dialogContext.GuideClick->GetClickTransform();
  if (!rect || !rect->GetObject().IsActiveInHierarchy()) return false;
  const ui::AnimatedButton* const button = dialogContext.GuideClick->GetClickButton();
  if (button && !button->IsInteractable()) return false;
  if (!CanvasGroup::IsInteractable(rect->GetObject())) return false;
  if (rect->GetWorldScale().x < GetRect().GetWorldScale().x * Smallest) return false;
  const Vector2 place = glm::abs(GetTargetArea().center), screen = GetRect().GetSize() / 2.0f;
  return place.x < screen.x && place.y < screen.y &&
         !IsCovered(engine::Ref(rect->GetObject().GetComponentInParent<Canvas>())->GetRootCanvas());
}

bool CommonGuideDialog::IsCovered(const Canvas& own) {
  const std::vector<Canvas*>& all = Canvas::GetAll();  // topmost last
  return std::any_of(std::find(all.begin(), all.end(), &own), all.end(), [&](const Canvas* canvas) {
    const auto* const dialog = canvas->GetComponent<core::Dialog<>>();
    return dialog && canvas != &own && !dialog->IsTransient();
  });
}

// Shows the content only once everything is in place.
void CommonGuideDialog::Refresh() {
  if (hasTarget && !IsTargetReady()) {
    content->SetActive(false);
    if (raised) raised->Release();
    raised = nullptr;
    return;
  }
  if (!content->IsActive()) appearance.Restart();
  SetClickLayer();
  const Area target = hasTarget ? GetTargetArea() : Area{textPlace, {}};
  if (hasTarget) PlaceHand(target);
  PlaceText(target);
  content->SetActive(true);
}

// Raises the target above the shade, and the hand above both. Before the player has noticed the
// guide, the shade covers the target, too, so that a second tap does not press it.
void CommonGuideDialog::SetClickLayer() {
  if (!hasTarget || raised) return;
  const ICommonGuideClick& target = *dialogContext.GuideClick;
  SceneObject& object = target.GetClickTransform()->GetObject();
  const Canvas& screen = engine::Ref(object.GetComponentInParent<Canvas>())->GetRootCanvas();
  const int order = std::max(target.GetLayer(), screen.GetOrder() + 1);
  GetCanvas().SetSortingLayer(target.GetLayerName());
  GetCanvas().SetOrder(order);
  handClickTrans->GetObject().SetActive(IsNoticed());
  if (!IsNoticed()) return;
  raised = &RaisedTarget::Raise(object, target.GetLayerName(), order + 1);
  handCanvas->SetSortingLayer(target.GetLayerName());
  handCanvas->SetOrder(order + 2);
}

CommonGuideDialog::Area CommonGuideDialog::GetTargetArea() const {
  const RectTransform& rect = *dialogContext.GuideClick->GetClickTransform();
  const Rect local = rect.GetLocalRect();
  const Vector2 center(GetRect().ToLocal(rect.ToWorld(Vector3(local.Center(), 0))));
  const float scale = rect.GetWorldScale().x / GetRect().GetWorldScale().x;
  return {center, rect.GetSize() * scale / 2.0f};
}

void CommonGuideDialog::PlaceHand(const Area& target) {
  constexpr float Sideways = 72;  // degrees; a hand at this angle hides nothing above the target
  const Vector2 beside = target.half * Vector2(0.5f, -0.25f);  // keeps the target's text visible
  const Vector2 place = target.center + beside + dialogContext.GuideClick->GetOffset();
  const Vector2 screen = GetRect().GetSize() / 2.0f;
  const bool isLow = place.y<avoidRect.y - screen.y, isRight = place.x> screen.x - avoidRect.x;
  handClickTrans->SetAnchoredPosition(place);
  handClickTrans->SetLocalEuler(isLow ? Vector3(0, isRight ? 180 : 0, Sideways) : Vector3(0));
  handClickTrans->SetLocalScale(Vector3(!isLow && isRight ? -1 : 1, 1, 1));
}

// Uses the guide's text position, adjusted to stay on the screen and clear of the target.
void CommonGuideDialog::PlaceText(const Area& target) {
  constexpr float Coach = 250, Margin = 24, Gap = 40;  // Coach: height of the coach above the text
  const Vector2 half = textGuide->GetSize() / 2.0f, screen = GetRect().GetSize() / 2.0f;
  const float low = half.y + Margin - screen.y, high = screen.y - Margin - half.y - Coach;
  const float side = std::max(screen.x - half.x - Margin, 0.0f);
  Vector2 place = dialogContext.TextPosOffset;
  if (!dialogContext.TextPosIgnoreTrs) place += target.center;
  place = {std::clamp(place.x, -side, side), std::clamp(place.y, low, high)};
  const float above = target.center.y + target.half.y + Gap + half.y,
              below = target.center.y - target.half.y - Gap - Coach - half.y;
  if (hasTarget && place.y < above && place.y > below) {
    place.y = above <= high ? above : std::max(below, low);
  }
  // During a race, moves the text to the top, because the player's athlete runs in the middle of
  // the screen.
  constexpr float RaceTop = 500;  // height of the race's displays at the top
  if (dialogContext.ClosesAtFinish && std::abs(place.x) < half.x) {
    place = {0, screen.y - RaceTop - half.y};
  }
  textGuide->SetAnchoredPosition(place);
}

}  // namespace racer::progression
