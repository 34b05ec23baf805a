#pragma once

#include <filesystem>
#include <string>

#include "engine/audio/audio_clip.h"

// Sound files of all kinds. For any thread.
namespace racer::engine {

// Seconds; 0 when there is no such file.
double GetSoundFileLength(const std::filesystem::path& path);
// Empty when the file is missing, damaged, has more than two channels or another mark than wanted.
[[nodiscard]] Sound ReadSoundFile(const std::filesystem::path& path, const std::string& mark = {});
// Without loss, with a mark that tells what is in it. Other threads never see half a file.
void WriteSoundFile(const std::filesystem::path& path, const Sound& sound, const std::string& mark);

}  // namespace racer::engine
