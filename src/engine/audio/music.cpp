#include "engine/audio/mix.h"
#include "engine/audio/recipes.h"
#include "engine/data/asset_files.h"
#include "engine/data/csv.h"
#include "engine/data/text_form.h"

namespace racer::engine {
namespace {

constexpr int BeatsInBar = 4;
constexpr float MusicLoudness = -19;

// Half-tones from the root of a chord to its steps 1 to 8.
int GetInterval(int step, bool isMinor) {
  constexpr int Major[] = {0, 2, 4, 5, 7, 9, 10, 12};
  return Major[step - 1] - (isMinor && step == 3 ? 1 : 0);
}

struct Chord {
  float root = 0;  // in octave 4
  bool isMinor = false;
  explicit Chord(std::string_view name) {
    isMinor = name.ends_with('m');
    if (isMinor) name.remove_suffix(1);
    root = ParsePitch(name);
  }
};

template <class T>
const T& Find(const std::map<std::string, T>& all, const std::string& name) {
  const auto found = all.find(name);
  if (found == all.end()) throw std::runtime_error("The band has no " + name);
  return found->second;
}

class Player {
 public:
  Player(const Piece& piece, const Band& band)
      : piece(piece),
        band(band),
        beat(60.0 / piece.bpm),
        isSong(piece.beats > 0),
        mix((isSong ? piece.beats : piece.chords.size() * BeatsInBar) * beat, 2, !isSong) {}

  Sound Play() {
    const Style& style = Find(band.styles, piece.style);
    for (const BandTrack& track : style.tracks) PlayTrack(track);
    const std::string& lead = style.lead;
    for (std::size_t bar = 0; bar < piece.melody.size(); ++bar) {
      PlayBar(lead, piece.melody[bar], GetStart(bar), style.leadGain);
    }
    if (!piece.chart.empty()) PlayChart(lead, style.leadGain);
    if (isSong) PlayFrame(style);
    mix.AddRoom(style.room);
    return mix.Finish(MusicLoudness);
  }

 private:
  double GetStart(std::size_t bar) const {
    return piece.firstBeat + static_cast<double>(bar * BeatsInBar);
  }

  // At a beat, for some beats. Equal notes are rendered once.
  void Hit(const std::string& name, float pitch, double at, double beats, float gain,
           float pan = 0) {
    if (pitch <= 0) return;
    const Instrument& tone = Find(band.instruments, name);
    if (tone.pitch > 0) pitch = tone.pitch;
    const auto [known, isNew] =
        notes.try_emplace({name, std::lround(pitch * 100), std::lround(beats * 100)});
    if (isNew) known->second = RenderTone(tone, pitch, static_cast<float>(beats * beat * 0.95));
    mix.Add(known->second, at * beat, gain, pan);
  }

  void PlayTrack(const BandTrack& track) {
    for (std::size_t bar = 0; bar < piece.chords.size(); ++bar) {
      const Chord chord(piece.chords[bar]);
      const std::string& steps = track.bars.at(bar % track.bars.size());
      const double step = static_cast<double>(BeatsInBar) / steps.size();
      for (std::size_t i = 0; i < steps.size(); ++i) {
        std::size_t end = i + 1;
        while (end < steps.size() && steps[end] == '-') ++end;
        PlayStep(track, chord, steps[i], GetStart(bar) + i * step, (end - i) * step);
      }
    }
  }

  void PlayStep(const BandTrack& track, const Chord& chord, char step, double at, double beats) {
    constexpr float Soft = 0.5f;
    const auto hit = [&](int degree, float gain) {
      const int key = 12 * (track.octave - 4) + GetInterval(degree, chord.isMinor);
      Hit(track.instrument, chord.root * std::exp2(static_cast<float>(key) / 12), at, beats,
          track.gain * gain, track.pan);
    };
    if (step >= '1' && step <= '8') hit(step - '0', 1);
    if (step == 'x') hit(1, 1);
    if (step == 'o') hit(1, Soft);
    if (step == 'c') {
      for (const int degree : {1, 3, 5}) hit(degree, Soft);
    }
  }

  // "C5 - E5 . G5 A5": so many even parts; "-" holds, "." rests.
  void PlayBar(const std::string& lead, const std::string& bar, double start, float gain) {
    std::istringstream text(bar);
    const std::vector<std::string> words(std::istream_iterator<std::string>(text), {});
    const double step = static_cast<double>(BeatsInBar) / std::max<std::size_t>(words.size(), 1);
    for (std::size_t i = 0; i < words.size(); ++i) {
      std::size_t end = i + 1;
      while (end < words.size() && words[end] == "-") ++end;
      Hit(lead, ParsePitch(words[i]), start + i * step, (end - i) * step, gain);
    }
  }

  void PlayChart(const std::string& lead, float gain) {
    const auto table = ReadCsv(ReadAssetFile("tables/" + piece.chart).value_or(""));
    constexpr std::size_t Location = 2, Name = 3, Octave = 4, Length = 5;
    for (const std::vector<std::string>& row : table) {
      int name = 0, octave = 0;
      double at = 0, beats = 0;
      if (row.size() <= Length || !ParseText(row[Name], name) || !ParseText(row[Octave], octave) ||
          !ParseText(row[Length], beats) ||
          !ParseText(std::string_view(row[Location]).substr(row[Location].rfind(',') + 1), at)) {
        continue;  // comments and the title
      }
      constexpr int A4 = 4 * 12 + 9;
      const auto key = static_cast<float>(octave * 12 + name - A4);
      Hit(lead, 440 * std::exp2(key / 12), at, beats, gain);
    }
  }

  // Counts in, and ends on the first chord.
  void PlayFrame(const Style& style) {
    for (int i = 0; i < piece.firstBeat; ++i) Hit("wood", 1, i, 1, i ? 0.5f : 0.8f);
    const Chord home(piece.chords.at(0));
    const double end = GetStart(piece.chords.size());
    for (const BandTrack& track : style.tracks) PlayStep(track, home, 'c', end, 3);
  }

  const Piece& piece;
  const Band& band;
  double beat;
  bool isSong;
  SoundMix mix;
  std::map<std::tuple<std::string, long, long>, std::vector<float>> notes;
};

}  // namespace

Sound Render(const Piece& piece, const Band& band) { return Player(piece, band).Play(); }

}  // namespace racer::engine
