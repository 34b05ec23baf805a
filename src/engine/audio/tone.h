#pragma once

#include <boost/describe.hpp>
#include <string_view>
#include <vector>

// Sound out of numbers: the drums, instruments and layers of effects that recipes are made of. For
// any thread.
namespace racer::engine {

inline constexpr int ToneRate = 44100;

enum class Wave { sine, triangle, square, saw, string, noise };  // as recipes name them
enum class Filter { none, low, band, high };
BOOST_DESCRIBE_ENUM(Wave, sine, triangle, square, saw, string, noise)
BOOST_DESCRIBE_ENUM(Filter, none, low, band, high)

struct Tone {
  Wave wave = Wave::sine;
  float gain = 1;
  float attack = 0.003f;      // seconds to its full loudness
  float decay = 0;            // seconds until it has died away; 0: as long as the note
  float release = 0.04f;      // seconds after the note's end
  std::vector<float> bend;    // the pitch on the way through the note: [1, 2] rises an octave
  float vibrato = 0;          // half-tones
  float detune = 0;           // half-tones to a second voice
  float ratio = 0, bite = 0;  // a second wave that bends this one: bells, strings, voices
  Filter filter = Filter::none;
  std::vector<float> cutoff;  // of the filter on the way through the note, in Hz
  float resonance = 0.7f;
  BOOST_DESCRIBE_CLASS(Tone, (),
                       (wave, gain, attack, decay, release, bend, vibrato, detune, ratio, bite,
                        filter, cutoff, resonance),
                       (), ())
};

// Noise is another one for each pitch.
std::vector<float> RenderTone(const Tone& tone, float pitch, float seconds);

// In Hz, of "C#5" or "330"; 0 for a rest (".").
float ParsePitch(std::string_view text);

}  // namespace racer::engine
