/*
 * Shows effects by template name and reuses the ended ones. Both ShowEffect overloads take an
 * object from PopEffect, scale and place it, and then call Play. When the effect ends,
 * BaseEffect::Recycle hands it to PushEffect under the name it was popped with.
 */
#include "race/effects/game_effect_manager.h"

#include "engine/data/asset_files.h"
#include "engine/data/templates.h"
#include "engine/task/waits.h"
#include "ui/loading/scene_mag.h"
#include "ui/pools/object_pool.h"

namespace racer::race {

RACER_COMPONENT(GlobalEffectStocker);
RACER_COMPONENT(NormalEffectStocker);

using EffectPool = ui::ObjectPool<BaseEffect>;

namespace {

constexpr std::string_view Folder = "Race/effects/";

engine::Task<> ReadEffects() {
  constexpr std::string_view Files = "templates/", Extension = ".xml";
  for (const std::string& file :
       engine::ListAssetFiles(fmt::format("{}{}", Files, Folder), Extension)) {
    // The leading folder and the extension are cut off, so templates/Race/effects/a.xml becomes
    // Race/effects/a. The result is ignored, because the call is made only to load the template.
    engine::FindTemplate(
        std::string_view(file).substr(Files.size(), file.size() - Files.size() - Extension.size()));
    // Reading one template per frame spreads the load instead of stalling a single frame.
    co_await engine::NextFrame();
  }
}

}  // namespace

void NormalEffectStocker::OnCreated() {
  MonoSingleton::OnCreated();
  engine::StartTask(*this, ReadEffects());
}

bool GameEffectManager::HasEffect(const std::string& type) {
  return engine::FindTemplate<BaseEffect>(fmt::format("{}{}", Folder, type)) != nullptr;
}

BaseEffect* GameEffectManager::ShowEffect(const std::string& type, engine::Vector3 pos,
                                          engine::SceneObject* parent, float scale) {
  // A parent that is no longer alive counts as none. Then pos is a world position and the effect
  // goes below the current scene.
  const bool hasParent = parent && parent->IsAlive();
  BaseEffect* effect =
      EffectCacheAsset::PopEffect(type, hasParent ? parent : ui::SceneMag::Instance().GetCurrent());
  if (!effect) return nullptr;
  effect->SetScale(scale);
  if (hasParent) {
    effect->GetTransform().SetLocalPosition(pos);
    effect->GetTransform().SetRotation(parent->GetTransform().GetRotation());
  } else {
    effect->GetTransform().SetPosition(pos);
  }
  // Play comes last, because it activates the object and its particles should start at the final
  // place and size.
  effect->Play();
  return effect;
}

BaseEffect* GameEffectManager::ShowEffect(const std::string& type, engine::Vector3 pos, float scale,
                                          const engine::Quaternion& rotation) {
  BaseEffect* effect = EffectCacheAsset::PopEffect(type, ui::SceneMag::Instance().GetCurrent());
  if (!effect) return nullptr;
  effect->SetScale(scale);
  effect->GetTransform().SetPosition(pos);
  effect->GetTransform().SetRotation(rotation);
  effect->Play();
  return effect;
}

BaseEffect* EffectCacheAsset::PopEffect(const std::string& effectName,
                                        engine::SceneObject* parent) {
  const auto* source =
      engine::FindOptionalTemplate<BaseEffect>(fmt::format("{}{}", Folder, effectName));
  if (!source) return nullptr;
  EffectPool::AddObjectPrefab(effectName, source);
  BaseEffect* effect = EffectPool::PopObject(effectName, parent);
  if (!effect) return nullptr;
  // A pooled object may still be below a stocker, so without a new parent it is detached.
  if (!parent) effect->GetObject().SetParent(nullptr, false);
  // Recycle needs this name to return the object to the right pool, and does nothing without it.
  effect->SetupRecycle(effectName);
  return effect;
}

void EffectCacheAsset::PushEffect(const std::string& effectName, BaseEffect& effect) {
  engine::Ref<engine::Component> stocker;
  // The flag decides only the parent object. The pool itself is chosen by name in both cases.
  if (effect.global) {
    stocker = GlobalEffectStocker::Instance();
  } else {
    stocker = NormalEffectStocker::Instance();
  }
  if (stocker) effect.GetObject().SetParent(&stocker->GetObject(), false);
  EffectPool::PushObject(effectName, &effect);
}

}  // namespace racer::race
