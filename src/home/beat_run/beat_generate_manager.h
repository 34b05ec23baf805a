#pragma once

#include <deque>
#include <map>

#include "engine/scene/transform.h"
#include "engine/task/task.h"
#include "home/beat_run/beat_run_data.h"

namespace racer::home {

class BeatView;

// Places the beats of a song on the lane, a few seconds ahead of the runner. The runner's speed is
// constant, so a beat's position corresponds to its time.
class BeatGenerateManager {
 public:
  BeatGenerateManager(BeatRunBattleData& battleData, const BeatView& beatPrefab,
                      engine::SceneObject& ground, engine::Transform& playerTransform);

  // Places the beats near the start.
  void InitScene();
  // Places the other beats as the runner approaches. Await it in a task of the component that
  // controls the run, so that it ends with the run.
  engine::Task<> StartCreateBeat();

  // Returns the position of the group after `groupId`, or a very distant one if there is none.
  float GetNextBeatZ(std::int32_t groupId) const;
  // The positions at which the lights change color: in fast passages and after pauses.
  const std::vector<float>& GetChangeColorPoints() const { return changeColorPoints; }

  // Destroys all beats.
  void Release();

 private:
  float GetVerticalBySample(float beat) const;
  engine::Vector3 GetBeatPos(std::size_t index) const;
  std::int32_t GetGroupCount() const;
  void CreateBeat(engine::Vector3 place);
  std::int32_t SetGroupId(float z);
  void RecycleBeat(BeatView& beat);
  void MarkColorChange(std::size_t index);

  BeatRunBattleData& battleData;
  const BeatView& beatPrefab;
  engine::Ref<engine::SceneObject> ground;
  engine::Ref<engine::Transform> playerTransform;
  const BeatRunLevelConfig levelConfig;
  const std::vector<BeatRunBeatConfig> levelBeatConfig;

  std::map<std::int32_t, float> groups;       // positions by group ID
  std::deque<engine::Ref<BeatView>> allBeat;  // used beats, for reuse
  std::vector<engine::Ref<engine::SceneObject>> allObjects;
  std::vector<float> changeColorPoints;
  float lastPoint = 0;
};

}  // namespace racer::home
