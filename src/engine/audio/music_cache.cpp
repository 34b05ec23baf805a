/*
 * Keeps rendered music in the cache folder, one file per name, marked with the hash of its origin.
 * An empty result of reading counts as not cached.
 */
#include "engine/audio/music_cache.h"

#include "engine/audio/sound_file.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/host/device.h"

namespace racer::engine {

Sound GetCachedMusic(const std::string& name, const std::string& origin,
                     const std::function<Sound()>& make) {
  const std::filesystem::path file = Device::GetCacheFolder() / "music" / (GetMd5(name) + ".flac");
  const std::string mark = GetMd5(origin);
  if (Sound kept = ReadSoundFile(file, mark); !kept.samples.empty()) return kept;
  Sound made = make();
  // The music is returned even if it is not stored; it is then rendered again next time.
  if (HasSpareRoom(file)) WriteSoundFile(file, made, mark);
  return made;
}

}  // namespace racer::engine
