#include "core/loading/loading.h"

#include "engine/loop/time.h"
#include "engine/ui/shape.h"

namespace racer::core {

RACER_COMPONENT(Loading);

void Loading::SetLoadingUiType(LoadingUiType value) {
  type = value;
  for (auto* dot : dots->GetComponentsInChildren<engine::Shape>()) {
    dot->SetFill(type == LoadingUiType::LightDot ? "white" : "ink");
  }
}

void Loading::OnUpdate() {
  constexpr float jumpsASecond = 0.9f, height = 26, delay = 0.14f;
  float phase = static_cast<float>(std::fmod(engine::Time::UnscaledNow() * jumpsASecond, 1.0));
  for (const engine::SceneObject* dot : dots->GetChildren()) {
    // Each dot jumps in the first half of a cycle and rests in the second.
    dot->GetRect()->SetAnchoredY(std::max(0.0f, std::sin(phase * 2 * engine::Pi)) * height);
    phase -= delay;
  }
}

}  // namespace racer::core
