/*
 * Checks the sound of the game: effects, fading music, the choice of the active listener, and the
 * presence and loudness of the sound files. The fixture creates the sound scene and takes its
 * music source, whose volume, clip and playing state the music tests read. Listen records the
 * output, so that effects are judged by what is heard. The last two tests find clips by name, wait
 * until they are ready and compare their loudness with fixed limits. They also check the lengths,
 * which for music are computed from the score.
 */
#include "core/audio/audio_controller.h"

#include "core/audio/audio_listener_controller.h"
#include "core/audio/sound_extensions.h"
#include "engine/audio/audio_system.h"
#include "engine/audio/recipes.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/json.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

using engine::AudioClip;

class AudioControllerTest : public test::EngineTest {
 protected:
  AudioControllerTest() : scene(engine::Instantiate(*engine::FindTemplate("app/sound"))) {
    RunFrames(2);
    music = scene.Find("musicEffect")->GetComponent<engine::AudioSource>();
    effects = scene.Find("soundEffect")->GetComponent<engine::AudioSource>();
  }

  // Returns the highest amplitude that was played during the given time, or 0 for silence.
  // Recording has to be switched off before samples goes out of scope, because the audio system
  // holds a pointer to it until then.
  float Listen(double seconds) {
    std::vector<float> samples;
    engine::AudioSystem::Instance().Record(&samples);
    Run(seconds);
    engine::AudioSystem::Instance().Record(nullptr);
    float loudest = 0;
    for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
    return loudest;
  }

  engine::SceneObject& scene;
  engine::AudioSource *music = nullptr, *effects = nullptr;
};

TEST_F(AudioControllerTest, SoundEffectsFollowTheirOption) {
  const auto* confirm =
      engine::FindAsset<AudioClip>(std::string("AudioClips/") + AudioConstant::SfxConfirm);
  // A clip becomes ready some time after it is found. Playing it earlier could leave the recording
  // silent.
  ASSERT_TRUE(WaitFor([&] { return confirm->IsReady(); }));
  AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
  AudioController::PlayShotWithLoad("SFX_Nobody_Made");
  EXPECT_GT(Listen(0.2), 0.05f);
  // This must silence new sounds and any rest of the previous one, since the next recording has to
  // be exactly 0. The music has an option of its own and stays unmuted.
  GameOptions::Instance().SetIsSoundEffectsOn(false);
  AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
  EXPECT_EQ(Listen(0.1), 0);
  EXPECT_FALSE(music->IsMuted());

  // A source that appears later starts muted, even if it plays before its first frame.
  auto& late = engine::SceneObject::Create("late");
  auto& source = late.AddComponent<engine::AudioSource>();
  late.AddComponent<AudioSourceEntity>();
  EXPECT_TRUE(source.IsMuted());
  RunFrames(2);
  EXPECT_TRUE(source.IsMuted());
  GameOptions::Instance().SetIsSoundEffectsOn(true);
  EXPECT_FALSE(source.IsMuted());
  engine::Destroy(&late);
  // The option changes once more after the source is gone, to show that a destroyed source does
  // not disturb the switch.
  GameOptions::Instance().SetIsSoundEffectsOn(false);
}

TEST_F(AudioControllerTest, MusicFadesInRealTimeAndKeepsPlaying) {
  // With a time scale of 0, game time stands still, so the fades below can only finish if they
  // count real time.
  engine::Time::SetScale(0);
  GameOptions::Instance().SetIsMusicOn(false);
  AudioController::PlayHomeBgm();
  EXPECT_FALSE(music->IsPlaying());
  GameOptions::Instance().SetIsMusicOn(true);
  AudioController::PlayHomeBgm();
  EXPECT_EQ(music->GetVolume(), 0);
  Run(3.1);
  EXPECT_FLOAT_EQ(music->GetVolume(), 0.6f);

  AudioController::StopMusicFade();
  Run(3.1);
  EXPECT_EQ(music->GetVolume(), 0);
  EXPECT_TRUE(music->IsPlaying());
  AudioController::PlayHomeBgm();
  Run(3.1);
  EXPECT_FLOAT_EQ(music->GetVolume(), 0.6f);
  AudioController::StopMusic();
  EXPECT_FALSE(music->IsPlaying());
}

