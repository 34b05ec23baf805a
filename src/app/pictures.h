#pragma once

#include "app/options.h"
#include "engine/host/host.h"

namespace racer::app {

// Creates an offscreen host without sound.
std::unique_ptr<engine::Host> MakePictureHost(engine::Vector2 size);

// Draws the dialog, model or other thing that options.picture names, to the file options.out. If
// the name is unknown, throws an error that suggests similar names.
void DrawPicture(const Options& options);
// Draws all dialogs with all their samples on one sheet.
void DrawSheet(const Options& options);

}  // namespace racer::app
