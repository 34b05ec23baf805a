#pragma once

#include <array>

#include "net/config/boot_config_manager.h"
#include "net/config/race_records.h"

namespace racer::race {

using net::GameCoreConfig;

// The race's tunable values. Values from the battle table are converted to the units that the code
// uses.
struct GameCoreSetting {
  static constexpr const char* TileMapLayerName = "TileMap";
  static constexpr int TileMapLayer = 23;               // the ground that athletes run on
  static constexpr float SliderLerpInterpolation = 10;  // how fast progress bars follow, per second
  // Smoothing times in seconds.
  static constexpr float AthleteMoveSmoothSpeed = 0.2f, CameraFollowSmoothSpeed = 0.5f;
  static constexpr float AthleteSmoothRotateSpeed = 15;  // smoothing rate per second
  static constexpr int VictoryRanking = 3;               // the last rank that counts as a win
  // Models without sweat and trail while they use their skill.
  static constexpr std::array NotSkillEffect{402, 302};

  static const GameCoreConfig& CoreConfig() { return net::BootConfigManager::Battle->BattleCfg; }
  static int FrameTimeMs() { return CoreConfig().FrameTime; }
  static float FrameTimeSeconds() { return static_cast<float>(FrameTimeMs()) * 0.001f; }
  static int MaxFrameInterpolation() { return CoreConfig().MaxFrameInterpolation; }
  static int MaxPingTime() { return MaxFrameInterpolation() * FrameTimeMs(); }  // milliseconds
  static int RunStartFrame() { return CoreConfig().StartRunFrame; }
  static int TowardsMax() { return CoreConfig().TowardsMax; }
  static float FovMaxScale() { return Percent(CoreConfig().FovMaxScale); }
  static int OperateArea() { return CoreConfig().OperateArea; }
  static float CameraLockTargetPanMax() { return Percent(CoreConfig().CameraLockTargetPanMax); }
  static float CameraLockTargetPanLerp() { return Percent(CoreConfig().CameraLockTargetPanLerp); }
  static float CameraTrackOffsetRange() { return Percent(CoreConfig().CameraTrackOffsetRange); }

 private:
  static float Percent(int value) { return static_cast<float>(value) * 0.01f; }
};

}  // namespace racer::race
