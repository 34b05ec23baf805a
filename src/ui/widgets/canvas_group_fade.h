#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"

namespace racer::ui {

// Fades a group in or out. It lets touches through as soon as it begins to go, and catches them
// when it is there.
engine::Tween SetCanvasGroupActiveAnim(engine::CanvasGroup& canvasGroup, bool active, float time,
                                       engine::Ease ease = engine::DefaultEase,
                                       std::function<void()> onCompleteAction = nullptr);

}  // namespace racer::ui
