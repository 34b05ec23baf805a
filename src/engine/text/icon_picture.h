#pragma once

#include "engine/text/font.h"
#include "engine/text/icons.h"

namespace racer::engine {

// Draws an icon that is not an emoji: letters on a square in a face's colors, or a plain color.
GlyphImage DrawIcon(const IconLook& look);
GlyphImage DrawDisc();  // white

}  // namespace racer::engine
