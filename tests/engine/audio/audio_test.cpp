/*
 * Plays clips through an AudioSource and compares what the device puts out with what the clip
 * holds at that time; the tests after the fixture's check mixing, tones, loudness and chords
 * without a source. Most clips are ramps whose sample values are their own frame numbers, so one
 * recorded value tells the playing position. Tests set up the source, run frames on the manual
 * clock and read `samples`, which keeps growing until a test clears it. Most expected values are
 * therefore seconds times Rate.
 */
#include <AL/al.h>
#include <sndfile.h>

#include <future>

#include "engine/audio/audio_system.h"
#include "engine/audio/chord.h"
#include "engine/audio/loudness.h"
#include "engine/audio/mix.h"
#include "engine/audio/tone.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/host/device.h"
#include "engine/scene/transform.h"
#include "engine/task/worker.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

constexpr int Rate = 44100;

// Records what the device plays. The value of each sample is its position in the clip.
class AudioTest : public test::EngineTest {
 protected:
  // Records one frame and throws it away, so that index 0 of the recording is the first moment of
  // the test.
  AudioTest() : source(SceneObject::Create("source").AddComponent<AudioSource>()) {
    AudioSystem::Instance().Record(&samples);
    RunFrames(1);
    samples.clear();
  }
  ~AudioTest() override {
    for (const Ref<AudioClip>& clip : clips) Destroy(clip);
  }

  static Sound MakeRamp(int frames) {
    Sound ramp{{}, 2, Rate};
    for (int i = 1; i <= frames; ++i) ramp.samples.insert(ramp.samples.end(), 2, ToSample(i));
    return ramp;
  }
  // Wraps at 30000 to fit into 16 bits. The longest ramp used here has 22050 frames, so its values
  // stay unique.
  static std::int16_t ToSample(int frame) { return static_cast<std::int16_t>(frame % 30000); }
  AudioClip* MakeClip(int frames) {
    return clips.emplace_back(new AudioClip(MakeRamp(frames))).Get();
  }

  // Returns the clip's frame at that place of the recording, counted from 1; 0 for silence.
  int GetFrame(std::size_t at) const {
    // A frame is two interleaved samples; the first of them times 32768 gives back the 16-bit
    // number.
    return static_cast<int>(std::lround(samples.at(2 * at) * 32768));
  }
  int GetLastFrame() const { return GetFrame(samples.size() / 2 - 1); }
  void RunOddFrames(int count) {
    for (int i = 0; i < count; ++i) {
      // Frames last 0.011, 0.028 and 0.045 s in turn, so that sounds start and end in the middle
      // of frames. Twenty of them cover 0.543 s.
      const double seconds = 0.011 + 0.017 * (i % 3);
      Time::AdvanceManualClock(seconds);
      running->RunFrame(seconds);
    }
  }

  std::vector<float> samples;
  std::vector<Ref<AudioClip>> clips;
  AudioSource& source;
};

TEST_F(AudioTest, DelayedStartIsExactToTheSample) {
  struct Case {
    double position, delay;
    bool isLooping;
  };
  constexpr int Frames = 5000;
  for (const Case& c : {Case{0, 0.25, false}, Case{0.05, 0.1, false}, Case{0, 0.1, true},
                        Case{0.05, 0.1, true}, Case{0.05, 0, true}}) {
    samples.clear();
    source.clip = MakeClip(Frames);
    source.isLooping = c.isLooping;
    source.PlayFrom(c.position, c.delay);
    RunOddFrames(20);
    const auto start = static_cast<int>(std::lround(c.delay * Rate));
    const auto first = static_cast<int>(std::lround(c.position * Rate));
    for (int i = 0; i < start + 2 * Frames && i < std::ssize(samples) / 2; ++i) {
      const int frame = first + i - start;
      // For position 0.05 and delay 0.1, start is 4410 and first is 2205: sample 4410 must hold
      // frame 2206, and a loop is back at frame 1 after 2795 more.
      const int expected = i < start        ? 0
                           : c.isLooping    ? frame % Frames + 1
                           : frame < Frames ? frame + 1
                                            : 0;
      ASSERT_NEAR(GetFrame(i), expected, 1) << "at " << i << ", delay " << c.delay;
    }
  }
}

