/*
 * Presents a finished game with the athlete in a separate scene. Show fills the rewards panel and
 * creates the scene, whose animation and camera movement start from CreateAnimal's callback, while
 * ShowScore counts up on its own. The back event and the button both leave through OnNextClick,
 * and OnDestroyed cleans up whatever is left.
 */
#include "home/games/hub_game_complete_dialog.h"

#include "engine/data/localisation.h"
#include "engine/render/camera.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "race/results/complete_panel.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::home {

RACER_COMPONENT(HubGameCompleteScene);
RACER_COMPONENT(HubGameCompleteDialog);

using engine::Localise;
using engine::Tween;

engine::Tween HubGameCompleteScene::PlayCameraAnim() {
  constexpr float Seconds = 1;
  // Join runs the rotation alongside the move, so the whole sequence takes 1 s, not 2.
  return engine::Sequence(*this)
      .Append(Tween::LocalMove(*sceneCamera, cameraPos, Seconds).SetEase(engine::Ease::OutCubic))
      .Join(Tween::LocalRotate(*sceneCamera, cameraRotation, Seconds)
                .SetEase(engine::Ease::OutCubic));
}

void HubGameCompleteDialog::Show() {
  Dialog::Show();
  race::CompletePanelVm vm;
  // The panel comes from the race results. Here it gets an empty room and no rank, since there was
  // no race.
  vm.RoomDetail = std::make_shared<race::RoomDetail>();
  vm.Rewards = dialogContext.RewardDates;
  vm.ShowRank = false;
  completePanel->SetUp(std::move(vm));
  completeScene = engine::Instantiate(*scenePreb).GetComponent<HubGameCompleteScene>();
  // A score of 0 means no flowers and the losing animation.
  const bool hasScored = dialogContext.Score > 0;
  completeScene->flowers->SetActive(hasScored);
  completeScene->CreateAnimal(dialogContext.AthId, [this, hasScored] {
    completeScene->Animate(hasScored ? &roster::AnimHeroAnim::FinishMatch
                                     : &roster::AnimHeroAnim::Lose);
    // Kept so that OnDestroyed can stop it.
    anim = completeScene->PlayCameraAnim();
  });
  ShowScore();
  bestRecord->SetText(std::to_string(dialogContext.MaxScore));
  bestTitle->SetText(Localise("label_path_record") + ": ");
}

// Counts up the score, and then stamps the mark of a new best score.
void HubGameCompleteDialog::ShowScore() {
  constexpr float CountTime = 0.8f, StampTime = 0.2f, Above = 2.5f;
  const auto show = [this](std::int32_t score) {
    scoreText->SetText(fmt::format("{} {}", Localise("label_score"), score));
  };
  show(0);
  newBest->SetActive(false);
  engine::Sequence(*this)
      .Append(Tween::Run(*this, 0, dialogContext.Score, CountTime, show))
      .OnComplete([this] {
        // The mark's own scale is the final size. It appears 2.5 times as large and shrinks to
        // that size in 0.2 s.
        const engine::Vector3 size = newBest->GetTransform().GetLocalScale();
        newBest->SetActive(dialogContext.NewBest);
        newBest->GetTransform().SetLocalScale(size * Above);
        Tween::Scale(*newBest, size, StampTime).SetEase(engine::Ease::InQuad);
      });
}

bool HubGameCompleteDialog::HandleBackEvent() {
  OnNextClick();
  return true;
}

void HubGameCompleteDialog::OnNextClick() {
  engine::Destroy(&completeScene->GetObject());
  Close();
}

void HubGameCompleteDialog::OnDestroyed() {
  // Stopped first, because it moves the camera of the scene that is destroyed next.
  anim.Kill();
  // OnNextClick may already have destroyed the scene.
  if (completeScene) engine::Destroy(&completeScene->GetObject());
}

}  // namespace racer::home
