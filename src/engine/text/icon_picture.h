#pragma once

#include "engine/text/font.h"
#include "engine/text/icons.h"

namespace racer::engine {

// Draws an icon that is no emoji: letters on a square of their face's colours, or a plain colour.
GlyphImage DrawIcon(const IconLook& look);
GlyphImage DrawDisc();  // white

}  // namespace racer::engine
