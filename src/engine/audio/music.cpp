/*
 * Renders a piece of music from its parts and a band's instruments. Player walks through the form,
 * and for each part it plays the accompanying tracks over the chords, then the melody and the
 * answer. All of these end up in Hit, which converts beats to seconds, renders the note or reuses
 * an equal one, and adds it to the stereo mix. A song also gets a count-in and a final chord and
 * ends, while other pieces loop. Reverb and loudness follow once all notes are in.
 */
#include <fmt/core.h>

#include "engine/audio/chord.h"
#include "engine/audio/mix.h"
#include "engine/audio/recipes.h"
#include "engine/base/find_value.h"
#include "engine/data/asset_files.h"
#include "engine/data/csv.h"
#include "engine/data/split_words.h"
#include "engine/data/text_form.h"

namespace racer::engine {
namespace {

constexpr int BeatsInBar = 4;
constexpr std::string_view Parts = "a piece of sounds/music.json";

// Each 12 semitones double the frequency: 9 gives 440 Hz, 21 gives 880 Hz and 0 about 261.6 Hz.
float ToPitch(int key) {  // semitones above C4
  constexpr int A4 = 9;
  return 440 * std::exp2(static_cast<float>(key - A4) / 12);
}

template <class T>
const T& Find(const std::map<std::string, T>& all, const std::string& name,
              std::string_view place = "sounds/band.json") {
  const auto* const found = FindValue(all, name);
  // Names come from data files, so a misspelled one stops the rendering with a message that says
  // where it is missing.
  if (!found) throw std::runtime_error(fmt::format("{} has no \"{}\"", place, name));
  return *found;
}

class Player {
 public:
  // Keeps references to the piece and the band, which must outlive the player. A loop is exactly
  // as long as its bars: 8 bars at 120 bpm are 32 beats of 0.5 seconds, so 16 seconds. A song has
  // its length given in beats.
  Player(const Piece& piece, const Band& band)
      : piece(piece),
        band(band),
        style(Find(band.styles, piece.style)),
        beat(60.0 / piece.bpm),
        isSong(piece.beats > 0),
        mix((isSong ? piece.beats : static_cast<double>(CountBars() * BeatsInBar)) * beat, 2,
            !isSong) {}

  Sound Play() {
    double start = piece.firstBeat;
    for (const char name : piece.form) {
      const PiecePart& part = Find(piece.parts, std::string(1, name), Parts);
      for (const BandTrack& track : style.tracks) {
        // An empty `in` stands for every part; otherwise it lists the letters of the parts.
        if (track.in.empty() || track.in.find(name) != std::string::npos)
          PlayTrack(track, part, start);
      }
      PlayLines(part.lead.empty() ? style.lead : part.lead, part.melody, start, style.leadGain);
      PlayLines(style.answer, part.answer, start, style.answerGain);
      // The chords alone decide how long a part is. Melody bars beyond them would sound over the
      // next part.
      start += static_cast<double>(part.chords.size() * BeatsInBar);
    }
    if (!piece.chart.empty()) PlayChart(style.lead, style.leadGain);
    // Here `start` has reached the end of the last part, where the final chord belongs.
    if (isSong) PlayFrame(start);
    mix.AddReverb(style.room);
    return mix.Finish(piece.loudness, true);
  }

 private:
  std::size_t CountBars() const {
    std::size_t bars = 0;
    for (const char name : piece.form) {
      bars += Find(piece.parts, std::string(1, name), Parts).chords.size();
    }
    return bars;
  }

  // Applies swing to a beat: the second half of each beat is late.
  double Swing(double at) const {
    const double whole = std::floor(at), part = at - whole;
    // Where the middle of the beat lands. With a swing of 0.2 this is 0.6, so 0.25 moves to 0.3,
    // 0.5 to 0.6 and 0.75 to 0.8. Whole beats stay in place, and a swing of 0 changes nothing.
    const double half = 0.5 * (1 + piece.swing);
    return whole + (part < 0.5 ? part * 2 * half : half + (part - 0.5) * 2 * (1 - half));
  }

  // Plays a note; `at` and `beats` are in beats. Equal notes are rendered once.
  void Hit(const std::string& name, float pitch, double at, double beats, float gain,
           float pan = 0) {
    // ParsePitch returns 0 for a rest, and a style may have no instrument for a line.
    if (pitch <= 0 || name.empty()) return;
    const Instrument& tone = Find(band.instruments, name);
    // Must happen before the lookup, so that all hits of a drum share one rendering whatever their
    // written pitch.
    if (tone.pitch > 0) pitch = tone.pitch;
    const auto [known, isNew] =
        notes.try_emplace({name, std::lround(pitch * 100), std::lround(beats * 100)});
    // Stops the note at 95% of its time, which leaves a small gap before the next. Gain and pan
    // are applied while mixing, so they are not part of the key.
    if (isNew) known->second = RenderTone(tone, pitch, static_cast<float>(beats * beat * 0.95));
    mix.Add(known->second, Swing(at) * beat, gain, pan);
  }