TEST_F(AudioTest, MutedSoundContinuesAndPausedSoundWaits) {
  source.clip = MakeClip(Rate / 2);
  source.Play();
  Run(0.1);
  const int before = GetLastFrame();
  EXPECT_NEAR(before, 0.1 * Rate, 2);
  // A muted sound keeps moving: 0.1 s heard, 0.1 s muted and 0.1 s heard again lead to frame
  // 13230.
  source.SetIsMuted(true);
  Run(0.1);
  EXPECT_EQ(GetLastFrame(), 0);
  source.SetIsMuted(false);
  Run(0.1);
  EXPECT_NEAR(GetLastFrame(), 0.3 * Rate, 2);

  source.Pause();
  EXPECT_FALSE(source.IsPlaying());
  Run(1);
  EXPECT_EQ(GetLastFrame(), 0);
  EXPECT_NEAR(source.GetPosition(), 0.3, 1e-3);
  source.Resume();
  Run(0.1);
  EXPECT_NEAR(GetLastFrame(), 0.4 * Rate, 2);
  EXPECT_TRUE(source.IsPlaying());
  // 0.4 s and 0.2 s more are past the clip's end at 0.5 s, so the source stops by itself.
  Run(0.2);
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_EQ(GetLastFrame(), 0);
}

TEST_F(AudioTest, SoundPausesInBackground) {
  source.clip = MakeClip(Rate / 2);
  source.Play();
  Run(0.1);
  running->Pause();
  // The 100 s that pass while the game is paused must not move the sound, which goes on to 0.2 s,
  // frame 8820.
  Time::AdvanceManualClock(100);
  running->Resume();
  Run(0.1);
  EXPECT_NEAR(GetLastFrame(), 0.2 * Rate, 2);
}

TEST_F(AudioTest, ShotsOverlapAndFollowTheirSource) {
  AudioClip* shot = MakeClip(Rate / 2);
  source.PlayOneShot(shot);
  Run(0.1);
  source.PlayOneShot(shot, 0.5f);
  source.PlayOneShot(nullptr);
  Run(0.1);
  // Overlapping shots add up: the first is at frame 8820, the second at 4410 with half the volume,
  // which makes 11025.
  EXPECT_NEAR(GetLastFrame(), 0.2 * Rate + 0.05 * Rate, 4);
  auto& group = SceneObject::Create("group").AddComponent<AudioMixerGroup>();
  group.volume = 0.5f;
  source.mixerGroup = &group;
  // The group's volume reaches shots that are already playing: (13230 + 4410) / 2 = 8820.
  Run(0.1);
  EXPECT_NEAR(GetLastFrame(), (0.3 * Rate + 0.1 * Rate) / 2, 4);
  source.GetObject().SetActive(false);
  Run(0.1);
  EXPECT_EQ(GetLastFrame(), 0);
}

TEST_F(AudioTest, LateClipsStartAtCurrentPosition) {
  source.clip = clips.emplace_back(new AudioClip()).Get();
  source.Play();
  Run(0.2);
  EXPECT_TRUE(source.IsPlaying());
  // The clip had no samples for 0.2 s but counted as playing, so its sound joins in at 0.2 s and
  // not at its beginning.
  source.clip->SetSound(MakeRamp(Rate / 2));
  Run(0.1);
  EXPECT_NEAR(GetLastFrame(), 0.3 * Rate, 2);
  Destroy(source.clip);
  Run(0.1);
  EXPECT_EQ(GetLastFrame(), 0);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, ShotsOfLateClipsStartWhenReady) {
  AudioClip* late = clips.emplace_back(new AudioClip()).Get();
  AudioClip* never = clips.emplace_back(new AudioClip()).Get();
  source.PlayOneShot(late);
  source.PlayOneShot(never);
  Run(0.2);
  late->SetSound(MakeRamp(Rate / 2));
  Run(0.1);
  // Unlike a clip started with Play, a late shot begins with its first frame.
  EXPECT_NEAR(GetLastFrame(), 0.1 * Rate, 0.02 * Rate);
  Run(4);
  // After more than 4 s of waiting the shot has been given up, so samples that arrive now stay
  // silent.
  never->SetSound(MakeRamp(Rate / 2));
  Run(0.1);
  EXPECT_EQ(GetLastFrame(), 0);
}

