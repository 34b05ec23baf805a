#pragma once

#include <string_view>

#include "engine/scene/scene_object.h"

namespace racer::ui {

// Gives a part of the kit another face of the style guide: its surface, and the texts on it.
//   WearFace(*claimButton, "stone");
void WearFace(engine::SceneObject& surface, std::string_view face);

}  // namespace racer::ui
