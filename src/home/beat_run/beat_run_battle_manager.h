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

// Controls a run of the beat run. Counts down, starts the runner, the music and the beats together,
// computes the score and the combo, and reports the result to the server.
class BeatRunBattleManager : public engine::MonoSingleton<BeatRunBattleManager> {
 public:
  static constexpr int executionOrder = -1;  // before PlayerController moves the runner on

  void Init(roster::SoldierRunBase& runner);

  // Call these for each touched beat, in this order, because the score depends on the combo before
  // the beat.
  void UpdateScore(std::int32_t groupId);
  void UpdateCombo(std::int32_t groupId);
  void UpdateHit(std::int32_t groupId) { BattleData.CurrentPlayerGroupId = groupId; }
  // Returns the position of the next group.
  float GetNextBeatZ() const;

  // Ends the run, without a result unless the runner has passed the last beat.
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

  engine::Ref<engine::SceneObject> ground;      // parent of the beats
  engine::Ref<engine::SceneObject> beatPrefab;  // has a BeatView

  engine::Ref<roster::SoldierRunBase> player;
  std::unique_ptr<BeatGenerateManager> beatGenerateManager;
  std::unique_ptr<BeatRunLightManager> beatRunLightManager;
  BeatRunBattleData BattleData;
  BeatRunBattleRecord BattleRecord;
  bool gameStart = false, isGameOver = false;

  BOOST_DESCRIBE_CLASS(BeatRunBattleManager, (Component), (), (), (ground, beatPrefab))
};

}  // namespace racer::home
