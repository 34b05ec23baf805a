/*
 * Turns the beat list of a level into objects along z and reuses those that have been passed. The
 * constructor writes the start, end and group count of the run into the shared battleData.
 * InitScene places the first beats and leaves in StartIndex where StartCreateBeat continues, so it
 * must run first. Beats get their group numbers as they are placed, which relies on a list sorted
 * by position.
 */
#include "home/beat_run/beat_generate_manager.h"

#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/text_form.h"
#include "engine/scene/copy.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/beat_run/beat_view.h"

namespace racer::home {

using engine::Vector3;

namespace {

const BeatRunGameConfig& Config() { return BeatRunConstant::BeatRunGameConfig; }

// Beats that are at most this far apart form a group.
constexpr float GroupLength = 0.1f;

}  // namespace

BeatGenerateManager::BeatGenerateManager(BeatRunBattleData& battleData, const BeatView& beatPrefab,
                                         engine::SceneObject& ground,
                                         engine::Transform& playerTransform)
    : battleData(battleData),
      beatPrefab(beatPrefab),
      ground(&ground),
      playerTransform(&playerTransform),
      levelConfig(core::Context::Services<BeatRunManager>().LevelConfig),
      levelBeatConfig(core::Context::Services<BeatRunManager>().LevelBeatConfig) {
  const auto speed = static_cast<float>(Config().PlayerSpeed);
  // The list needs at least one beat, since `at` throws for an empty one.
  battleData.StartZ = GetBeatPos(0).z;
  battleData.EndZ = GetBeatPos(levelBeatConfig.size() - 1).z;
  // The time at which the runner reaches the first beat, less the delay. With a speed of 10, a
  // first beat at 20 and a delay of 3 seconds it is -1, which means a second of silence before the
  // song.
  battleData.StartTime = battleData.StartZ / speed - Config().BgmDelayTime;
  battleData.BeatCount = static_cast<std::int32_t>(levelBeatConfig.size());
  battleData.GroupCount = GetGroupCount();
}

float BeatGenerateManager::GetVerticalBySample(float beat) const {
  // Units per second divided by beats per second: at a speed of 10 and 120 beats per minute, a
  // beat is 5 units long.
  return static_cast<float>(Config().PlayerSpeed) / (static_cast<float>(levelConfig.Bpm) / 60) *
         beat;
}

Vector3 BeatGenerateManager::GetBeatPos(std::size_t index) const {
  Vector3 place;
  engine::ParseText(levelBeatConfig.at(index).Location, place);
  return {place.x, place.y, GetVerticalBySample(place.z)};
}

// Counts the groups in the same way as SetGroupId.
std::int32_t BeatGenerateManager::GetGroupCount() const {
  std::int32_t count = 0;
  float last = 0;
  for (std::size_t i = 0; i < levelBeatConfig.size(); ++i) {
    const float z = GetBeatPos(i).z;
    // Compares with the first beat of the group, not the previous beat, so groups do not chain:
    // beats at 0, 0.08 and 0.16 make two groups.
    if (count > 0 && std::abs(z - last) <= GroupLength) continue;
    ++count;
    last = z;
  }
  return count;
}

void BeatGenerateManager::InitScene() {
  bool isNear = true;
  for (std::size_t i = 0; i < levelBeatConfig.size() && isNear; ++i) {
    const Vector3 place = GetBeatPos(i);
    CreateBeat(place);
    battleData.StartIndex = static_cast<std::int32_t>(i) + 1;
    // Tested after placing, so the first beat beyond the distance is placed as well.
    isNear = place.z <= battleData.StartZ + Config().InitBeatPosZ;
  }
}

engine::Task<> BeatGenerateManager::StartCreateBeat() {
  for (auto i = static_cast<std::size_t>(battleData.StartIndex); i < levelBeatConfig.size(); ++i) {
    const Vector3 place = GetBeatPos(i);
    // Done before the wait, so the point is known while the runner is still far away.
    MarkColorChange(i);
    const auto isNear = [this, z = place.z] {
      // Without a player no beat is near, and the loop waits until its task ends.
      return playerTransform && z - playerTransform->GetLocalPosition().z < Config().InitBeatPosZ;
    };
    while (!isNear()) co_await engine::NextFrame();
    CreateBeat(place);
    lastPoint = place.z;
  }
}

void BeatGenerateManager::MarkColorChange(std::size_t index) {
  const Vector3 place = GetBeatPos(index);
  const float sixteenth = GetVerticalBySample(0.25f);
  constexpr float Pause = 16;  // in sixteenth notes
  constexpr float NearSide = 1;
  const float way = place.z - lastPoint;
  // A beat is part of a fast run if it follows within a sixteenth note, a quarter of a beat, and
  // at most 1 unit to the side. At 5 units per beat that is 1.25 units, and a pause must be longer
  // than 20.
  const bool isFastRun =
      way <= sixteenth && index > 0 && std::abs(GetBeatPos(index - 1).x - place.x) <= NearSide;
  if (isFastRun || way > Pause * sixteenth) changeColorPoints.push_back(place.z);
}

void BeatGenerateManager::CreateBeat(Vector3 place) {
  engine::Ref<BeatView> beat;
  if (allBeat.empty()) {
    beat = &engine::Instantiate(beatPrefab, ground.Get());
    // Only new objects are listed, so Release destroys each once, whether it is in use or waiting
    // for reuse.
    allObjects.push_back(&beat->GetObject());
  } else {
    beat = allBeat.front();
    allBeat.pop_front();
  }
  beat->GetTransform().SetLocalPosition(place);
  beat->Init(SetGroupId(place.z), [this](BeatView& used) { RecycleBeat(used); });
}

std::int32_t BeatGenerateManager::SetGroupId(float z) {
  if (groups.empty() || std::abs(z - battleData.CurrentBeatZ) > GroupLength) {
    battleData.CurrentBeatZ = z;
    groups[++battleData.CurrentGroupId] = z;
  }
  return battleData.CurrentGroupId;
}

float BeatGenerateManager::GetNextBeatZ(std::int32_t groupId) const {
  // Also returned while the next group is not placed yet, so that it does not count as missed.
  constexpr float FarAway = 10000;
  return engine::GetValue(groups, groupId + 1, FarAway);
}

void BeatGenerateManager::RecycleBeat(BeatView& beat) {
  // Parks the beat far off the lane instead of destroying it; CreateBeat moves it back.
  beat.GetTransform().SetLocalPosition(Vector3(999));
  allBeat.push_back(&beat);
}

void BeatGenerateManager::Release() {
  for (const auto& object : allObjects) engine::Destroy(object);
  allObjects.clear();
  allBeat.clear();
}

}  // namespace racer::home
