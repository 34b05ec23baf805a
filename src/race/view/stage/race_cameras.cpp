// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/stage/race_cameras.h"

namespace racer::race {

// Setup and the switching calls leave the current camera type as it is, None at first.
// GetCameraBase and GetCurrentUseCamera return null, which callers must allow for, and
// IsPresentFrame is false for every frame.
void GameCameraPlayerFollow::Setup() {}
void GameCameraPlayerFollow::EnableCamera() {}
void GameCameraPlayerFollow::DisableCamera() {}
void GameCameraManager::Setup() {}
void GameCameraManager::ChangeCamera(GameCameraType type) {}
void GameCameraManager::ChangeToRunningCamera() {}
GameCameraBase* GameCameraManager::GetCameraBase(GameCameraType type) const { return {}; }
engine::Camera* GameCameraManager::GetCurrentUseCamera() const { return {}; }
bool GameCameraManager::IsPresentFrame(int frameId) { return {}; }

}  // namespace racer::race