TEST_F(AudioControllerTest, RaceMusicCancelsPreviousFade) {
  AudioController::PlayHomeBgm();
  Run(1);
  AudioController::StopMusicFade();
  Run(1);
  // The fade-out is still under way when the race music starts. If it were not cancelled, it would
  // go on pulling the volume down, and 0.6 would not be reached.
  AudioController::PlayGameBgm();
  Run(3);
  EXPECT_FLOAT_EQ(music->GetVolume(), 0.6f);
  EXPECT_EQ(music->clip, engine::FindAsset<AudioClip>("AudioBgm/theme_bgm_1"));
  AudioController::SetGameBgm("theme_bgm_3");
  AudioController::PlayGameBgm();
  EXPECT_EQ(music->clip, engine::FindAsset<AudioClip>("AudioBgm/theme_bgm_3"));
}

TEST_F(AudioControllerTest, OnlyOneListenerIsActive) {
  const auto make = [](const char* type) {
    const std::string xml = fmt::format(
        R"(<Object><AudioListener/><AudioListenerEntity listenerType="{}"/></Object>)", type);
    std::vector<std::string> problems;
    engine::SceneObject* authored = engine::ReadTemplate(xml, type, problems);
    engine::SceneObject* made = &engine::Instantiate(*authored);
    // The authored object has a listener of its own and has to go, so that only the copy takes
    // part.
    engine::Destroy(authored);
    return made;
  };
  auto *first = scene.Find("listener"), *athlete = make("Athlete"), *other = make("Athlete");
  RunFrames(2);
  const auto isOn = [](engine::SceneObject* object) {
    return object->GetComponent<engine::AudioListener>()->IsEnabled();
  };
  EXPECT_TRUE(isOn(first) && !isOn(athlete) && !isOn(other));
  auto& controller = *AudioListenerController::Instance();
  controller.ActiveListener(*athlete->GetComponent<AudioListenerEntity>());
  EXPECT_TRUE(!isOn(first) && isOn(athlete) && !isOn(other));
  // Destroying the active listener hands the role back to the first one, not to the other athlete.
  engine::Destroy(athlete);
  EXPECT_TRUE(isOn(first) && !isOn(other));
  // Choosing by type finds the one athlete listener that is left. Losing the inactive first
  // listener afterwards changes nothing.
  controller.ActiveListener(AudioListenerType::Athlete);
  EXPECT_TRUE(!isOn(first) && isOn(other));
  engine::Destroy(first);
  EXPECT_TRUE(isOn(other));
  engine::Destroy(other);
}

// Returns the level of the loudest twentieth of a second, in decibels.
float GetLoudness(const engine::Sound& sound) {
  // The samples of all channels lie in one array, so a moment at 44100 Hz in stereo has 44100 * 2
  // / 20 = 4410 of them. It must not be 0, or the loop would never advance.
  const std::size_t moment = static_cast<std::size_t>(sound.rate * sound.channels / 20);
  double loudest = 0;
  for (std::size_t start = 0; start < sound.samples.size(); start += moment) {
    const std::size_t end = std::min(start + moment, sound.samples.size());
    double sum = 0;
    for (std::size_t i = start; i < end; ++i) sum += std::pow(sound.samples[i] / 32768.0, 2);
    // A shorter last moment is still divided by the full length, as if silence followed, so a few
    // loud samples at the end count for less.
    loudest = std::max(loudest, sum / static_cast<double>(moment));
  }
  // The factor is 10 because loudest is a mean of squares: a steady amplitude of 0.25 gives
  // 0.0625, or about -12 dB. Pure silence gives minus infinity, which fails the limits of the
  // tests.
  return static_cast<float>(10 * std::log10(loudest));
}

