/*
 * Synthesizes single notes. RenderTone runs one or two oscillators through a filter and shapes the
 * result with an attack, a decay and a release. The slow controls (pitch bend, vibrato, cutoff and
 * loudness) are computed once per block of samples, while the oscillators and the filter advance
 * with each sample and carry their state from one to the next. The noise is seeded from the pitch,
 * so equal arguments give equal samples. ParsePitch turns written notes into the frequencies used
 * here.
 */
#include "engine/audio/tone.h"

#include <numbers>
#include <optional>

#include "engine/data/text_form.h"

namespace racer::engine {
namespace {

constexpr float Turn = 2 * std::numbers::pi_v<float>;
constexpr float VibratoRate = 5.5f;
// Pitch, loudness and filter are updated once per this many samples.
constexpr int Step = 16;

// Interpolates geometrically between evenly spaced points.
float Along(const std::vector<float>& points, float fraction) {
  if (points.empty()) return 1;
  const float at = std::clamp(fraction, 0.0f, 1.0f) * static_cast<float>(points.size() - 1);
  const auto index = std::min(static_cast<std::size_t>(at), points.size() - 1);
  const float from = points[index], to = points[std::min(index + 1, points.size() - 1)];
  return from * std::pow(to / from, at - static_cast<float>(index));
}

// Rounds the edges of a saw or square wave, whose overtones would otherwise cause aliasing.
float Round(float phase, float step) {
  if (phase < step) return (phase /= step, phase + phase - phase * phase - 1);
  if (phase > 1 - step) return (phase = (phase - 1) / step, phase * phase + phase + phase + 1);
  return 0;
}

class Noise {
 public:
  explicit Noise(float number) : seed(22222 + static_cast<std::uint32_t>(number) * 7919) {}
  float Next() {
    // Relies on unsigned overflow, which wraps. The same number gives the same sequence, and its
    // fraction is ignored.
    seed = seed * 1664525 + 1013904223;
    // Reads the bits as a signed number and scales it to the range from -1 to below 1.
    return static_cast<float>(static_cast<std::int32_t>(seed)) * 0x1p-31f;
  }

 private:
  std::uint32_t seed;
};

// A plucked string (Karplus-Strong): one period of noise is repeated and averaged until only the
// tone is left.
class String {
 public:
  explicit String(float pitch) {
    constexpr float Averaging = 0.5f;  // samples by which the averaging delays the sound
    // A period of 100.25 samples gives a delay of 99.75, so `part` is 0.75 and the line has 100
    // samples. The bounds keep the line from growing huge at low pitches or shrinking to nothing
    // at high ones.
    const float delay = std::max(ToneRate / std::max(pitch, 20.0f) - Averaging, 2.0f);
    part = delay - std::floor(delay);
    line.resize(static_cast<std::size_t>(delay) + 1);
    Noise noise(1);
    for (float& sample : line) sample = noise.Next();
  }
  float Next() {
    const std::size_t next = at + 1 == line.size() ? 0 : at + 1;
    // Interpolates between the two oldest samples, because the delay is not a whole number of them.
    const float out = line[next] + part * (line[at] - line[next]);
    // The average of two successive outputs removes high overtones first, which makes the string
    // mellow and fade.
    line[at] = 0.5f * (out + last);
    last = out;
    at = next;
    return out;
  }

 private:
  std::vector<float> line;
  std::size_t at = 0;
  float part = 0, last = 0;
};

class Oscillator {
 public:
  Oscillator(Wave wave, float pitch) : wave(wave), noise(pitch) {
    if (wave == Wave::string) string.emplace(pitch);
  }

  // `shift` moves the phase of a sine or triangle.
  float Next(float step, float shift) {
    phase += step;
    // Keeps the phase from 0 to below 1, as Round and the square wave expect.
    phase -= std::floor(phase);
    switch (wave) {
      case Wave::sine:
        return std::sin(Turn * (phase + shift));
      case Wave::triangle:
        return 4 * std::abs(phase + shift - std::floor(phase + shift) - 0.5f) - 1;
      case Wave::saw:
        return 2 * phase - 1 - Round(phase, step);
      case Wave::square: {
        // The square also jumps in the middle of the period. Moving the phase by half a period
        // lets Round treat that jump like the one at 0.
        const float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
        return (phase < 0.5f ? 1.0f : -1.0f) + Round(phase, step) - Round(half, step);
      }
      case Wave::string:
        // The string keeps the pitch it was made with, so bends and vibrato do not reach it.
        return string->Next();
      case Wave::noise:
        break;
    }
    return noise.Next();
  }

 private:
  Wave wave;
  float phase = 0;
  Noise noise;
  std::optional<String> string;
};

// A state-variable filter: low, band and high come from the same two state values. `resonance`
// must not be 0.
class ToneFilter {
 public:
  ToneFilter(Filter kind, float resonance) : kind(kind), damping(1 / resonance) {}

