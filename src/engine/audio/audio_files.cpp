#include <sndfile.h>

#include "engine/audio/recipes.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/json.h"
#include "engine/task/worker.h"

namespace racer::engine {
namespace {

// Longer files are decoded beside the game.
constexpr double LongFile = 3;

using SoundFile = std::unique_ptr<SNDFILE, int (*)(SNDFILE*)>;
SoundFile OpenSoundFile(const std::filesystem::path& path, SF_INFO& info) {
  return {sf_open(path.c_str(), SFM_READ, &info), &sf_close};
}

Sound ReadSoundFile(const std::filesystem::path& path) {
  SF_INFO info{};
  const SoundFile file = OpenSoundFile(path, info);
  if (!file || info.channels > 2) {
    LogError(path.string() + " is damaged or has more than two channels");
    return {};
  }
  Sound sound{{}, info.channels, info.samplerate};
  sound.samples.resize(static_cast<std::size_t>(info.frames * info.channels));
  const sf_count_t read = sf_readf_short(file.get(), sound.samples.data(), info.frames);
  sound.samples.resize(static_cast<std::size_t>(std::max<sf_count_t>(read, 0) * info.channels));
  return sound;
}

Task<> Fill(Ref<AudioClip> clip, std::function<Sound()> make) {
  Task<Sound> making = OnWorker(std::move(make));
  Sound sound = co_await making;
  if (clip) clip->SetSound(std::move(sound));
}

AudioClip* MakeLater(std::function<Sound()> make) {
  auto* clip = new AudioClip();
  StartTask(Fill(clip, std::move(make)));
  return clip;
}

AudioClip* LoadFile(const std::filesystem::path& path) {
  SF_INFO info{};
  const bool isLong = OpenSoundFile(path, info) && info.frames > LongFile * info.samplerate;
  if (isLong) return MakeLater([path] { return ReadSoundFile(path); });
  return new AudioClip(ReadSoundFile(path));
}

template <class T>
std::optional<T> FindRecipe(const char* file, const std::string& name) {
  std::map<std::string, T> all;
  ReadJsonOrKeep(ReadAssetFile(file).value_or("{}"), all, file);
  const auto found = all.find(name);
  return found == all.end() ? std::nullopt : std::optional(std::move(found->second));
}

AudioClip* LoadClip(std::string_view path) {
  for (const char* extension : {".ogg", ".flac", ".wav"}) {
    const auto file = FindAssetFile(fmt::format("sounds/{}{}", path, extension));
    if (file) return LoadFile(*file);
  }
  const std::size_t end = path.find('/') + 1;
  const std::string_view folder = path.substr(0, end);
  const std::string name(path.substr(end));
  if (folder == "AudioClips/") {
    const auto effect = FindRecipe<Effect>("sounds/effects.json", name);
    return effect ? new AudioClip(Render(*effect)) : nullptr;
  }
  if (folder != "AudioBgm/") return nullptr;
  auto piece = FindRecipe<Piece>("sounds/music.json", name);
  if (!piece) piece = FindRecipe<Piece>("songs.json", name);
  if (!piece) return nullptr;
  return MakeLater([piece = *piece] {
    Band band;
    ReadJsonOrKeep(ReadAssetFile("sounds/band.json").value_or(""), band, "sounds/band.json");
    return Render(piece, band);
  });
}

RACER_ASSET(AudioClip, &LoadClip);

}  // namespace
}  // namespace racer::engine
