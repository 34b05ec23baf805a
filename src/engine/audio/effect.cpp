/*
 * Renders each note of each layer of an effect and adds it to a mono mix, whose duration comes
 * from GetLength plus, for a one-shot with reverb, some time for the echoes.
 */
#include "engine/audio/mix.h"
#include "engine/audio/recipes.h"
#include "engine/data/split_words.h"

namespace racer::engine {

double Effect::GetLength() const {
  double end = loop;
  for (const Layer& layer : layers) {
    const auto notes = static_cast<double>(SplitWords(layer.notes).size());
    // The last note starts one gap less than there are notes after the first: two notes with `at`
    // 0, `every` 0.1, `length` 0.1 and `release` 0.05 end at 0.1 + 0.15 = 0.25.
    const double last = layer.at + layer.every * (notes - 1);
    if (loop == 0) end = std::max<double>(end, last + layer.length + layer.release);
  }
  return end;
}

Sound Render(const Effect& effect) {
  constexpr double Ringing = 0.9;
  const bool isLooping = effect.loop > 0;
  SoundMix mix(effect.GetLength() + (effect.room > 0 && !isLooping ? Ringing : 0), 1, isLooping);
  for (const Layer& layer : effect.layers) {
    double at = layer.at;
    for (const std::string_view word : SplitWords(layer.notes)) {
      const float pitch = ParsePitch(word);
      // A word without a pitch is a rest: it adds nothing but still takes up its time.
      if (pitch > 0) mix.Add(RenderTone(layer, pitch, layer.length), at);
      at += layer.every;
    }
  }
  mix.AddReverb(effect.room);
  return mix.Finish(effect.loudness);
}

}  // namespace racer::engine