  // Plays one track over a part. Its bars repeat when the part has more, starting over with each
  // part. The characters of a bar share its four beats equally: in "x-o.", each lasts one beat,
  // "x" is held for two, and "o" starts at beat 2. A hold cannot reach into the next bar.
  void PlayTrack(const BandTrack& track, const PiecePart& part, double start) {
    if (track.bars.empty()) return;
    for (std::size_t bar = 0; bar < part.chords.size(); ++bar, start += BeatsInBar) {
      const Chord chord(part.chords[bar]);
      const std::string& steps = track.bars.at(bar % track.bars.size());
      const double step = static_cast<double>(BeatsInBar) / static_cast<double>(steps.size());
      for (std::size_t i = 0; i < steps.size(); ++i) {
        std::size_t end = i + 1;
        while (end < steps.size() && steps[end] == '-') ++end;
        PlayStep(track, chord, steps[i], start + static_cast<double>(i) * step,
                 static_cast<double>(end - i) * step);
      }
    }
  }

  void PlayStep(const BandTrack& track, const Chord& chord, char step, double at, double beats) {
    constexpr float Soft = 0.5f;
    // Chord keys count from C4, so octave 4 shifts nothing and octave 3 lowers by 12 semitones.
    const int octave = 12 * (track.octave - 4);
    const auto hit = [&](int key, float gain) {
      Hit(track.instrument, ToPitch(octave + key), at, beats, track.gain * gain, track.pan);
    };
    // A digit picks a note of the chord by its interval above the root. Characters that match none
    // of these cases, such as "-" and ".", are silent.
    if (step >= '1' && step <= '8') hit(chord.GetRoot() + chord.GetInterval(step - '0'), 1);
    if (step == 'x') hit(chord.GetRoot(), 1);
    if (step == 'o') hit(chord.GetRoot(), Soft);
    if (step == 'c') {
      // F, in semitones above C. Each note of the chord is played in the octave nearest to it.
      constexpr int Hand = 5;
      for (const int key : chord.GetVoicing(Hand)) hit(key, Soft);
    }
  }

  // Plays bars such as "C5 - E5 . G5 A5". The words of a bar last equally long: a note, "-" to hold
  // the note before it, or "." for a rest.
  void PlayLines(const std::string& name, const std::vector<std::string>& bars, double start,
                 float gain) {
    for (const std::string& bar : bars) {
      const std::vector<std::string_view> words = SplitWords(bar);
      // An empty bar has no words but still passes four beats; the minimum of 1 avoids dividing by
      // zero. With the six words above, a step is 4 / 6 of a beat, and C5 is held for two steps.
      const double step = static_cast<double>(BeatsInBar) /
                          static_cast<double>(std::max<std::size_t>(words.size(), 1));
      for (std::size_t i = 0; i < words.size(); ++i) {
        std::size_t end = i + 1;
        while (end < words.size() && words[end] == "-") ++end;
        Hit(name, ParsePitch(words[i]), start + static_cast<double>(i) * step,
            static_cast<double>(end - i) * step, gain);
      }
      start += BeatsInBar;
    }
  }

  void PlayChart(const std::string& lead, float gain) {
    // If the table cannot be read, the song plays without these notes.
    const auto table = ReadCsv(ReadAssetFile("tables/" + piece.chart).value_or(""));
    constexpr std::size_t Location = 2, Name = 3, Octave = 4, Length = 5;
    for (const std::vector<std::string>& row : table) {
      int name = 0, octave = 0;
      double at = 0, beats = 0;
      // The size check comes first, because the other conditions index the row. The beat is what
      // follows the last comma of its cell, or the whole cell if there is none. It counts from the
      // start of the sound, so it includes the count-in.
      if (row.size() <= Length || !ParseText(row[Name], name) || !ParseText(row[Octave], octave) ||
          !ParseText(row[Length], beats) ||
          !ParseText(std::string_view(row[Location]).substr(row[Location].rfind(',') + 1), at)) {
        continue;  // skips comments and the header row
      }
      Hit(lead, ToPitch((octave - 4) * 12 + name), at, beats, gain);
    }
  }

  // Plays the count-in and the final chord.
  void PlayFrame(double end) {
    constexpr float Loud = 0.16f, Soft = 0.1f;
    // The pitch of 1 only has to get past the check for rests in Hit when the instrument has a
    // pitch of its own. The first beat is the louder one.
    for (int i = 0; i < piece.firstBeat; ++i) Hit("wood", 1, i, 1, i ? Soft : Loud);
    const Chord home(Find(piece.parts, piece.form.substr(0, 1), Parts).chords.at(0));
    // Every track plays the first chord of the first part, even one that `in` keeps out of that
    // part.
    for (const BandTrack& track : style.tracks) PlayStep(track, home, 'c', end, 3);
  }

  // The order of these members matters: `mix` is built from `piece`, `beat` and `isSong`, which
  // must be initialized before it.
  const Piece& piece;
  const Band& band;
  const Style& style;
  double beat;
  bool isSong;
  SoundMix mix;
  // Keyed by instrument, hundredths of a hertz and hundredths of a beat. Lengths in beats suffice
  // because the tempo is fixed for one player.
  std::map<std::tuple<std::string, long, long>, std::vector<float>> notes;
};

}  // namespace

Sound Render(const Piece& piece, const Band& band) { return Player(piece, band).Play(); }

}  // namespace racer::engine
