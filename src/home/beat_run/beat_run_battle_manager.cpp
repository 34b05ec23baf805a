/*
 * Runs one song from the countdown to the result. Init builds the beats and lights and starts
 * CountDown, whose start event sets gameStart; before that, the update methods do nothing. From
 * then on OnUpdate judges misses and watches for the last beat, while UpdateScore and UpdateCombo
 * record hits in BattleData. The run ends through StopGame after the music has faded, or through
 * QuitGame, and both finish with Release, which destroys this object.
 */
#include "home/beat_run/beat_run_battle_manager.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/data/assets.h"
#include "engine/render/material.h"
#include "home/beat_run/beat_run_audio_controller.h"
#include "home/beat_run/beat_run_flow_manager.h"
#include "home/beat_run/beat_run_light_manager.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/beat_run/beat_run_screens.h"
#include "home/beat_run/beat_view.h"
#include "home/beat_run/player_controller.h"
#include "roster/model/soldier_run_base.h"

namespace racer::home {

RACER_COMPONENT(BeatRunBattleManager);

using core::Bus;
using core::Context;

void BeatRunBattleManager::OnCreated() {
  MonoSingleton::OnCreated();
  Bus().Subscribe<BeatRunStartRunEvent>(engine::Bind<&BeatRunBattleManager::GameStart>(this));
}

void BeatRunBattleManager::Init(roster::SoldierRunBase& runner) {
  player = &runner;
  auto& material = *engine::Ref(engine::FindAsset<engine::Material>("BeatMaterial"));
  auto& beat = beatPrefab->Require<BeatView>();
  // Must precede InitScene, which copies the prefab. The light manager below gets the same
  // material.
  beat.InitMaterial(material);
  BattleData.LevelId = Context::Services<BeatRunManager>().LevelConfig.LevelId;
  // The constructor also fills in the StartTime that the runner's position and CountDown need.
  beatGenerateManager =
      std::make_unique<BeatGenerateManager>(BattleData, beat, *ground, runner.GetTransform());
  beatGenerateManager->InitScene();
  beatRunLightManager =
      std::make_unique<BeatRunLightManager>(BattleData, *beatGenerateManager, material, *ground);
  const auto speed = static_cast<float>(BeatRunConstant::BeatRunGameConfig.PlayerSpeed);
  // Makes the runner's z equal to speed times song time: with a StartTime of -1 and a speed of 10
  // it starts at -10 and should pass 0 as the silence ends.
  runner.GetTransform().SetLocalPosition({0, 0, BattleData.StartTime * speed});
  engine::StartTask(*this, CountDown());
}

engine::Task<> BeatRunBattleManager::CountDown() {
  const std::string song = Context::Services<BeatRunManager>().LevelConfig.LevelBgmName;
  const float start = BattleData.StartTime;
  // At most one of the two times is above 0: a start of 3 skips 3 seconds of the song, and a start
  // of -1 delays it by one second.
  BeatRunAudioController::Instance()->LoadMusic(song, std::max(start, 0.0f), std::max(-start, 0.0f),
                                                1);
  Bus().Publish(BeatRunUpdateCountDownEvent{1});
  co_await engine::Seconds(1);
  Bus().Publish(BeatRunUpdateCountDownEvent{0});
  co_await engine::Seconds(1);
  Bus().Publish(BeatRunStartRunEvent{});
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxWhistleNormal);
  player->GetObject().AddComponent<PlayerController>().Setup(*player);
  BeatRunAudioController::Instance()->PlayMusic();
  co_await beatGenerateManager->StartCreateBeat();
}

void BeatRunBattleManager::GameStart(const BeatRunStartRunEvent&) { gameStart = true; }

void BeatRunBattleManager::OnUpdate() {
  if (!gameStart || !player) return;
  const float runnerZ = player->GetTransform().GetLocalPosition().z;
  JudgeMiss(runnerZ);
  // The exchange is reached only beyond the last beat and lets the fade start just once, although
  // this runs again in each frame until the fade is over.
  if (runnerZ <= BattleData.EndZ || std::exchange(isGameOver, true)) return;
  BeatRunAudioController::Instance()->StopMusicFade([this] { StopGame(); });
}

void BeatRunBattleManager::OnFixedUpdate() {
  if (gameStart && player) beatRunLightManager->LogicUpdate(player->GetTransform());
}

float BeatRunBattleManager::GetNextBeatZ() const {
  return beatGenerateManager->GetNextBeatZ(BattleData.CurrentPlayerGroupId);
}

