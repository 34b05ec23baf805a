#pragma once

#include <memory>

#include "engine/base/singleton.h"
#include "engine/task/task.h"
#include "home/beat_run/beat_generate_manager.h"

namespace racer::roster {
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::home {

class BeatRunLightManager;

// Directs a run of the beat run: counts down, lets runner, music and beats begin together, makes
// points and combos of what he touches, and tells the server how it ended.
class BeatRunBattleManager : public engine::MonoSingleton<BeatRunBattleManager> {
 public:
  static constexpr int executionOrder =
      -1;  // judges what the runner has reached before he moves on

  void Init(roster::SoldierRunBase& runner);

  // Of a touched beat's group, in this order: the score goes by the combo before it.
  void UpdateScore(std::int32_t groupId);
  void UpdateCombo(std::int32_t groupId);
  void UpdateHit(std::int32_t groupId) { BattleData.CurrentPlayerGroupId = groupId; }
  // Where the group lies that the runner meets next.
  float GetNextBeatZ() const;

  // The run is lost.
  void QuitGame();

  const BeatRunBattleData& GetBattleData() const { return BattleData; }

  void OnCreated() override;
  void OnUpdate() override;
  void OnFixedUpdate() override;
  void OnDestroyed() override;

 private:
  engine::Task<> CountDown();
  void GameStart(const BeatRunStartRunEvent&);
  void JudgeMiss(float runnerZ);
  void StopGame();
  void Release();

  engine::Ref<engine::SceneObject> ground;      // of the beats
  engine::Ref<engine::SceneObject> beatPrefab;  // a BeatView

  engine::Ref<roster::SoldierRunBase> player;
  std::unique_ptr<BeatGenerateManager> beatGenerateManager;
  std::unique_ptr<BeatRunLightManager> beatRunLightManager;
  BeatRunBattleData BattleData;
  BeatRunBattleRecord BattleRecord;
  bool gameStart = false, isGameOver = false;

  BOOST_DESCRIBE_CLASS(BeatRunBattleManager, (Component), (), (), (ground, beatPrefab))
};

}  // namespace racer::home
