#include "ui/toolkit/anim_event_helper.h"

#include "engine/animation/animator.h"

namespace racer::ui {

RACER_COMPONENT(AnimEventHelper);

void AnimEventHelper::OnCreated() {
  if (auto* animator = GetComponent<engine::Animator>()) {
    animator->clipEvent += engine::Bind<&AnimEventHelper::InvokeEvent>(this);
  }
}

void AnimEventHelper::RegisterEvent(const std::string& key, engine::Delegate<void()> action) {
  actionDict[key] = std::move(action);
}

void AnimEventHelper::InvokeEvent(const std::string& key) {
  const auto found = actionDict.find(key);
  // Calls a copy, because the action may register its own replacement.
  if (found != actionDict.end()) engine::Delegate<void()>(found->second)();
}

}  // namespace racer::ui
