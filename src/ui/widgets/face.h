#pragma once

#include <string_view>

#include "engine/scene/scene_object.h"

namespace racer::ui {

// Applies another face of the style guide to a kit part: to its surface and the texts on it.
//   ApplyFace(*claimButton, "stone");
void ApplyFace(engine::SceneObject& surface, std::string_view face);

}  // namespace racer::ui
