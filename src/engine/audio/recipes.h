#pragma once

#include <map>
#include <string>

#include "engine/audio/audio_clip.h"
#include "engine/audio/tone.h"

// Renders the recipes under assets/sounds/. The README.md there explains the members. Thread-safe.
namespace racer::engine {

struct Layer : Tone {
  std::string notes = "440";
  // Seconds until the first note, from one note to the next, and of each note.
  float at = 0, every = 0.1f, length = 0.1f;
  BOOST_DESCRIBE_CLASS(Layer, (Tone), (notes, at, every, length), (), ())
};
struct Effect {
  float loudness = -16, room = 0;  // LUFS of the loudest tenth of a second; reverb from 0 to 1
  float vary = 0;  // each play changes the pitch randomly by up to this many semitones
  float loop = 0;  // seconds until it repeats; 0 plays once
  std::vector<Layer> layers;
  BOOST_DESCRIBE_CLASS(Effect, (), (loudness, room, vary, loop, layers), (), ())

  double GetLength() const;  // seconds, without reverb
};
Sound Render(const Effect& effect);

struct Instrument : Tone {
  float pitch = 0;  // Hz; plays every note at this pitch, as drums do; 0: as written
  BOOST_DESCRIBE_CLASS(Instrument, (Tone), (pitch), (), ())
};
struct BandTrack {
  std::string instrument;
  std::vector<std::string> bars;
  int octave = 4;
  float gain = 1, pan = 0;
  std::string in;  // the parts in which it plays; empty for all
  BOOST_DESCRIBE_CLASS(BandTrack, (), (instrument, bars, octave, gain, pan, in), (), ())
};
struct Style {
  std::string lead, answer;  // instruments for the melody and for the answer to it
  float leadGain = 1, answerGain = 1, room = 0.3f;
  std::vector<BandTrack> tracks;
  BOOST_DESCRIBE_CLASS(Style, (), (lead, answer, leadGain, answerGain, room, tracks), (), ())
};
struct Band {
  std::map<std::string, Instrument> instruments;
  std::map<std::string, Style> styles;
  BOOST_DESCRIBE_CLASS(Band, (), (instruments, styles), (), ())
};

struct PiecePart {
  std::vector<std::string> chords;          // one per bar
  std::vector<std::string> melody, answer;  // one string per bar
  std::string lead;                         // instrument for the melody; empty for the style's
  BOOST_DESCRIBE_CLASS(PiecePart, (), (chords, melody, answer, lead), (), ())
};
struct Piece {
  float bpm = 120, swing = 0;  // `swing` delays the second half of each beat; 1 is half a beat
  float loudness = -14;        // LUFS of the whole piece
  std::string style, form;     // `form` is the order of the parts: "ABAC"
  std::map<std::string, PiecePart> parts;
  // Only for songs of the beat run: `chart` is the table of notes, `beats` the length, and
  // `firstBeat` the number of beats in the count-in.
  std::string chart;
  float beats = 0, firstBeat = 0;
  BOOST_DESCRIBE_CLASS(Piece, (),
                       (bpm, swing, loudness, style, form, parts, chart, beats, firstBeat), (), ())
};
Sound Render(const Piece& piece, const Band& band);

// The announcer's voice. It speaks no language, but sings the syllables of a text.
struct AnnouncerRecipe {
  struct Voice {
    std::string pitch = "G3";
    float size = 1, room = 0;  // size of the head (larger sounds darker); reverb from 0 to 1
    Tone tone;                 // of the vocal cords
    BOOST_DESCRIBE_CLASS(Voice, (), (pitch, size, room, tone), (), ())
  };
  struct Mood {
    float speed = 7;            // syllables per second
    std::vector<float> melody;  // semitones above Voice::pitch, over the course of the line
    float lilt = 0;             // semitones added to the first syllable of each word
    float end = 1;              // pitch factor at the end of the last syllable
    float loudness = -15;
    BOOST_DESCRIBE_CLASS(Mood, (), (speed, melody, lilt, end, loudness), (), ())
  };
  Voice voice;
  std::map<std::string, Mood> moods;
  std::map<std::string, std::string> lines;  // the name of each line's mood, by the key of its text
  BOOST_DESCRIBE_CLASS(AnnouncerRecipe, (), (voice, moods, lines), (), ())
};
Sound Render(const AnnouncerRecipe& announcing, const AnnouncerRecipe::Mood& mood,
             std::string_view text);

}  // namespace racer::engine
