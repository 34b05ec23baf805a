#pragma once

#include <functional>
#include <string>

#include "engine/audio/audio_clip.h"

namespace racer::engine {

// Renders a piece of music, or reads it from the cache, because rendering takes longer than the
// rest of the startup. Renders it again if `origin`, the data it is made from, has changed.
// Thread-safe.
Sound GetCachedMusic(const std::string& name, const std::string& origin,
                     const std::function<Sound()>& make);

}  // namespace racer::engine