TEST_F(AudioControllerTest, AllSoundsExistWithBalancedLoudness) {
  using Constant = AudioConstant;
  std::vector<std::string> names{Constant::SfxCommonStart,
                                 Constant::SfxCountdown,
                                 Constant::SfxConfirm,
                                 Constant::SfxBack,
                                 Constant::SfxFail,
                                 Constant::SfxGachaCharging,
                                 Constant::SfxGachaCoin,
                                 Constant::SfxGachaDrop,
                                 Constant::SfxGachaLever,
                                 Constant::SfxGachaOpen,
                                 Constant::SfxWhistleGold,
                                 Constant::SfxWhistleNormal,
                                 Constant::SfxWhistleGoldContinuous,
                                 Constant::SfxWhistleNormalContinuous,
                                 Constant::SFXHitBarrier,
                                 Constant::SFXEatDonut,
                                 Constant::SFXCowMoot,
                                 Constant::SFXHighFive1,
                                 Constant::SFXHighFive2,
                                 Constant::SFXHubGamePerfect,
                                 Constant::SFXHubGameGood,
                                 Constant::SFXHubGameMiss,
                                 Constant::SFXAthleteLvUpStart,
                                 Constant::SFXAthleteLvUpEnd,
                                 Constant::SFXNewStar,
                                 Constant::SFXPopUp2,
                                 Constant::SFXSoft3,
                                 "SFX_Boutique_opening",
                                 "SFX_Boutique_closing",
                                 "SFX_Boutique_tadaa",
                                 "SE_KEY3"};
  names.insert(names.end(), Constant::SfxHitPlayers.begin(), Constant::SfxHitPlayers.end());
  names.insert(names.end(), Constant::SFXAthleteLvUp.begin(), Constant::SFXAthleteLvUp.end());
  for (const std::string& name : names) {
    const auto* clip = engine::FindAsset<AudioClip>("AudioClips/" + name);
    // The wait below ends when the clip is ready or a failure was reported, so that a broken file
    // cannot hang the test.
    ASSERT_TRUE(clip) << name;
    while (!clip->IsReady() && TakeFailures().empty()) RunFrames(1);
    const float loudness = GetLoudness(clip->GetSound());
    EXPECT_TRUE(loudness > -24 && loudness < -5) << name << " " << loudness;
    EXPECT_LT(clip->GetLength(), 4) << name;
  }
}

TEST_F(AudioControllerTest, MusicExistsForHomeSceneriesAndSongs) {
  std::map<std::string, engine::Piece> songs, music;
  ASSERT_TRUE(engine::ReadJson(*engine::ReadAssetFile("songs.json"), songs, "songs.json"));
  ASSERT_TRUE(engine::ReadJson(*engine::ReadAssetFile("sounds/music.json"), music, "music.json"));
  EXPECT_GE(songs.size(), 5u);
  std::map<std::string, double> lengths;
  // A song of 128 beats at 120 beats per minute lasts 64 seconds.
  for (const auto& [name, song] : songs) lengths[name] = song.beats * 60 / song.bpm;
  for (const std::string name : {"main_bgm", "theme_bgm_1", "theme_bgm_2", "theme_bgm_3",
                                 "theme_bgm_4", "theme_bgm_5", "theme_bgm_10"}) {
    const engine::Piece& piece = music[name];
    for (const char part : piece.form) {
      // Each letter of the form names a part, and a part has one chord per bar. A bar of four
      // beats lasts 240 / bpm seconds: at 120, that is 2 seconds, so 16 bars last 32. A letter
      // without a part makes at() throw.
      const auto bars = static_cast<double>(piece.parts.at(std::string(1, part)).chords.size());
      lengths[name] += bars * 240 / piece.bpm;
    }
  }
  std::map<std::string, AudioClip*> pieces;
  for (const auto& [name, seconds] : lengths) {
    pieces[name] = engine::FindAsset<AudioClip>("AudioBgm/" + name);
  }
  for (const auto& [name, clip] : pieces) {
    ASSERT_TRUE(clip) << name;
    while (!clip->IsReady() && TakeFailures().empty()) RunFrames(1);
    // A loop must last whole bars, exact to the sample.
    EXPECT_NEAR(clip->GetLength(), lengths[name], 1.0 / 44100) << name;
    const float loudness = GetLoudness(clip->GetSound());
    // Music has to stay within a narrower range than the effects, -18 to -8 dB instead of -24 to
    // -5.
    EXPECT_TRUE(loudness > -18 && loudness < -8) << name << " " << loudness;
  }
}

}  // namespace
}  // namespace racer::core
