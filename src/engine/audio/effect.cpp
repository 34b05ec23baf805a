#include "engine/audio/mix.h"
#include "engine/audio/recipes.h"

namespace racer::engine {

Sound Render(const Effect& effect) {
  struct Note {
    double at;
    std::vector<float> samples;
  };
  std::vector<Note> notes;
  double end = 0;
  for (const Layer& layer : effect.layers) {
    std::istringstream words(layer.notes);
    double at = layer.at;
    for (std::string word; words >> word; at += layer.every) {
      const float pitch = ParsePitch(word);
      if (pitch <= 0) continue;
      notes.push_back({at, RenderTone(layer, pitch, layer.length)});
      end = std::max(end, at + static_cast<double>(notes.back().samples.size()) / ToneRate);
    }
  }
  constexpr double Ringing = 0.5;
  SoundMix mix(end + (effect.room > 0 ? Ringing : 0), 1, false);
  for (const Note& note : notes) mix.Add(note.samples, note.at);
  mix.AddRoom(effect.room);
  return mix.Finish(effect.loudness);
}

}  // namespace racer::engine