void BeatRunBattleManager::JudgeMiss(float runnerZ) {
  // A group is missed once the runner is more than 1 unit past it and CurrentPlayerGroupId still
  // names the group before. Each call handles one group at most.
  if (runnerZ <= GetNextBeatZ() + 1) return;
  BattleData.Combo = 0;
  Bus().Publish(BeatRunUpdateComboEvent{0});
  ++BattleData.CurrentPlayerGroupId;
}

// Each beat earns the same share of the basic score. The first beat of each group also earns a
// bonus that grows with the combo.
void BeatRunBattleManager::UpdateScore(std::int32_t groupId) {
  const net::BestScoreRule& rule = net::BootConfigManager::BeatRun->bestScoreRule;
  const auto groupCount = static_cast<float>(BattleData.GroupCount);
  // Call this before UpdateCombo for the same beat. Afterwards LastComboGroupId equals the group,
  // and its first beat would get no bonus either.
  const float combo = groupId == BattleData.LastComboGroupId ? 0 : BattleData.Combo;
  // With 5 groups and a weightScore of 1000, each step of the combo is worth 50, so combos of 0 to
  // 4 add 500 in total.
  BattleData.BeatRunScore +=
      static_cast<float>(rule.basicScore) / static_cast<float>(BattleData.BeatCount) +
      combo * (static_cast<float>(rule.weightScore) / (groupCount * (groupCount - 1)));
  Bus().Publish(BeatRunUpdateScoreEvent{static_cast<std::int32_t>(BattleData.BeatRunScore)});
}

void BeatRunBattleManager::UpdateCombo(std::int32_t groupId) {
  if (groupId == BattleData.LastComboGroupId) return;
  // After group 4 with a combo of 2, another beat of group 4 changes nothing, group 5 gives 3, and
  // group 6 starts again at 1.
  const bool goesOn = groupId == BattleData.LastComboGroupId + 1;
  BattleData.Combo = goesOn ? BattleData.Combo + 1 : 1;
  BattleData.LastComboGroupId = groupId;
  BattleRecord.MaxCombo = std::max(BattleRecord.MaxCombo, BattleData.Combo);
  Bus().Publish(BeatRunUpdateComboEvent{BattleData.Combo});
}

void BeatRunBattleManager::StopGame() {
  BeatRunManager& activity = Context::Services<BeatRunManager>();
  // Read before the result is sent, so that the run is compared with the earlier best.
  const std::int32_t best = activity.GetBestScore(BattleData.LevelId);
  const auto score = static_cast<std::int32_t>(BattleData.BeatRunScore);
  BattleRecord.LevelId = BattleData.LevelId;
  BattleRecord.Score = std::clamp(score, 0, BeatRunManager::MaxScore);
  BattleRecord.Grade = BeatRunManager::GetGrade(score).second;
  BattleRecord.LevelName = activity.LevelConfig.LevelBgmName;
  BattleRecord.IsNewRecord = BattleData.BeatRunScore > static_cast<float>(best);
  // The longest combo possible, as each group counts once.
  BattleRecord.FullCombo = BattleData.GroupCount;
  // Sends the higher of both scores, so a weaker run does not replace the best.
  activity.BeatRunFinishReq(std::max(BattleRecord.Score, best));
  // Must come before the result dialog opens, or it would be told to close as well.
  Bus().Publish(BeatRunCloseAllDialogEvent{});
  // The callback does not capture this manager, which is released before the player leaves the
  // dialog.
  core::Open<GameOverDialog>(
      GameOverDialogCtx{{}, [] { BeatRunFlowManager::Instance().EnterMenu(); }, BattleRecord});
  Release();
}

void BeatRunBattleManager::QuitGame() {
  BeatRunAudioController::Instance()->StopMusic();
  // The song had reached its end, so the result still counts. StopMusic has cancelled the fade
  // that would have called StopGame, so it is called here.
  if (isGameOver) return StopGame();  // the song was only fading out
  Bus().Publish(BeatRunCloseAllDialogEvent{});
  BeatRunFlowManager::Instance().EnterMenu();
  Release();
}

void BeatRunBattleManager::OnDestroyed() { Release(); }

// Runs only once. Removes the PlayerController, because the athlete's model is reused.
void BeatRunBattleManager::Release() {
  // Clearing `player` first makes later calls return at once, including the one from OnDestroyed
  // that follows from destroying the object below. It also stops the update methods.
  const auto runner = std::exchange(player, nullptr);
  if (!runner) return;
  engine::Destroy(runner->GetComponent<PlayerController>());
  if (beatRunLightManager) beatRunLightManager->Release();
  if (beatGenerateManager) beatGenerateManager->Release();
  engine::Destroy(&GetObject());
}

}  // namespace racer::home
