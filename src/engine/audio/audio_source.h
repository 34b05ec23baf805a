#pragma once

#include <optional>

#include "engine/audio/audio_clip.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

// Sources that are made louder and softer together.
class AudioMixerGroup : public Component {
 public:
  float volume = 1;

 private:
  BOOST_DESCRIBE_CLASS(AudioMixerGroup, (Component), (volume), (), ())
};

// Plays one clip at a time, and any number of short ones over it. Muting, volume and group count
// for all of them from the same frame on; what plays goes on while it is muted.
class AudioSource : public Component {
 public:
  Ref<AudioClip> clip;  // what the next Play plays
  bool isLooping = false;
  bool isInWorld = false;  // heard from the active listener; else as loud everywhere
  // Plays whenever its object appears, so that what a template shows brings its own sound.
  bool startsItself = false;
  float startDelay = 0;  // seconds after that
  Ref<AudioMixerGroup> mixerGroup;

  float GetVolume() const { return volume; }
  void SetVolume(float value) { volume = value; }
  bool IsMuted() const { return isMuted; }
  void SetIsMuted(bool value) { isMuted = value; }

  // From the start, or from `position` seconds after exactly `delay` seconds, whatever the frame
  // rate. Nothing happens without a clip.
  void Play() { PlayFrom(0, 0); }
  void PlayFrom(double position, double delay);
  void Stop();
  void Pause();
  void Resume();
  // Also while it waits for its start; false when paused.
  bool IsPlaying() const;
  // Seconds into the clip; before its start less than that by the time to wait.
  double GetPosition() const;

  // Once, over everything else. A clip that is still being made sounds as soon as it is ready.
  void PlayOneShot(AudioClip* shot, float volumeScale = 1);

  ~AudioSource() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  struct Shot {
    Ref<AudioClip> clip;
    std::uint32_t voice;  // none yet while the clip is being made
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
  std::uint32_t voice = 0;         // none yet while the clip is being made
  double startTime = 0;            // on the device's clock, when position 0 would sound
  double startPosition = 0;        // silent before it
  std::optional<double> pausedAt;  // the position
  std::vector<Shot> shots;

  BOOST_DESCRIBE_CLASS(AudioSource, (Component),
                       (clip, isLooping, isInWorld, startsItself, startDelay, mixerGroup), (),
                       (volume, isMuted))
};

// The ears: sound in the world is heard from the one that is enabled. Switch the old one off first.
class AudioListener : public Component {
 public:
  void OnLateUpdate() override;

 private:
  BOOST_DESCRIBE_CLASS(AudioListener, (Component), (), (), ())
};

}  // namespace racer::engine
