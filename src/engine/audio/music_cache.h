#pragma once

#include <functional>
#include <string>

#include "engine/audio/audio_clip.h"

namespace racer::engine {

// Returns a piece of music from the cache, because rendering takes longer than the rest of the
// startup. Renders it with `make` if it is not cached, or if `origin`, the data it is made from,
// has changed. Thread-safe.
Sound GetCachedMusic(const std::string& name, const std::string& origin,
                     const std::function<Sound()>& make);

}  // namespace racer::engine
