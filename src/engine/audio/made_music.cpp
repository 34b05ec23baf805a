/*
 * Keeps music between starts in a file named after the hash of its name. The hash of its origin is
 * stored inside, so a changed origin replaces the file instead of adding another.
 */
#include "engine/audio/made_music.h"

#include "engine/audio/sound_file.h"
#include "engine/data/encoding.h"
#include "engine/host/device.h"

namespace racer::engine {

Sound GetMadeMusic(const std::string& name, const std::string& origin,
                   const std::function<Sound()>& make) {
  const std::filesystem::path file =
      Device::GetDataFolder() / "cache" / "music" / (GetMd5(name) + ".flac");
  const std::string mark = GetMd5(origin);
  if (Sound kept = ReadSoundFile(file, mark); !kept.samples.empty()) return kept;
  Sound made = make();
  WriteSoundFile(file, made, mark);
  return made;
}

}  // namespace racer::engine
