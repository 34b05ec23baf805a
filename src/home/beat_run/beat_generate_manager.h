#pragma once

#include <deque>
#include <map>

#include "engine/scene/transform.h"
#include "engine/task/task.h"
#include "home/beat_run/beat_run_data.h"

namespace racer::home {

class BeatView;

// Lays a song onto the lane, some seconds ahead of the runner. He covers the same way in each
// second, so a beat's place is its time.
class BeatGenerateManager {
 public:
  BeatGenerateManager(BeatRunBattleData& battleData, const BeatView& beatPrefab,
                      engine::SceneObject& ground, engine::Transform& playerTransform);

  // What is near at the start.
  void InitScene();
  // The rest, as the runner comes nearer. Ends with the run, whose component must start it.
  engine::Task<> StartCreateBeat();

  // Where the group after that one lies; far away when there is none.
  float GetNextBeatZ(std::int32_t groupId) const;
  // Where the lights change their colour: in fast runs and after pauses.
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

  std::map<std::int32_t, float> groups;       // their places
  std::deque<engine::Ref<BeatView>> allBeat;  // free ones
  std::vector<engine::Ref<engine::SceneObject>> allObjects;
  std::vector<float> changeColorPoints;
  float lastPoint = 0;
};

}  // namespace racer::home