TEST_F(AudioTest, WorldSoundIsPannedToItsSide) {
  auto& ears = SceneObject::Create("ears").AddComponent<AudioListener>();
  // The signal is constant and mono, so a difference between left and right can only come from the
  // place.
  Sound mono{std::vector<std::int16_t>(Rate, 10000), 1, Rate};
  source.clip = clips.emplace_back(new AudioClip(mono)).Get();
  source.isInWorld = true;
  const auto listen = [&](Vector3 place) {
    source.GetTransform().SetPosition(place);
    source.Play();
    Run(0.2);
    return Vector2(samples[samples.size() - 2], samples.back());
  };
  const Vector2 right = listen({10, 0, 0}), far = listen({200, 0, 0});
  EXPECT_GT(right.y, 2 * right.x);
  EXPECT_LT(far.y, right.y / 4);
  ears.GetTransform().SetPosition({20, 0, 0});
  const Vector2 left = listen({10, 0, 0});
  EXPECT_GT(left.x, 2 * left.y);
}

TEST_F(AudioTest, SoundFilesReplaceRecipes) {
  const std::string name = "sounds/AudioClips/SFX_Eat_Donut";
  const std::pair<const char*, int> formats[] = {{".wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16},
                                                 {".flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16},
                                                 {".ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS}};
  for (const auto& [extension, format] : formats) {
    for (const double seconds : {0.5, 4.0}) {
      const auto path = Device::GetDataFolder() / (std::string("sound") + extension);
      SF_INFO info{0, 22050, 1, format, 0, 0};
      SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
      const std::vector<float> tone = RenderTone({}, 440, static_cast<float>(seconds));
      // The tone is rendered at 44100 samples a second, but only 22050 for each second are
      // written. The file thus lasts `seconds` at half the pitch, and only its length is checked.
      sf_write_float(file, tone.data(), static_cast<sf_count_t>(22050 * seconds));
      sf_close(file);
      SetAssetFile(name + extension, path);
      ReloadAssets();
      auto* clip = FindAsset<AudioClip>("AudioClips/SFX_Eat_Donut");
      ASSERT_TRUE(clip);
      while (!clip->IsReady()) RunFrames(1);
      EXPECT_NEAR(clip->GetLength(), seconds, 0.01) << extension;
      // Removes the replacement; otherwise this format would still be registered when the next one
      // is tried.
      SetAssetFile(name + extension, {});
    }
  }
  EXPECT_FALSE(FindAsset<AudioClip>("AudioClips/SFX_Nobody_Made"));
  EXPECT_FALSE(FindAsset<AudioClip>("AudioClips/../../songs"));
}

// A race may end while its sounds are still being made.
TEST_F(AudioTest, ClipsDestroyedWhileLoadingLeaveNoBuffers) {
  const auto countBuffers = [] {
    int count = 0;
    for (ALuint buffer = 1; buffer < 1000; ++buffer) count += alIsBuffer(buffer);
    return count;
  };
  const int before = countBuffers();
  for (const char* name : {"SFX_Crowd_Murmur", "Sandstorm"}) {
    Destroy(FindAsset<AudioClip>(fmt::format("AudioClips/{}", name)));
  }
  auto* const last = FindAsset<AudioClip>("AudioClips/SFX_Common_Start");  // made after the others
  // Work on the destroyed clips is over once this later one is ready, so a buffer left by them
  // would be counted below.
  EXPECT_TRUE(WaitFor([&] { return last->IsReady(); }));
  Destroy(last);
  RunFrames(1);
  EXPECT_EQ(countBuffers(), before);
}

// The race's music is loaded just before the announcer says that the athletes are off.
TEST_F(AudioTest, VoicesDoNotWaitForMusic) {
  auto made = std::make_shared<std::promise<void>>();
  // Keeps a worker busy until the promise is fulfilled, as long music would; the voice must become
  // ready meanwhile.
  StartTask(OnWorker([music = made->get_future().share()] { music.wait(); }, true));
  const auto* const voice = FindAsset<AudioClip>("AudioVoice/announcer_4/And they're off!");
  EXPECT_TRUE(WaitFor([&] { return voice->IsReady(); }));
  made->set_value();
}

TEST(MixTest, NoteBeyondEndOfLoopContinuesAtStart) {
  const std::vector<float> note(Rate / 2, 0.1f);
  SoundMix loop(1, 2, true), once(1, 2, false);
  // Half a second from 0.75 reaches 1.25. The loop plays the last quarter at its start, while the
  // other mix cuts it off.
  for (SoundMix* mix : {&loop, &once}) mix->Add(note, 0.75);
  const auto sampleAt = [](const SoundMix& mix, double seconds) {
    return mix.Finish(-20).samples.at(2 * static_cast<std::size_t>(seconds * Rate));
  };
  EXPECT_EQ(sampleAt(loop, 0.2), sampleAt(loop, 0.8));
  EXPECT_EQ(sampleAt(loop, 0.3), 0);
  EXPECT_EQ(sampleAt(once, 0.2), 0);
}

TEST(ToneTest, NotesHaveTheirPitch) {
  for (const auto& [text, pitch] : std::initializer_list<std::pair<const char*, float>>{
           {"A4", 440}, {"C5", 523.25f}, {"F#3", 185}, {"B", 493.88f}, {"1250", 1250}, {".", 0}}) {
    // Neighbouring semitones are about 6 percent apart, so a tolerance of 1 percent excludes a
    // wrong note. A letter alone means octave 4, a plain number is in hertz, and a dot has pitch
    // 0.
    EXPECT_NEAR(ParsePitch(text), pitch, 0.01f * pitch) << text;
  }
  Tone tone;
  tone.bend = {1, 2};
  for (const Wave wave : {Wave::sine, Wave::triangle, Wave::saw, Wave::square}) {
    tone.wave = wave;
    const std::vector<float> samples = RenderTone(tone, 200, 1);
    int periods = 0;
    // Each period rises through zero once; 200 / ln 2 expects about 288.5 of them.
    for (int i = 1; i < Rate; ++i) periods += samples[i - 1] < 0 && samples[i] >= 0;
    // The pitch rises exponentially from 200 to 400 Hz.
    EXPECT_NEAR(periods, 200 / std::log(2), 3);
  }
}

TEST(ToneTest, StringsHaveTheirPitch) {
  const std::vector<float> samples = RenderTone({.wave = Wave::string}, 200, 1);
  // The samples resemble themselves most after one period.
  const auto compare = [&](int shift) {
    double sum = 0;
    for (int i = Rate / 4; i < Rate / 2; ++i) sum += samples[i] * samples[i + shift];
    return sum;
  };
  // The search covers shifts from 150 to 299. This leaves out very short ones, at which
  // neighbouring samples are alike anyway, and two whole periods, 441. One period is 220.5
  // samples.
  int period = 150;
  for (int shift = period; shift < 300; ++shift) {
    if (compare(shift) > compare(period)) period = shift;
  }
  EXPECT_NEAR(period, Rate / 200, 1);
}

TEST(LoudnessTest, MatchesLufsStandard) {
  const auto measure = [](float pitch) {
    std::vector<float> tone(Rate);
    for (int i = 0; i < Rate; ++i)
      tone[i] = std::sin(2 * Pi * pitch * static_cast<float>(i) / Rate);
    return GetWholeLoudness({tone});
  };
  EXPECT_NEAR(measure(997), -3.01, 0.05);  // a full-scale sine, as the LUFS standard defines it
  // Loudness is weighted by frequency: at equal amplitude, bass counts less and treble more.
  EXPECT_LT(measure(40), measure(997) - 3);
  EXPECT_GT(measure(4000), measure(997) + 2);
}

TEST(ChordTest, NotesStayNearTheGivenKey) {
  const std::pair<const char*, std::vector<int>> cases[] = {
      {"C", {0, 4, 7}},    {"Am", {9, 0, 4}},    {"G7", {7, 11, 2, 5}}, {"Fmaj7", {5, 9, 0, 4}},
      {"Gsus", {7, 0, 2}}, {"Bdim", {11, 2, 5}}, {"F#m", {6, 9, 1}},    {"Dm7", {2, 5, 9, 0}}};
  // Keys count semitones from C, with the root first. Each note takes the octave nearest to 5: in
  // Am, C is 0 and not 12, which would be 7 away.
  for (const auto& [name, keys] : cases) EXPECT_EQ(Chord(name).GetVoicing(5), keys) << name;
}

}  // namespace
}  // namespace racer::engine
