#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"

namespace racer::ui {

// Fades a group in or out. The group blocks touches only while it is fully visible.
engine::Tween SetCanvasGroupActiveAnim(engine::CanvasGroup& canvasGroup, bool active, float time,
                                       engine::Ease ease = engine::DefaultEase,
                                       std::function<void()> onCompleteAction = nullptr);

}  // namespace racer::ui
