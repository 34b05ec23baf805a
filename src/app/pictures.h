#pragma once

#include "app/options.h"
#include "engine/host/host.h"

namespace racer::app {

// Creates an offscreen host without sound.
std::unique_ptr<engine::Host> MakePictureHost(engine::Vector2 size);

// Draws what options.picture names to options.out. Throws if there is nothing of that name, and
// suggests similar names.
void DrawPicture(const Options& options);
// Draws all dialogs with all their samples on one sheet.
void DrawSheet(const Options& options);

}  // namespace racer::app
