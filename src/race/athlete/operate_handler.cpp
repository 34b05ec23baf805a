/*
 * Spins modelRoot through tweens stored by kind, at most one of each, and shows the matching
 * effects. A slide outranks a hit: it ends a hit spin and blocks new ones, while an attack may
 * overlap either. A spin's entry is erased before ResetRotate is called, because that method acts
 * only on an empty map; the rotation is thus restored once the last spin is gone.
 */
#include "race/athlete/operate_handler.h"

#include "engine/base/find_value.h"
#include "net/config/boot_config_manager.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/effect_handler.h"
#include "race/effects/game_effect_manager.h"

namespace racer::race {

namespace {

constexpr float HitSeconds = 0.3f;
constexpr const char* SlideEffect = "operate_slide";

// Returns the table row that contains the duration and range of the species' attack.
const net::AnimalBasicInfoCfg& FindBasicInfo(int modelId) {
  // Used for models absent from the table; static, because a reference to it is returned.
  static const net::AnimalBasicInfoCfg unknown{.AtkTime = 80, .AtkRangeRatio = 100};
  const auto& all = net::BootConfigManager::Animal->AnimalBasic;
  const auto* const found = engine::FindValue(all, modelId);
  return found ? *found : unknown;
}

}  // namespace

engine::Tween& OperateHandler::AddTwenner(Spin kind, float seconds, engine::Ease ease) {
  KillTwenner(kind);
  return tweenerDict[kind] =
             engine::Tween::RotateBy(*RunBase.modelRoot, {0, 360, 0}, seconds).SetEase(ease);
}

void OperateHandler::KillTwenner(Spin kind) {
  const auto found = tweenerDict.find(kind);
  if (found == tweenerDict.end()) return;
  // Copied out before the erase, which destroys the map's own handle.
  engine::Tween tween = found->second;
  tweenerDict.erase(found);
  tween.Kill();
}

void OperateHandler::ResetRotate() {
  if (tweenerDict.empty()) RunBase.modelRoot->GetTransform().SetLocalRotation({1, 0, 0, 0});
}

void OperateHandler::StopAllOperate() {
  while (!tweenerDict.empty()) KillTwenner(tweenerDict.begin()->first);
  ResetRotate();
}

void OperateHandler::OperateToAttack() {
  const net::AnimalBasicInfoCfg& info = FindBasicInfo(RunBase.BigAnimalData.ModelId);
  AddTwenner(Spin::Attack, info.AtkTimeConv(), engine::Ease::InOutSine).OnComplete([this] {
    tweenerDict.erase(Spin::Attack);
    ResetRotate();
  });
  GameEffectManager::Instance().ShowEffect("operate_attack", {}, RunBase.modelRoot.Get(),
                                           info.AtkRangeRatioConv());
}

void OperateHandler::OperateBeAttack() {
  if (tweenerDict.contains(Spin::Slide)) return;
  AddTwenner(Spin::BeHit, HitSeconds, engine::Ease::Linear).OnComplete([this] {
    tweenerDict.erase(Spin::BeHit);
    ResetRotate();
  });
}

void OperateHandler::OperateToSlide() {
  KillTwenner(Spin::BeHit);
  // Each loop adds another 360 degrees in 0.3 s, so a slide of 1.5 s makes five turns. It goes on
  // until the tween is killed.
  AddTwenner(Spin::Slide, HitSeconds, engine::Ease::Linear)
      .SetLoops(engine::Endless, engine::LoopType::Incremental);
  // Attached to the parent of modelRoot, so that the effect doesn't turn with the spin.
  BaseEffect* effect =
      GameEffectManager::Instance().ShowEffect(SlideEffect, {}, RunBase.modelRoot->GetParent());
  if (effect) RunBase.EffectHandler->AddEffect(SlideEffect, *effect);
}

void OperateHandler::OperateToSlideEnd() {
  KillTwenner(Spin::Slide);
  // If an attack is still spinning, this does nothing and the attack's completion resets the
  // rotation.
  ResetRotate();
  RunBase.EffectHandler->RecycleEffect(SlideEffect, false);
}

void OperateHandler::OperateToAcc() {
  // Not added to the EffectHandler, so RecycleBaseEffect doesn't end it.
  GameEffectManager::Instance().ShowEffect("Expression_Effect", {}, RunBase.boneBody.Get());
}

}  // namespace racer::race
