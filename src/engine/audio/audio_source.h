#pragma once

#include <optional>

#include "engine/audio/audio_clip.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

// Plays one clip at a time, and any number of short ones over it. What it plays goes on while it is
// muted. Sound with a place in the world is heard from the active listener.
class AudioSource : public Component {
 public:
  Ref<AudioClip> clip;
  bool isLooping = false;
  bool isInWorld = false;  // else as loud everywhere

  float GetVolume() const { return volume; }
  void SetVolume(float value);
  bool IsMuted() const { return isMuted; }
  void SetIsMuted(bool value);

  // From the start, or from `position` seconds after exactly `delay` seconds, whatever the frame
  // rate.
  void Play() { PlayFrom(0, 0); }
  void PlayFrom(double position, double delay);
  void Stop();
  void Pause();
  void Resume();
  // Also while it waits for its start; false when paused.
  bool IsPlaying() const;
  // Seconds into the clip; below 0 before a delayed start.
  double GetPosition() const;

  // Once, over everything else. Nothing happens without a clip.
  void PlayOneShot(AudioClip* shot, float volumeScale = 1);

  ~AudioSource() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  friend class AudioSystem;
  float GetGain() const { return isMuted ? 0 : volume; }
  void ApplyGain();

  float volume = 1;
  bool isMuted = false;
  std::uint32_t voice = 0;
  Ref<AudioClip> playing;
  double startTime = 0;            // on the device's clock, when position 0 sounds
  std::optional<double> pausedAt;  // the position
  bool isStarted = false;

  BOOST_DESCRIBE_CLASS(AudioSource, (Component), (clip, isLooping, isInWorld), (),
                       (volume, isMuted))
};

// The ears: sound with a place is heard from the one that is enabled. Switch the old one off first.
class AudioListener : public Component {
 public:
  void OnLateUpdate() override;

 private:
  BOOST_DESCRIBE_CLASS(AudioListener, (Component), (), (), ())
};

}  // namespace racer::engine
