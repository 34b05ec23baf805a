/*
 * Sings a text in made-up syllables. The text is split into syllables, each with one vowel, and
 * each becomes a note whose pitch follows the mood's melody. A note is the voice's tone rendered
 * through three band filters, two at the vowel's formants and one at the pitch, plus a hiss for a
 * consonant. One mix collects the notes and gets the reverb last.
 */
#include "engine/audio/mix.h"
#include "engine/audio/recipes.h"
#include "engine/text/utf8.h"

namespace racer::engine {
namespace {

// The two formants of a vowel, in Hz.
struct Vowel {
  float low, high;
};
constexpr Vowel A{800, 1250}, E{480, 1850}, I{310, 2250}, O{480, 880}, U{340, 720};

struct Syllable {
  Vowel vowel;
  bool isFirst;       // whether it begins a word
  bool hasConsonant;  // a consonant precedes the vowel
  float pause;        // seconds of silence before the syllable
};

// The vowel that is sung for a letter; nothing for consonants. Ignores accents.
std::optional<Vowel> FindVowel(char32_t letter) {
  constexpr std::pair<std::u32string_view, Vowel> vowels[] = {{U"aàáâãäåăąаяAÀÁÂÃÄÅАЯ", A},
                                                              {U"eèéêëęěеэёEÈÉÊËЕЭЁ", E},
                                                              {U"iìíîïıyýиыйIÌÍÎÏİYИЫ", I},
                                                              {U"oòóôõöøоOÒÓÔÕÖØО", O},
                                                              {U"uùúûüůуюUÙÚÛÜУЮ", U}};
  for (const auto& [letters, vowel] : vowels) {
    if (letters.find(letter) != letters.npos) return vowel;
  }
  return std::nullopt;
}

// Whether the letter is a whole syllable or word, as in Chinese.
bool IsWholeSyllable(char32_t letter) { return letter >= 0x3040; }

// Neighbouring vowels share a syllable, but each sign has its own. "Go, Leo" gives two: O, then E
// after a pause of 0.16 s; the last o adds none.
std::vector<Syllable> FindSyllables(std::string_view text) {
  constexpr float Breath = 0.16f;
  constexpr Vowel All[] = {A, E, I, O, U};
  std::vector<Syllable> syllables;
  bool isFirst = true, wasVowel = false, hasConsonant = false;
  float pause = 0;
  for (std::size_t offset = 0; offset < text.size();) {
    const char32_t letter = NextCharacter(text, offset);
    // Full-width forms start at 0xff00, so a mark such as ！ is not sung as a sign.
    const bool isSign = IsWholeSyllable(letter) && letter < 0xff00;
    // The code point picks a sign's vowel, so a sign sounds the same each time: 0x4e00 is 19968,
    // and 19968 % 5 = 3 gives O.
    const std::optional<Vowel> vowel =
        isSign ? std::optional(All[letter % std::size(All)]) : FindVowel(letter);
    if (vowel && (!wasVowel || isSign)) {
      syllables.push_back({*vowel, isFirst, hasConsonant || isSign, pause});
      isFirst = false;
      pause = 0;
    }
    wasVowel = vowel.has_value();
    hasConsonant = !vowel && letter != U' ';
    if (letter == U' ') isFirst = true;
    if (std::u32string_view(U",.!?:;。、！？，").find(letter) != std::u32string_view::npos) {
      isFirst = true;
      // Set rather than added, so "..." makes one pause. Marks before the first syllable make
      // none.
      if (!syllables.empty()) pause = Breath;
    }
  }
  if (syllables.empty()) syllables.push_back({A, true, false, 0});
  return syllables;
}

// Interpolates linearly for `way` from 0 to 1: {0, 4, 2} at 0.75 gives position 1.5, hence 3. The
// clamped indices keep 1 on the last value.
float Along(const std::vector<float>& melody, float way) {
  if (melody.empty()) return 0;
  const float at = way * static_cast<float>(melody.size() - 1);
  const auto index = std::min(static_cast<std::size_t>(at), melody.size() - 1);
  const float next = melody[std::min(index + 1, melody.size() - 1)];
  return melody[index] + (next - melody[index]) * (at - static_cast<float>(index));
}

}  // namespace

Sound Render(const AnnouncerRecipe& announcing, const AnnouncerRecipe::Mood& mood,
             std::string_view text) {
  constexpr float HighShare = 0.7f, ChestShare = 0.25f, Ringing = 0.5f, LastLength = 1.7f;
  const AnnouncerRecipe::Voice& voice = announcing.voice;
  const std::vector<Syllable> syllables = FindSyllables(text);
  const float length = 1 / mood.speed, base = ParsePitch(voice.pitch);
  float whole = Ringing + length * LastLength;
  // Counts a full length for the last syllable too, which leaves that length plus Ringing after
  // its note for the sound to fade.
  for (const Syllable& syllable : syllables) whole += length + syllable.pause;

  SoundMix mix(whole, 1, false);
  Tone hiss{.wave = Wave::noise,
            .attack = 0.002f,
            .decay = 0.05f,
            .filter = Filter::band,
            .cutoff = {3200},
            .resonance = 1};
  float at = 0;
  for (std::size_t i = 0; i < syllables.size(); ++i) {
    const Syllable& syllable = syllables[i];
    const bool isLast = i + 1 == syllables.size();
    const float way =
        static_cast<float>(i) / static_cast<float>(std::max<std::size_t>(syllables.size() - 1, 1));
    const float key = Along(mood.melody, way) + (syllable.isFirst ? mood.lilt : 0);
    const float pitch = base * std::exp2(key / 12);
    const float seconds = length * (isLast ? LastLength : 0.86f);
    at += syllable.pause;
    if (syllable.hasConsonant)
      mix.Add(RenderTone(hiss, static_cast<float>(i + 1), 0.03f), at, 0.25f);
    const auto sing = [&](float formant, float gain) {
      Tone tone = voice.tone;
      tone.filter = Filter::band;
      // The formant rises from 80% to its full value and then stays. A larger size lowers it: 800
      // Hz at size 1.25 goes from 512 to 640.
      tone.cutoff = {formant * 0.8f / voice.size, formant / voice.size, formant / voice.size};
      tone.bend = isLast ? std::vector<float>{0.94f, 1, mood.end} : std::vector<float>{0.94f, 1, 1};
      mix.Add(RenderTone(tone, pitch, seconds), at, gain);
    };
    sing(syllable.vowel.low, 1);
    sing(syllable.vowel.high, HighShare);
    // Multiplying by the size cancels the division in `sing`, so this band lies on the sung pitch
    // itself.
    sing(pitch * voice.size, ChestShare);
    at += isLast ? seconds : length;
  }
  mix.AddReverb(voice.room);
  return mix.Finish(mood.loudness);
}

}  // namespace racer::engine