  void Tune(float cutoff) {
    // The tangent grows without limit towards half the sample rate, so the cutoff stops at 0.45 of
    // the rate.
    g = std::tan(Turn / 2 * std::min(cutoff / ToneRate, 0.45f));
    scale = 1 / (1 + g * (g + damping));
  }
  float Next(float in) {
    if (kind == Filter::none) return in;
    const float high = (in - (g + damping) * s1 - s2) * scale;
    const float band = g * high + s1, low = g * band + s2;
    s1 = g * high + band;
    s2 = g * band + low;
    // Multiplying by the damping keeps the band's peak at 1, however strong the resonance.
    return kind == Filter::low ? low : kind == Filter::band ? band * damping : high;
  }

 private:
  Filter kind;
  float damping, g = 0, scale = 1, s1 = 0, s2 = 0;
};

float GetLoudness(const Tone& tone, float time, float seconds) {
  float loudness = tone.attack > 0 ? std::min(time / tone.attack, 1.0f) : 1;
  // Falls by 60 dB, to a thousandth, every `decay` seconds, counted from the start of the note.
  if (tone.decay > 0) loudness *= std::pow(10.0f, -3 * time / tone.decay);
  // Fades linearly once the note's time is over. A release of 0 divides to infinity, which the
  // maximum turns into silence.
  if (time > seconds) loudness *= std::max(1 - (time - seconds) / tone.release, 0.0f);
  return loudness;
}

}  // namespace

std::vector<float> RenderTone(const Tone& tone, float pitch, float seconds) {
  const float end = seconds + tone.release;
  // After attack and decay the tone is at least 60 dB down, so the rest is not rendered.
  const float length = tone.decay > 0 ? std::min(end, tone.attack + tone.decay) : end;
  std::vector<float> samples(static_cast<std::size_t>(length * ToneRate));
  const float apart = std::exp2(tone.detune / 12);
  Oscillator first(tone.wave, pitch), second(tone.wave, pitch * apart), bending(Wave::sine, 0);
  ToneFilter filter(tone.filter, tone.resonance);
  float step = 0, loudness = 0, rise = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    if (i % Step == 0) {
      const float time = static_cast<float>(i) / ToneRate;
      const float wobble = tone.vibrato * std::sin(Turn * VibratoRate * time);
      // The share of a period per sample. `bend` multiplies the pitch, and `vibrato` moves it up
      // and down by that many semitones.
      step = pitch * Along(tone.bend, time / seconds) * std::exp2(wobble / 12) / ToneRate;
      // Aims at the loudness one block ahead and approaches it in equal steps. Starting from 0,
      // even a tone without attack fades in over 16 samples instead of clicking.
      rise = (GetLoudness(tone, time + static_cast<float>(Step) / ToneRate, seconds) - loudness) /
             Step;
      if (!tone.cutoff.empty()) filter.Tune(Along(tone.cutoff, time / seconds));
    }
    loudness += rise;
    // Shifts the phase of the main oscillators by a sine at `ratio` times the pitch. Its depth
    // follows the loudness, so the tone loses overtones as it fades.
    const float shift = tone.bite ? tone.bite * loudness * bending.Next(step * tone.ratio, 0) : 0;
    float sample = first.Next(step, shift);
    // Two oscillators in step would double the level; the factor limits that to 1.2.
    if (tone.detune) sample = 0.6f * (sample + second.Next(step * apart, shift));
    samples[i] = tone.gain * loudness * filter.Next(sample);
  }
  return samples;
}

// Returns the frequency in hertz of a number or of a note name with an optional "#" and octave, or
// 0 if the text is neither.
float ParsePitch(std::string_view text) {
  float pitch = 0;
  if (ParseText(text, pitch)) return pitch;
  // The position of a letter is its number of semitones above C, with spaces for the black keys.
  // "F#5" gives 5 + 1 = 6, thus 5 * 12 + 6 - 57 = 9 semitones above A4, about 740 Hz.
  constexpr std::string_view Names = "C D EF G A B";
  const std::size_t name = text.empty() ? Names.npos : Names.find(text[0]);
  // A space would be found among the names, so it is ruled out separately.
  if (name == Names.npos || text[0] == ' ') return 0;
  int octave = 4, key = static_cast<int>(name);
  text.remove_prefix(1);
  if (text.starts_with('#')) {
    ++key;
    text.remove_prefix(1);
  }
  if (!text.empty() && !ParseText(text, octave)) return 0;
  constexpr int A4 = 4 * 12 + 9;
  return 440 * std::exp2(static_cast<float>(octave * 12 + key - A4) / 12);
}

}  // namespace racer::engine
