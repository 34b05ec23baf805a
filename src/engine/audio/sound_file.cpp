/*
 * Reads and writes 16-bit sound files through libsndfile. A handle closes itself when its
 * SoundFile goes away. Failures never throw from the file operations here: reading gives an empty
 * sound, and writing leaves the earlier file in place.
 */
#include "engine/audio/sound_file.h"

#include <sndfile.h>
#include <unistd.h>

#include <memory>

namespace racer::engine {
namespace {

using SoundFile = std::unique_ptr<SNDFILE, int (*)(SNDFILE*)>;
// A failed open gives a null handle, for which unique_ptr does not call sf_close.
SoundFile Open(const std::filesystem::path& path, SF_INFO& info, int mode = SFM_READ) {
  return {sf_open(path.c_str(), mode, &info), &sf_close};
}

}  // namespace

double GetSoundFileLength(const std::filesystem::path& path) {
  // Zeroed because libsndfile expects an empty format when it opens a file for reading.
  SF_INFO info{};
  return Open(path, info) ? static_cast<double>(info.frames) / info.samplerate : 0;
}

Sound ReadSoundFile(const std::filesystem::path& path, const std::string& mark) {
  SF_INFO info{};
  const SoundFile file = Open(path, info);
  if (!file || info.channels > 2) return {};
  const char* comment = sf_get_string(file.get(), SF_STR_COMMENT);
  // A file without a comment counts as having an empty mark, so it fails against any other.
  if (!mark.empty() && mark != (comment ? comment : "")) return {};
  Sound sound{{}, info.channels, info.samplerate};
  sound.samples.resize(static_cast<std::size_t>(info.frames * info.channels));
  const sf_count_t read = sf_readf_short(file.get(), sound.samples.data(), info.frames);
  // Drops the frames that could not be decoded; a negative count becomes 0.
  sound.samples.resize(static_cast<std::size_t>(std::max<sf_count_t>(read, 0) * info.channels));
  return sound;
}

void WriteSoundFile(const std::filesystem::path& path, const Sound& sound,
                    const std::string& mark) {
  std::error_code error;
  std::filesystem::create_directories(path.parent_path(), error);
  // Lies in the same folder, so that the rename stays within one file system and replaces the file
  // in one step. The thread's number keeps simultaneous writers apart.
  const std::string beside = fmt::format("{}.{}.unfinished", path.string(), gettid());
  SF_INFO info{};
  info.channels = sound.channels;
  info.samplerate = sound.rate;
  info.format = SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
  SoundFile file = Open(beside, info, SFM_WRITE);
  if (!file) return;
  double effort = 0;  // the highest compression would take several times as long
  // The level and the comment must be set before the first samples are written, as they shape the
  // start of the file.
  sf_command(file.get(), SFC_SET_COMPRESSION_LEVEL, &effort, sizeof(effort));
  sf_set_string(file.get(), SF_STR_COMMENT, mark.c_str());
  const auto frames = static_cast<sf_count_t>(sound.samples.size()) / sound.channels;
  const bool isWhole = sf_writef_short(file.get(), sound.samples.data(), frames) == frames;
  // Closing writes out what is still buffered, so it must come before the rename.
  file.reset();
  if (isWhole) std::filesystem::rename(beside, path, error);
  // Cleans up after a failed write; after a successful rename there is nothing left to remove.
  std::filesystem::remove(beside, error);
}

}  // namespace racer::engine
