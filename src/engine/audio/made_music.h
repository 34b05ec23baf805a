#pragma once

#include <functional>
#include <string>

#include "engine/audio/audio_clip.h"

namespace racer::engine {

// Makes a piece of music, or reads what an earlier start has made and kept: making takes longer
// than the rest of the game's start. What was made from another origin is made anew. For any
// thread.
Sound GetMadeMusic(const std::string& name, const std::string& origin,
                   const std::function<Sound()>& make);

}  // namespace racer::engine
