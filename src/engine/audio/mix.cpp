/*
 * Adds notes into one buffer of floats per channel and turns these into 16-bit samples. Notes come
 * first, then the reverb, which only hears what is already in the buffers, and finally Finish,
 * which measures the mix and scales it. Until then, samples may exceed 1 freely, as only Finish
 * limits them. A looping mix treats its buffers as circles, for notes and echoes alike.
 */
#include "engine/audio/mix.h"

#include "engine/audio/loudness.h"
#include "engine/audio/tone.h"

namespace racer::engine {
namespace {

// A comb filter: each repetition is softer and duller.
class CombFilter {
 public:
  explicit CombFilter(std::size_t delay) : line(delay) {}
  float Next(float in) {
    constexpr float Feedback = 0.8f, Dullness = 0.3f;
    const float out = line[at];
    // A low-pass filter in the feedback path, 0.7 * out + 0.3 * dull, so high notes fade faster
    // than low ones. With `Feedback` below 1, the echoes die away.
    dull = out + Dullness * (dull - out);
    line[at] = in + dull * Feedback;
    at = at + 1 == line.size() ? 0 : at + 1;
    return out;
  }

 private:
  std::vector<float> line;
  std::size_t at = 0;
  float dull = 0;
};

// An all-pass filter: spreads the input over time without changing its timbre.
class AllPassFilter {
 public:
  explicit AllPassFilter(std::size_t delay) : line(delay) {}
  float Next(float in) {
    // Must read the line before the next statement overwrites the same place with the new input.
    const float out = line[at] - in;
    line[at] = in + 0.5f * line[at];
    at = at + 1 == line.size() ? 0 : at + 1;
    return out;
  }

 private:
  std::vector<float> line;
  std::size_t at = 0;
};

// A Schroeder reverb, whose echoes are too dense to be heard one by one.
class Room {
 public:
  explicit Room(std::size_t shift) {
    // Uses delays that rarely coincide. Otherwise, the reverb would ring at a certain pitch.
    for (const std::size_t delay : {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617}) {
      combs.emplace_back(delay + shift);
    }
    for (const std::size_t delay : {556, 441, 341, 225}) spreads.emplace_back(delay + shift);
  }
  float Next(float in) {
    // The combs run side by side on the same input, and their sum then passes through the all-pass
    // filters one after another.
    float sum = 0;
    for (CombFilter& comb : combs) sum += comb.Next(in);
    for (AllPassFilter& spread : spreads) sum = spread.Next(sum);
    return sum;
  }

 private:
  std::vector<CombFilter> combs;
  std::vector<AllPassFilter> spreads;
};

void AddEchoes(std::vector<float>& side, std::size_t shift, float amount, bool isLooping) {
  constexpr float Share = 0.12f;
  Room room(shift);
  if (isLooping) {
    const std::size_t ringing = std::min<std::size_t>(side.size(), 2 * ToneRate);
    // Fills the room with the last two seconds and discards the output, so that the beginning of
    // the loop already carries the echoes of its end.
    for (std::size_t i = side.size() - ringing; i < side.size(); ++i) room.Next(side[i]);
  }
  for (float& sample : side) sample += Share * amount * room.Next(sample);
}

// Leaves samples up to 0.7 as they are and bends larger ones towards 0.99, which they never
// exceed: 1.0 becomes about 0.93. The slope is 1 where the two ranges meet, so there is no audible
// kink.
float SoftClip(float sample) {
  constexpr float Straight = 0.7f, Rest = 0.99f - Straight;
  const float size = std::abs(sample);
  if (size <= Straight) return sample;
  return std::copysign(Straight + Rest * std::tanh((size - Straight) / Rest), sample);
}

}  // namespace

SoundMix::SoundMix(double seconds, int channels, bool isLooping)
    : sides(static_cast<std::size_t>(channels),
            std::vector<float>(static_cast<std::size_t>(std::llround(seconds * ToneRate)))),
      isLooping(isLooping) {}

void SoundMix::Add(const std::vector<float>& note, double at, float gain, float pan) {
  for (std::size_t side = 0; side < sides.size(); ++side) {
    std::vector<float>& to = sides[side];
    // The squares of both factors add up to 2, which keeps the power equal at each `pan` from -1
    // (first channel only) to 1 (second only). Beyond that range, the root would be of a negative
    // number.
    const float part = sides.size() == 1 ? gain : gain * std::sqrt(side ? 1 + pan : 1 - pan);
    auto place = static_cast<std::size_t>(std::llround(at * ToneRate));
    for (const float sample : note) {
      if (place >= to.size()) {
        // Without a loop, the rest of the note is cut off.
        if (!isLooping || to.empty()) break;
        place -= to.size();
      }
      to[place++] += part * sample;
    }
  }
}

void SoundMix::AddReverb(float amount) {
  for (std::size_t side = 0; amount > 0 && side < sides.size(); ++side) {
    // Gives each channel slightly different delays, so that the echoes differ between the sides
    // and sound wide.
    AddEchoes(sides[side], side * 23, amount, isLooping);
  }
}

Sound SoundMix::Finish(float loudness, bool isWhole) const {
  const float now = isWhole ? GetWholeLoudness(sides) : GetPeakLoudness(sides);
  // 20 dB are a factor of 10, so going from -20 to -14 LUFS multiplies by about 2. Silence gets a
  // huge gain but stays 0.
  const float gain = std::pow(10.0f, (loudness - now) / 20);
  Sound sound{{}, static_cast<int>(sides.size()), ToneRate};
  sound.samples.reserve(sides.size() * sides[0].size());
  for (std::size_t i = 0; i < sides[0].size(); ++i) {
    for (const std::vector<float>& side : sides) {
      // Interleaves the channels. As SoftClip stays within 0.99, the product fits into 16 bits.
      sound.samples.push_back(
          static_cast<std::int16_t>(std::lround(32767 * SoftClip(side[i] * gain))));
    }
  }
  return sound;
}

}  // namespace racer::engine
