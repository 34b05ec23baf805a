#pragma once

#include <filesystem>
#include <string>

#include "engine/audio/audio_clip.h"

// Reads and writes sound files. Thread-safe.
namespace racer::engine {

// In seconds; 0 if there is no such file.
double GetSoundFileLength(const std::filesystem::path& path);
// Returns an empty sound if the file is missing or damaged, or has more than two channels. If
// `mark` is not empty, the file must have been written with it.
[[nodiscard]] Sound ReadSoundFile(const std::filesystem::path& path, const std::string& mark = {});
// Writes a lossless file atomically. The mark is stored in it, to identify the content later.
void WriteSoundFile(const std::filesystem::path& path, const Sound& sound, const std::string& mark);

}  // namespace racer::engine
