#pragma once

#include <boost/describe.hpp>
#include <string_view>
#include <vector>

// Synthesizes single notes: the drums, instruments and layers of effects in recipes. Thread-safe.
namespace racer::engine {

inline constexpr int ToneRate = 44100;

enum class Wave { sine, triangle, square, saw, string, noise };  // named as in recipes
enum class Filter { none, low, band, high };
BOOST_DESCRIBE_ENUM(Wave, sine, triangle, square, saw, string, noise)
BOOST_DESCRIBE_ENUM(Filter, none, low, band, high)

struct Tone {
  Wave wave = Wave::sine;
  float gain = 1;
  float attack = 0.003f;      // seconds to full loudness
  float decay = 0;            // seconds until it has faded out; 0: only after the note's end
  float release = 0.04f;      // seconds in which it fades out after the note's end
  std::vector<float> bend;    // pitch factors over the course of the note: [1, 2] rises an octave
  float vibrato = 0;          // semitones
  float detune = 0;           // semitones between two voices that play the note; 0 for one voice
  float ratio = 0, bite = 0;  // ratio and strength of frequency modulation (bells, strings, voices)
  Filter filter = Filter::none;
  std::vector<float> cutoff;  // frequency of `filter` in Hz, over the course of the note
  float resonance = 0.7f;
  BOOST_DESCRIBE_CLASS(Tone, (),
                       (wave, gain, attack, decay, release, bend, vibrato, detune, ratio, bite,
                        filter, cutoff, resonance),
                       (), ())
};

// Returns the samples of one note. For Wave::noise, `pitch` is only the random seed.
std::vector<float> RenderTone(const Tone& tone, float pitch, float seconds);

// In Hz, for "C#5" or "330"; 0 for a rest (".").
float ParsePitch(std::string_view text);

}  // namespace racer::engine
