/*
 * Switches a tab between a small icon and a large one with a title, and reports taps by index.
 * OnClick only calls the stored action, and the look changes when SetSelected is called. The
 * selection changes and the tap animation share one tween, so a new selection state can stop
 * whatever is still running.
 */
#include "ui/widgets/anim_tab_button.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(AnimTabButton);

namespace {
constexpr float GrowTime = 0.3f, Step = 1 / 15.0f;
}

void AnimTabButton::OnCreated() {
  bigIconInitPosY = iconBigBg->GetRect().GetAnchoredPosition().y;
  bigIconInitScale = iconBigImage->GetTransform().GetLocalScale().x;
  // The position and scale are read first, as the resting values that the later tweens return to.
  iconBigBg->GetObject().SetActive(false);
  titleText->GetObject().SetActive(false);
}

void AnimTabButton::SetOnSelection(int newIndex, ClickAction onClick) {
  index = newIndex;
  onClickAction = std::move(onClick);
}

void AnimTabButton::OnClick() { onClickAction(index); }

void AnimTabButton::SetSelected(bool isSelected, float animDuration) {
  if (isSelected) {
    SelectState(animDuration);
    OnSelected();
  } else {
    NotSelectState(animDuration);
    OnUnSelected();
  }
}

void AnimTabButton::SelectState(float duration) {
  // Without this, an unfinished NotSelectState would go on fading the large icon and finally
  // deactivate it.
  clickAnimSeq.Kill();
  iconBigBg->SetAlpha(1);
  iconImage->SetAlpha(0);
  iconBigBg->GetObject().SetActive(true);
  clickAnimSeq = Sequence(*this)
                     .Append(Tween::Scale(*iconBigBg, 1, GrowTime))
                     .Join(Tween::AnchoredMoveY(*iconBigBg, bigIconInitPosY, duration));
  titleText->GetObject().SetActive(true);
}

void AnimTabButton::NotSelectState(float duration) {
  clickAnimSeq.Kill();
  clickAnimSeq = Sequence(*this)
                     .Append(Tween::Scale(*iconBigBg, bigIconInitScale, duration))
                     .Join(Tween::AnchoredMoveY(*iconBigBg, bigIconInitPosY, duration))
                     .Join(Tween::Fade(*iconImage, 1, duration))
                     .Join(Tween::Fade(*iconBigBg, 0, duration))
                     .OnComplete([this] { iconBigBg->GetObject().SetActive(false); });
  titleText->GetObject().SetActive(false);
}

void AnimTabButton::ClickAnim() {
  // Quick taps don't restart the bounce, nor does it cut off a running selection change. It takes
  // four steps of 1/15 second, about 0.27 seconds.
  if (clickAnimSeq.IsPlaying()) return;
  Transform& icon = iconBigImage->GetTransform();
  clickAnimSeq = Sequence(*this)
                     .Append(Tween::Scale(icon, 0.8f, Step).SetEase(Ease::InOutSine))
                     .Append(Tween::Scale(icon, 1.12f, Step).SetEase(Ease::InSine))
                     .Append(Tween::Scale(icon, 1, 2 * Step).SetEase(Ease::OutSine));
}

}  // namespace racer::ui
