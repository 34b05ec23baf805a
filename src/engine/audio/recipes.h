#pragma once

#include <map>
#include <string>

#include "engine/audio/audio_clip.h"
#include "engine/audio/tone.h"

// Sounds as they are written down under assets/sounds/, and what makes them audible. The page there
// explains the members. For any thread.
namespace racer::engine {

struct Layer : Tone {
  std::string notes = "440";
  float at = 0, every = 0.1f, length = 0.1f;  // seconds
  BOOST_DESCRIBE_CLASS(Layer, (Tone), (notes, at, every, length), (), ())
};
struct Effect {
  float loudness = -16, room = 0;
  std::vector<Layer> layers;
  BOOST_DESCRIBE_CLASS(Effect, (), (loudness, room, layers), (), ())
};
Sound Render(const Effect& effect);

struct Instrument : Tone {
  float pitch = 0;  // of drums
  BOOST_DESCRIBE_CLASS(Instrument, (Tone), (pitch), (), ())
};
struct BandTrack {
  std::string instrument;
  std::vector<std::string> bars;
  int octave = 4;
  float gain = 1, pan = 0;
  BOOST_DESCRIBE_CLASS(BandTrack, (), (instrument, bars, octave, gain, pan), (), ())
};
struct Style {
  std::string lead;  // plays the melody
  float leadGain = 1, room = 0.3f;
  std::vector<BandTrack> tracks;
  BOOST_DESCRIBE_CLASS(Style, (), (lead, leadGain, room, tracks), (), ())
};
struct Band {
  std::map<std::string, Instrument> instruments;
  std::map<std::string, Style> styles;
  BOOST_DESCRIBE_CLASS(Band, (), (instruments, styles), (), ())
};

struct Piece {
  float bpm = 120;
  std::string style;
  std::vector<std::string> chords;  // one a bar
  std::vector<std::string> melody;  // one text a bar
  // Songs of the rhythm run instead have a table of notes, a bar to count in and an end.
  std::string chart;
  float beats = 0, firstBeat = 0;
  BOOST_DESCRIBE_CLASS(Piece, (), (bpm, style, chords, melody, chart, beats, firstBeat), (), ())
};
Sound Render(const Piece& piece, const Band& band);

}  // namespace racer::engine
