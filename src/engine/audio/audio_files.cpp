#include "engine/audio/audio_system.h"
#include "engine/audio/music_cache.h"
#include "engine/audio/recipes.h"
#include "engine/audio/sound_file.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/authored.h"
#include "engine/data/json.h"
#include "engine/data/read_asset.h"
#include "engine/task/worker.h"

namespace racer::engine {
namespace {

// Lengths in seconds. Sound files longer than LongFile are decoded on a worker thread. Effects of
// at least LongEffect are rendered on the thread that also renders music, so they may have to wait
// for it. Shorter effects are ready after a frame or two.
constexpr double LongFile = 3, LongEffect = 0.6;

// A sound and its OpenAL buffer. Created on the worker thread, because filling the buffer takes as
// long as a frame.
struct Made {
  explicit Made(Sound made) : sound(std::move(made)), buffer(AudioSystem::Fill(sound)) {}
  Sound sound;
  std::uint32_t buffer;
};

Task<> Fill(Ref<AudioClip> clip, std::function<Sound()> make, bool isLongRunning) {
  Task<Made> making = OnWorker([make = std::move(make)] { return Made(make()); }, isLongRunning);
  Made made = co_await making;
  AudioClip unused;  // frees the buffer if the clip was destroyed in the meantime
  (clip ? *clip : unused).SetSound(std::move(made.sound), made.buffer);
}

AudioClip* MakeLater(std::function<Sound()> make, bool isLongRunning = true) {
  auto* clip = new AudioClip();
  StartTask(Fill(clip, std::move(make), isLongRunning));
  return clip;
}

Sound ReadAuthored(const std::filesystem::path& path) {
  Sound sound = ReadSoundFile(path);
  if (!sound.samples.empty()) return sound;
  LogError(path.string() + " is damaged or has more than two channels");
  return {};
}

AudioClip* LoadFile(const std::filesystem::path& path) {
  if (GetSoundFileLength(path) <= LongFile) return new AudioClip(ReadAuthored(path));
  return MakeLater([path] { return ReadAuthored(path); });
}

Sound MakeMusic(const std::string& name, const Piece& piece) {
  const std::string players = ReadAssetFile("sounds/band.json").value_or("");
  const std::string notes =
      piece.chart.empty() ? "" : ReadAssetFile("tables/" + piece.chart).value_or("");
  return GetCachedMusic(name, WriteJson(piece) + players + notes,
                        [&] { return Render(piece, ParseAsset<Band>("sounds/band.json")); });
}

std::optional<Piece> FindPiece(const char* file, const std::string& name) {
  std::map<std::string, Piece> all;
  ReadAsset(file, all);
  const auto found = all.find(name);
  return found == all.end() ? std::nullopt : std::optional(std::move(found->second));
}

AudioClip* Miss(const std::string& name) {
  LogError(fmt::format("There is no sound \"{}\"", name));
  return nullptr;
}

AudioClip* MakeEffect(const std::string& name) {
  using Effects = std::map<std::string, Effect>;
  static Authored<Effects> effects(+[] {
    Effects all;
    ReadAsset("sounds/effects.json", all);
    return all;
  });
  const auto found = effects.Get().find(name);
  if (found == effects.Get().end()) return Miss(name);
  const Effect& effect = found->second;
  const bool isLongRunning = effect.loop > 0 || effect.GetLength() >= LongEffect;
  AudioClip* clip = MakeLater([effect] { return Render(effect); }, isLongRunning);
  clip->vary = effect.vary;
  return clip;
}

// `line` is the key and the text of an announcer's line: "announcer_6/Pip takes the lead!".
AudioClip* MakeVoice(std::string_view line) {
  const std::size_t end = line.find('/');
  AnnouncerRecipe announcing;
  ReadAsset("sounds/voice.json", announcing);
  const auto known = announcing.lines.find(std::string(line.substr(0, end)));
  if (end == line.npos || known == announcing.lines.end()) return nullptr;
  const auto mood = announcing.moods.find(known->second);
  if (mood == announcing.moods.end()) return nullptr;
  const auto make = [announcing, mood = mood->second, text = std::string(line.substr(end + 1))] {
    return Render(announcing, mood, text);
  };
  // Does not wait for the race's music, which loads when the announcer starts the race.
  return MakeLater(make, false);
}

AudioClip* LoadClip(std::string_view path) {
  for (const char* extension : {".ogg", ".flac", ".wav"}) {
    const auto file = FindAssetFile(fmt::format("sounds/{}{}", path, extension));
    if (file) return LoadFile(*file);
  }
  const std::size_t end = path.find('/') + 1;
  const std::string_view folder = path.substr(0, end);
  const std::string name(path.substr(end));
  if (folder == "AudioClips/") return MakeEffect(name);
  if (folder == "AudioVoice/") return MakeVoice(name);
  if (folder != "AudioBgm/") return nullptr;
  auto piece = FindPiece("sounds/music.json", name);
  if (!piece) piece = FindPiece("songs.json", name);
  if (!piece) return Miss(name);
  return MakeLater([name, piece = *piece] { return MakeMusic(name, piece); });
}

RACER_ASSET(AudioClip, &LoadClip);

}  // namespace
}  // namespace racer::engine
