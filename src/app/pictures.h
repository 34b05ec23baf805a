#pragma once

#include "app/options.h"
#include "engine/host/host.h"

namespace racer::app {

// An offscreen host that needs no sound.
std::unique_ptr<engine::Host> MakePictureHost(engine::Vector2 size);

// Draws what the options name to their file. Throws, with the names that come near, when there is
// nothing of that name.
void DrawPicture(const Options& options);
// All dialogs with all their samples on one sheet.
void DrawSheet(const Options& options);

}  // namespace racer::app
