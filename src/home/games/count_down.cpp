/*
 * Shows a countdown in a single text, either as a whole sequence from StartCountDown or step by
 * step through ShowStep. Both kill countDownAnim first, so a new count replaces a running one, and
 * both use ShowNumber for text and sound and Pop for the motion. OnCreated has to come before
 * them, because Pop places the text relative to restY.
 */
#include "home/games/count_down.h"

#include "core/audio/audio_controller.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"

namespace racer::home {

RACER_COMPONENT(CountDown);

using core::AudioConstant;
using engine::Ease;
using engine::Tween;

void CountDown::OnCreated() {
  restY = countDownIcon->GetRect().GetAnchoredPosition().y;
  Hide();
}

void CountDown::StartCountDown(int second, std::function<void()> onComplete) {
  constexpr float Rest = 0.5f;
  countDownAnim.Kill();
  countDownAnim = engine::Sequence(*this);
  // Includes 0, the start signal: from 3 there are four steps of 0.5 s motion and 0.5 s rest. A
  // negative start adds no step.
  for (int value = second; value >= 0; --value) {
    countDownAnim.AppendCallback([this, value] { ShowNumber(value); })
        .Append(Pop())
        .AppendInterval(Rest);
  }
  countDownAnim.OnComplete([this, onComplete = std::move(onComplete)] {
    if (onComplete) onComplete();
    Hide();
  });
}

void CountDown::ShowStep(int value) {
  countDownAnim.Kill();
  ShowNumber(value);
  countDownAnim = Pop();
}

void CountDown::ShowNumber(int value) {
  core::AudioController::PlayShotWithLoad(value > 0 ? AudioConstant::SfxCountdown
                                                    : AudioConstant::SfxCommonStart);
  countDownIcon->GetObject().SetActive(true);
  countDownIcon->SetText(value > 0 ? std::to_string(value) : engine::Localise("ui_go"));
}

// Lets the number drop and shrink to its place. It starts a little higher and larger.
Tween CountDown::Pop() {
  constexpr float Seconds = 0.5f, Big = 1.5f, Height = 10;
  const auto show = [this](float way) {
    countDownIcon->GetTransform().SetLocalScale(1 + (Big - 1) * way);
    countDownIcon->GetRect().SetAnchoredY(restY + Height * way);
  };
  // The value runs from 1 to 0, so the scale goes from 1.5 to 1 and the height from 10 to 0.
  // InBack first swings slightly the other way.
  return Tween::Run(*this, 1.0f, 0.0f, Seconds, show).SetEase(Ease::InBack);
}

void CountDown::Hide() { countDownIcon->GetObject().SetActive(false); }

}  // namespace racer::home
