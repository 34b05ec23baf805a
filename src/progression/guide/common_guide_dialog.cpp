#include "progression/guide/common_guide_dialog.h"

#include "engine/input/input.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/screen_points.h"
#include "progression/guide/raised_target.h"
#include "progression/guide/text_placement.h"
#include "ui/toolkit/game_dialog_auto_close.h"
#include "ui/widgets/animated_button.h"

namespace racer::progression {

using namespace engine;

// Reports in each frame that the target is pressed, because the player may press it before the
// guide accepts touches.
class CommonGuidePointer : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  std::function<void()> PointerDown;
  // The player may press the target even before the guide opens.
  void OnCreated() override {
    isPressed = std::ranges::any_of(Input::GetTouches(), [this](const Touch& touch) {
      const SceneObject* const touched = FindUppermostTouched(touch.position);
      return touch.phase < TouchPhase::Ended && touched && touched->IsDescendantOf(GetObject());
    });
  }
  void OnPointerDown(PointerEvent&) override { isPressed = true; }
  void OnPointerUp(PointerEvent&) override { isPressed = false; }
  void OnLateUpdate() override {
    if (isPressed) PointerDown();
  }

 private:
  bool isPressed = false;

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

namespace {

// Returns where an element is in the coordinates of another one.
Rect GetArea(const RectTransform& element, const RectTransform& frame) {
  const Vector2 size = element.GetSize() * (element.GetWorldScale().x / frame.GetWorldScale().x),
                center(frame.ToLocal(element.ToWorld({element.GetLocalRect().Center(), 0})));
  return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

}  // namespace

void CommonGuideDialog::Show() {
  below = GetTop();
  hasBelow = static_cast<bool>(below);
  hasTarget = static_cast<bool>(dialogContext.GuideClick);
  Dialog::Show();
  showing = true;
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
    // The race goes on, so its controls must work.
    GetObject().AddComponent<CanvasGroup>().blocksTouches = false;
  }
  Refresh();
}

void CommonGuideDialog::Listen() {
  const ICommonGuideClick& target = *dialogContext.GuideClick;
  if (dialogContext.PointerDownClose) {
    pointer = &target.GetClickTransform()->GetObject().AddComponent<CommonGuidePointer>();
    pointer->PointerDown = [self = Ref(this)] {
      if (self && self->AcceptsTaps()) self->OnPositiveClick();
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
  const float scale = button ? button->GetAnimated().GetWorldScale().x : rect->GetWorldScale().x;
  if (scale < GetRect().GetWorldScale().x * Smallest) return false;
  const Vector2 place = glm::abs(GetTargetArea().Center()), screen = GetRect().GetSize() / 2.0f;
  return place.x < screen.x && place.y < screen.y &&
         !IsCovered(engine::Ref(rect->GetObject().GetComponentInParent<Canvas>())->GetRootCanvas());
}

bool CommonGuideDialog::IsCovered(const Canvas& own) {
  const std::vector<Canvas*>& all = Canvas::GetAll();  // topmost last
  return std::any_of(std::ranges::find(all, &own), all.end(), [&](const Canvas* canvas) {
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
  if (hasTarget) PlaceHand();
  if (textGuide->GetObject().IsActive()) PlaceText();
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

Rect CommonGuideDialog::GetTargetArea() const {
  return GetArea(*dialogContext.GuideClick->GetClickTransform(), GetRect());
}

void CommonGuideDialog::PlaceHand() {
  constexpr float Sideways = 72;  // degrees; a hand at this angle hides nothing above the target
  const Rect target = GetTargetArea();
  const Vector2 beside(target.width / 4, -target.height / 8);  // keeps the target's text visible
  const Vector2 place = target.Center() + beside + dialogContext.GuideClick->GetOffset();
  const Vector2 screen = GetRect().GetSize() / 2.0f;
  const bool isLow = place.y + screen.y < avoidRect.y, isRight = screen.x - place.x < avoidRect.x;
  handClickTrans->SetAnchoredPosition(place);
  handClickTrans->SetLocalEuler(isLow ? Vector3(0, isRight ? 180 : 0, Sideways) : Vector3(0));
  handClickTrans->SetLocalScale(Vector3(!isLow && isRight ? -1 : 1, 1, 1));
}

// Returns the areas of the target and of everything else that the text is about.
std::vector<Rect> CommonGuideDialog::GetSubjects() const {
  if (!hasTarget) return {};
  std::vector<Rect> areas{GetTargetArea()};
  for (const auto& subject : dialogContext.GuideClick->GetSubjects()) {
    if (subject && subject->GetObject().IsActiveInHierarchy()) {
      areas.push_back(GetArea(*subject, GetRect()));
    }
  }
  return areas;
}

void CommonGuideDialog::PlaceText() {
  constexpr float CoachHeight = 250, Margin = 24;
  const Vector2 edge = (GetRect().GetSize() - textGuide->GetSize()) / 2.0f - Margin;
  Vector2 wanted = dialogContext.TextPosOffset;
  if (hasTarget && !dialogContext.TextPosIgnoreTrs) wanted += GetTargetArea().Center();
  // During a race, the text leaves the middle of the screen to the player's athlete.
  constexpr float RaceTop = 476;  // height of the race's displays at the top
  const bool isInMiddle = std::min(std::abs(wanted.x), edge.x) < textGuide->GetWidth() / 2;
  if (dialogContext.ClosesAtFinish && isInMiddle) {
    return textGuide->SetAnchoredPosition({0, edge.y - RaceTop});
  }

  TextPlacement text{.low = -edge,
                     .high = {edge.x, edge.y - CoachHeight},
                     .parts = {textGuide->GetLocalRect()},
                     .subjects = GetSubjects()};
  if (coach->IsActive()) text.parts.push_back(GetArea(*coach->GetRect(), *textGuide));
  // Stays where it is once the player reads it, even if the target pulses.
  if (appearance.IsNoticed() && text.IsFree(textGuide->GetAnchoredPosition())) return;
  textGuide->SetAnchoredPosition(text.FindPlace(wanted));
}

}  // namespace racer::progression
