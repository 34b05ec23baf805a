#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {
class SceneObject;
}
namespace racer::app {

// Finds where the running game can be touched, by the names of objects in their templates. Used to
// play like a player: what is hidden, covered or off the screen cannot be touched.

// Returns the point of the screen at which the first object of that name can be touched.
// "shop/agreeBtn" is an "agreeBtn" anywhere below a "shop". Also finds objects in 3D scenes.
std::optional<engine::Vector2> FindTouchPoint(std::string_view name);

struct Button {
  std::string name;  // with its parent: "ShopDialog/agreeBtn"
  engine::Vector2 place{0};
  const engine::SceneObject* object = nullptr;  // valid until the next frame
};
// Returns all buttons that can be touched now.
std::vector<Button> FindButtons();

}  // namespace racer::app
