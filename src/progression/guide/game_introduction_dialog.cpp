/*
 * Reveals an introduction in seven timed steps: the title, two images with an arrow after each,
 * the rewards and the prompt to continue. Show builds the sequence, whose callbacks pass each step
 * to ShowAnim; that hands odd steps to ShowPage and even ones to ShowArrows. Closing is possible
 * only after the sequence has completed.
 */
#include "progression/guide/game_introduction_dialog.h"

#include "core/audio/audio_controller.h"
#include "engine/data/format.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "ui/widgets/introduction_item.h"

namespace racer::progression {

using engine::SceneObject;
using engine::Tween;

RACER_COMPONENT(GameIntroductionDialog);

namespace {

// Activates the parent first, then throws if the template does not exist.
SceneObject& AddPicture(const std::string& name, SceneObject& parent) {
  parent.SetActive(true);
  const SceneObject* const picture = engine::FindTemplate("introductions/" + name);
  if (!picture) throw std::runtime_error("there is no introduction " + name);
  return engine::Instantiate(*picture, &parent);
}

}  // namespace

void GameIntroductionDialog::Show() {
  constexpr int Steps = 7;  // title, image, arrow, image, arrow, rewards, "continue"
  Dialog::Show();
  title->SetText(dialogContext.Title);
  ribbon->GetObject().SetActive(false);
  continueText->GetObject().SetActive(false);
  animSequence = engine::Sequence(*this);
  for (int i = 0; i < Steps; ++i) {
    // The title and the rewards stay three intervals before the next step. At 0.25 seconds per
    // interval, the steps start at 0, 0.75, 1, 1.25, 1.5, 1.75 and 2.5, and closing works from
    // 2.75.
    const bool isLonger = i == 0 || i == Steps - 2;
    animSequence.AppendCallback([this, i] { ShowAnim(i); })
        .AppendInterval(isLonger ? intervalTime * 3 : intervalTime);
  }
  animSequence.OnComplete([this] { animComplete = true; });
}

// Steps 1, 3 and 5 become pages 0, 1 and 2.
void GameIntroductionDialog::ShowAnim(int index) {
  index % 2 == 0 ? ShowArrows(index) : ShowPage(index / 2);
}

// Pages 0 and 1 use pictures numbered 1 and 2 of IntronKey; page 2 uses RewardKey.
void GameIntroductionDialog::ShowPage(int number) {
  const std::string name =
      number == 2 ? "intro_" + dialogContext.RewardKey
                  : engine::Format("intro_{0}_{1}", dialogContext.IntronKey, number + 1);
  const SceneObject& page = AddPicture(name, *introContent.at(number));
  if (auto* const item = page.GetComponentInChildren<ui::IntroductionItem>()) {
    for (Tween& tween : item->ShowAnim(playTime)) anims.push_back(tween);
  }
}

// Step 2 puts arrow 1 into arrowContent[0], and step 4 puts arrow 2 into arrowContent[1].
void GameIntroductionDialog::ShowArrows(int index) {
  constexpr int Title = 0, WayOn = 6;
  constexpr float Seconds = 0.4f, Overshoot = 1.3f;
  SceneObject& shown =
      index == Title ? ribbon->GetObject()
      : index == WayOn
          ? continueText->GetObject()
          : AddPicture(engine::Format("Arrow_{0}_{1}", dialogContext.IntronKey, index / 2),
                       *arrowContent.at(index / 2 - 1));
  shown.SetActive(true);
  // Starts from nothing, so that the tween can grow it slightly past full size and back.
  shown.GetTransform().SetLocalScale(0);
  anims.push_back(Tween::Scale(shown, 1, Seconds).SetEase(engine::Ease::OutBack, Overshoot));
}

void GameIntroductionDialog::ClickClose() {
  if (!animComplete) return;
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxBack);
  Close();
}

bool GameIntroductionDialog::HandleBackEvent() {
  ClickClose();
  return true;
}

void GameIntroductionDialog::OnDestroyed() {
  // The callbacks capture `this`, so they must not run after the dialog is gone.
  animSequence.Kill();
  for (Tween& tween : anims) tween.Kill();
}

}  // namespace racer::progression
