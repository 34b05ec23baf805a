#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/audio/audio_source.h"
#include "engine/loop/system.h"
#include "engine/task/task.h"

namespace racer::engine {

// The sound device and its voices. Without a device, the game is silent. A worker thread opens the
// device during the first frames. With a manual clock, the sound is instead rendered into memory as
// the clock advances.
class AudioSystem : public SystemOf<AudioSystem>, public Tracked {
 public:
  AudioSystem();
  void OnStart() override;
  void OnPhase(Phase) override { PlayToMemory(); }

  // Seconds that the device has been running. It pauses while the game is in the background.
  double GetClock() const;
  // Whether the device is still being opened. Until then, nothing can be played.
  bool IsOpening() const { return isOpening; }

  // Plays the clip from `position` after exactly `delay` seconds. Returns 0 without a device or a
  // free voice. `place` is null for sound that is equally loud everywhere.
  std::uint32_t Start(AudioClip& clip, double position, double delay, bool isLooping, float gain,
                      const Component* place);
  void End(std::uint32_t& voice);
  void SetPaused(std::uint32_t voice, bool isPaused);
  void Adjust(std::uint32_t voice, float gain, const Component* place);
  void PlaceListener(const Component& listener);
  // Stops all voices that use the clip's buffer, before its samples are replaced or freed.
  void Release(AudioClip& clip);
  // Uploads samples before their first use. Returns their OpenAL buffer, or 0 without a device.
  // Thread-safe.
  static std::uint32_t Fill(const Sound& sound);

  // With a manual clock, appends all output to `into` as interleaved stereo. Null stops the
  // recording.
  void Record(std::vector<float>* into) { recording = into; }

 private:
  struct Output;  // an open device with its context

  static std::shared_ptr<Output> OpenDevice();
  static std::shared_ptr<Output> OpenMemory();
  Task<> OpenLater();
  void Use(std::shared_ptr<Output> opened);
  void PlayToMemory();
  std::uint32_t GetBuffer(AudioClip& clip);
  std::uint32_t MakeDelayed(const AudioClip& clip, double position, double delay, bool isLooping);
  double GetLatency() const;
  void OnPaused();
  void OnResumed();

  std::shared_ptr<Output> output;  // null without a device
  // Maps each voice to its own buffer, or to 0 if it uses the buffer of its clip.
  std::map<std::uint32_t, std::uint32_t> voices;
  double silentTime = 0, pauseStart = 0;
  bool isPaused = false, isOpening = false;

  bool isInMemory = false;
  std::int64_t playedFrames = 0;
  std::vector<float>* recording = nullptr;
};

}  // namespace racer::engine
