/*
 * Sets one color on the model's skinned meshes and returns them to white when a countdown runs out
 * or on request; a new tint first cancels the pending countdown, so an old timer can't cut it
 * short.
 */
#include "race/athlete/effect_color_handler.h"

#include "engine/task/waits.h"
#include "race/athlete/athlete_runner.h"

namespace racer::race {

void EffectColorHandler::ChangeColor(const engine::Color& color, float seconds) {
  engine::StopTask(std::exchange(countdown, 0));
  isTinted = true;
  SetColor(color);
  // With 0 seconds the tint stays until the next tint or a reset.
  if (seconds > 0) countdown = engine::StartTask(RunBase, CountDown(seconds));
}

engine::Task<> EffectColorHandler::CountDown(float seconds) {
  co_await engine::Seconds(seconds);
  // Cleared first, so that ResetAllColor doesn't stop the very task it is running in.
  countdown = 0;
  ResetAllColor();
}

void EffectColorHandler::ResetAllColor() {
  engine::StopTask(std::exchange(countdown, 0));
  if (std::exchange(isTinted, false)) SetColor({1, 1, 1, 1});
}

void EffectColorHandler::SetColor(const engine::Color& color) {
  for (engine::SkinnedMeshRenderer* mesh : RunBase.GetSkinMeshes()) {
    mesh->GetOwnMaterial().color = color;
  }
}

}  // namespace racer::race
