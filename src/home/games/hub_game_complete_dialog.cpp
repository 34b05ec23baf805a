#include "home/games/hub_game_complete_dialog.h"

#include "athletes/model/anim_hero_anim.h"
#include "engine/data/localisation.h"
#include "engine/render/camera.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "race/results/complete_panel.h"

namespace racer::home {

RACER_COMPONENT(HubGameCompleteScene);
RACER_COMPONENT(HubGameCompleteDialog);

using engine::Localise;
using engine::Tween;

engine::Tween HubGameCompleteScene::PlayCameraAnim() {
  constexpr float Seconds = 1;
  return engine::Sequence(*this)
      .Append(Tween::LocalMove(*sceneCamera, cameraPos, Seconds).SetEase(engine::Ease::OutCubic))
      .Join(Tween::LocalRotate(*sceneCamera, cameraRotation, Seconds)
                .SetEase(engine::Ease::OutCubic));
}

void HubGameCompleteDialog::Show() {
  Dialog::Show();
  race::CompletePanelVm vm;
  vm.RoomDetail = std::make_shared<race::RoomDetail>();
  vm.Rewards = dialogContext.RewardDates;
  vm.ShowRank = false;
  completePanel->SetUp(std::move(vm));
  newBest->SetActive(dialogContext.NewBest);
  completeScene = engine::Instantiate(*scenePreb).GetComponent<HubGameCompleteScene>();
  completeScene->CreateAnimal(dialogContext.AthId, [this] {
    completeScene->Animate(&athletes::AnimHeroAnim::FinishMatch);
    anim = completeScene->PlayCameraAnim();
  });
  scoreText->SetText(fmt::format("{} {}", Localise("label_score"), dialogContext.Score));
  bestRecord->SetText(std::to_string(dialogContext.MaxScore));
  bestTitle->SetText(Localise("label_path_record") + ": ");
}

bool HubGameCompleteDialog::HandleBackEvent() {
  OnNextClick();
  return true;
}

void HubGameCompleteDialog::OnNextClick() {
  engine::Destroy(&completeScene->GetObject());
  if (dialogContext.Continue) dialogContext.Continue();
  Close();
}

void HubGameCompleteDialog::OnDestroyed() {
  anim.Kill();
  if (completeScene) engine::Destroy(&completeScene->GetObject());
}

}  // namespace racer::home
