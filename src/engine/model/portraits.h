#pragma once

#include <string_view>

#include "engine/render/texture.h"

namespace racer::engine {

// Small images of 3D models, for icons. A portrait's name is that of a prop with an optional tilt
// in degrees ("Sofa", "ItemRocket/40"), or of an athlete with an optional skin and fashion items
// ("RedPanda/8020832/HatCap,TieBow").

// Creates the portrait's sprite, or returns null if there is no such model. The sprite is
// transparent until the portrait has been drawn, a few frames later.
Sprite* CreatePortrait(std::string_view name);

// Draws all portraits that have been created but not drawn yet, without waiting for later frames.
// Returns false if there were none.
bool DrawMissingPortraits();

}  // namespace racer::engine
