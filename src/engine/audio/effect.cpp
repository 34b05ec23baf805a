#include "engine/audio/mix.h"
#include "engine/audio/recipes.h"

namespace racer::engine {
namespace {

std::size_t CountNotes(const Layer& layer) {
  std::istringstream words(layer.notes);
  return static_cast<std::size_t>(std::distance(std::istream_iterator<std::string>(words),
                                                std::istream_iterator<std::string>()));
}

}  // namespace

double Effect::GetLength() const {
  double end = loop;
  for (const Layer& layer : layers) {
    const double last = layer.at + layer.every * (static_cast<double>(CountNotes(layer)) - 1);
    if (loop == 0) end = std::max<double>(end, last + layer.length + layer.release);
  }
  return end;
}

Sound Render(const Effect& effect) {
  constexpr double Ringing = 0.9;
  const bool isLooping = effect.loop > 0;
  SoundMix mix(effect.GetLength() + (effect.room > 0 && !isLooping ? Ringing : 0), 1, isLooping);
  for (const Layer& layer : effect.layers) {
    std::istringstream words(layer.notes);
    double at = layer.at;
    for (std::string word; words >> word; at += layer.every) {
      const float pitch = ParsePitch(word);
      if (pitch > 0) mix.Add(RenderTone(layer, pitch, layer.length), at);
    }
  }
  mix.AddReverb(effect.room);
  return mix.Finish(effect.loudness);
}

}  // namespace racer::engine
