/*
 * Builds the scene of a run and shows its progress on screen. Show creates the scene and its
 * runner, and CreateInit hands the finished model to BeatRunBattleManager. After that, events on
 * the bus drive both classes: the start event lets the camera follow and replaces the countdown
 * with the controls, later ones update score and combo, and the end event closes the dialog.
 */
#include "home/beat_run/beat_run_dialog.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/platform/vibration.h"
#include "engine/render/camera.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "home/beat_run/beat_run_battle_manager.h"
#include "home/beat_run/beat_run_flow_manager.h"
#include "home/games/count_down.h"
#include "net/config/boot_config_manager.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"
#include "roster/model/soldier_util.h"

namespace racer::home {

RACER_COMPONENT(BeatRunScene);
RACER_COMPONENT(BeatRunDialog);

using engine::Bind;
using engine::Tween;
using engine::Vector3;
using roster::FashionPartType;

void BeatRunScene::OnCreated() {
  GameBaseScene::OnCreated();
  core::Bus().Subscribe<BeatRunStartRunEvent>(Bind<&BeatRunScene::FollowRun>(this));
}

void BeatRunScene::CreateRunner() {
  const roster::BigAnimalData data{.ModelId = 802,
                                   .SkinId = 8020832,
                                   .FashionDict = {{FashionPartType::Hat, 3320},
                                                   {FashionPartType::Glasses, 12920},
                                                   {FashionPartType::Backpack, 23020}}};
  roster::SoldierUtil::CreateAnimal(data, {}, animalContent.Get(), true,
                                    engine::LoadTicket(*this, runnerLoads),
                                    [this](roster::SoldierRunBase& model) { CreateInit(model); });
}

void BeatRunScene::CreateInit(roster::SoldierRunBase& model) {
  constexpr float Size = 2.2f;
  RunBase = &model;
  model.GetTransform().SetLocalRotation({1, 0, 0, 0});
  model.GetTransform().SetLocalScale(Size);
  model.anim->IdleA();
  model.DisableDynamicBones();
  BeatRunBattleManager::Instance()->Init(model);
  // Read after Init, so that the camera starts from wherever Init has left the runner. With the
  // default offset, a runner at (0, 0, 0) puts it at (0, 12, -16).
  initCameraPos = model.GetTransform().GetLocalPosition() + posOffset;
  sceneCamera->GetTransform().SetLocalPosition(initCameraPos);
  sceneCamera->GetTransform().SetLocalEuler(rotOffset);
}

void BeatRunScene::OnLateUpdate() {
  if (!RunBase) return;
  const Vector3 runner = RunBase->GetTransform().GetLocalPosition();
  for (std::size_t i = 0; i < scenery.size(); ++i) {
    const float length = sceneryLengths.at(i);
    // Rounds down to a whole number of lengths: with a length of 50 and the runner at 120, the
    // piece stays at 100 until the runner reaches 150. Each piece needs its own entry in
    // sceneryLengths, since at() throws otherwise, and no length may be 0.
    scenery[i]->SetLocalPosition({0, 0, std::floor(runner.z / length) * length});
  }
  if (!cameraFollow) return;
  sceneCamera->GetTransform().SetLocalPosition(
      {initCameraPos.x, runner.y + posOffset.y, runner.z + posOffset.z});
}

void BeatRunDialog::Show() {
  Dialog::Show();
  beatRunScene = engine::Instantiate(*beatRunScenePrefab).GetComponent<BeatRunScene>();
  beatRunScene->CreateRunner();
  core::AudioController::StopMusic();
  ui->SetActive(false);
  // Kept because OnCombo tints the text and needs this color to restore it.
  comboColor = combo->GetColor();
  core::Bus().Subscribe<BeatRunUpdateCountDownEvent>(Bind<&BeatRunDialog::OnCountDown>(this));
  core::Bus().Subscribe<BeatRunStartRunEvent>(Bind<&BeatRunDialog::OnStartRun>(this));
  core::Bus().Subscribe<BeatRunUpdateScoreEvent>(Bind<&BeatRunDialog::OnScore>(this));
  core::Bus().Subscribe<BeatRunUpdateComboEvent>(Bind<&BeatRunDialog::OnCombo>(this));
  core::Bus().Subscribe<BeatRunCloseAllDialogEvent>(Bind<&BeatRunDialog::OnEnd>(this));
}

void BeatRunDialog::OnCountDown(const BeatRunUpdateCountDownEvent& event) {
  countDown->ShowStep(event.CountDown);
  core::PlatformVibration::Vibrate(
      net::BootConfigManager::Battle->BattleCfg.ShockTime,
      event.CountDown == 0 ? core::ImpactStyle::Heavy : core::ImpactStyle::Rigid);
}

void BeatRunDialog::OnStartRun(const BeatRunStartRunEvent&) {
  countDown->Hide();
  tips->SetActive(false);
  ui->SetActive(true);
  isRunning = true;
}

void BeatRunDialog::OnScore(const BeatRunUpdateScoreEvent& event) {
  score->SetText(std::to_string(event.Score));
}

void BeatRunDialog::OnCombo(const BeatRunUpdateComboEvent& event) {
  constexpr float Small = 0.7f, Large = 1.5f, LargeTime = 0.4f;
  static constexpr engine::Color Pink{1, 0.42f, 0.7f, 1};
  comboObj->GetObject().SetActive(event.Combo > 0);
  // Leaving here also keeps 0, which is divisible by 10, from being highlighted.
  if (event.Combo == 0) return;
  combo->SetText(fmt::format("X{}", event.Combo));
  const bool isRound = event.Combo % 10 == 0;  // highlighted
  // The previous tween may still be running and would compete for the scale. A combo of 20 starts
  // at 1.5 in pink and shrinks to 1 in 0.4 s, while 21 starts at 0.7 and grows to 1 in 0.1 s.
  comboTweener.Kill();
  combo->SetColor(isRound ? Pink : comboColor);
  comboObj->SetLocalScale(isRound ? Large : Small);
  comboTweener = Tween::Scale(*comboObj, 1, isRound ? LargeTime : comboAnimDuration);
}

// Returns true in both cases, but asks about quitting only after OnStartRun, so the event has no
// effect during the countdown.
bool BeatRunDialog::HandleBackEvent() {
  if (isRunning) QuitGame();
  return true;
}

void BeatRunDialog::QuitGame() { BeatRunFlowManager::Instance().QuitClick(); }

void BeatRunDialog::OnDestroyed() {
  // Show instantiates the scene as an object of its own, so it has to be destroyed separately. It
  // is null if Show has not run.
  if (beatRunScene) engine::Destroy(&beatRunScene->GetObject());
}

}  // namespace racer::home
