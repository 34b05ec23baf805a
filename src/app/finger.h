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

// Where a finger reaches the running game, by the names that things bear in their templates. For
// who plays as players do: what is hidden, covered or outside the screen cannot be touched.

// The point of the screen at which the first such thing can be touched: "agreeBtn", or
// "shop/agreeBtn" for one that stands below a "shop". Things of the 3D scenes have names, too.
std::optional<engine::Vector2> FindPlace(std::string_view name);

struct Button {
  std::string name;  // with what it stands on: "ShopDialog/agreeBtn"
  engine::Vector2 place{0};
  const engine::SceneObject* object = nullptr;  // good until the next frame
};
// All that can be touched now.
std::vector<Button> FindButtons();

}  // namespace racer::app
