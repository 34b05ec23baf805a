#pragma once

#include <optional>

#include "engine/audio/audio_clip.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

// A volume that several sources share.
class AudioMixerGroup : public Component {
 public:
  float volume = 1;

 private:
  BOOST_DESCRIBE_CLASS(AudioMixerGroup, (Component), (volume), (), ())
};

// Plays one clip at a time, and any number of one-shots over it. Muting, volume and group apply to
// all these sounds, and changes take effect in the same frame. Muted sounds keep playing silently.
class AudioSource : public Component {
 public:
  Ref<AudioClip> clip;  // for the next Play
  bool isLooping = false;
  bool isInWorld = false;  // louder near the AudioListener; otherwise equally loud everywhere
  // Plays whenever its object is enabled, so that templates can include their sounds.
  bool startsItself = false;
  float startDelay = 0;  // seconds, for startsItself
  Ref<AudioMixerGroup> mixerGroup;

  float GetVolume() const { return volume; }
  void SetVolume(float value) { volume = value; }
  bool IsMuted() const { return isMuted; }
  void SetIsMuted(bool value) { isMuted = value; }

  // Play the clip. PlayFrom starts at `position` seconds, after exactly `delay` seconds regardless
  // of the frame rate. Without a clip, these functions do nothing.
  void Play() { PlayFrom(0, 0); }
  void PlayFrom(double position, double delay);
  void Stop();
  void Pause();
  void Resume();
  // Also true during the delay of PlayFrom. False while paused.
  bool IsPlaying() const;
  // Seconds into the clip. During the delay, the start position minus the remaining time.
  double GetPosition() const;

  // Plays a clip once, over all others. If the clip is still loading, plays it as soon as it is
  // ready, unless that takes longer than three seconds.
  void PlayOneShot(AudioClip* shot, float volumeScale = 1);

  ~AudioSource() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  struct Shot {
    Ref<AudioClip> clip;
    std::uint32_t voice;  // from AudioSystem::Start; 0 while the clip is loading
    float volumeScale;
    double end;
  };
  float GetGain() const;
  void StartVoice();
  void StartShot(Shot& shot);
  void EndShots(double time);

  float volume = 1;
  bool isMuted = false;
  Ref<AudioClip> playing;
  std::uint32_t voice = 0;         // from AudioSystem::Start; 0 while the clip is loading
  double startTime = 0;            // AudioSystem::GetClock at position 0 of the clip
  double startPosition = 0;        // position in the clip at which the sound begins
  std::optional<double> pausedAt;  // position in the clip; empty unless paused
  std::vector<Shot> shots;

  BOOST_DESCRIBE_CLASS(AudioSource, (Component),
                       (clip, isLooping, isInWorld, startsItself, startDelay, mixerGroup), (),
                       (volume, isMuted))
};

// Positional sounds are heard from the enabled listener. Disable a listener before you enable
// another one.
class AudioListener : public Component {
 public:
  void OnLateUpdate() override;

 private:
  BOOST_DESCRIBE_CLASS(AudioListener, (Component), (), (), ())
};

}  // namespace racer::engine
