#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/audio/audio_source.h"
#include "engine/loop/system.h"

namespace racer::engine {

// The sound device and its voices. Without a device everything runs in silence. With a manual clock
// it plays into memory, as far as the clock moves.
class AudioSystem : public SystemOf<AudioSystem>, public Tracked {
 public:
  AudioSystem();
  ~AudioSystem() override;
  void OnStart() override;
  void OnPhase(Phase) override { PlayToMemory(); }

  // Seconds that the device has run: it stands still while the game is in the background.
  double GetClock() const;

  // A voice that plays the clip from a position on, after exactly so many seconds. 0 without a
  // device or a free voice. `place` is null for sound that is as loud everywhere.
  std::uint32_t Start(AudioClip& clip, double position, double delay, bool isLooping, float gain,
                      const Component* place);
  void End(std::uint32_t& voice);
  void SetPaused(std::uint32_t voice, bool isPaused);
  void Adjust(std::uint32_t voice, float gain, const Component* place);
  void PlaceListener(const Component& listener);
  // Silences whoever plays the clip: its samples are about to change or to end.
  void Release(AudioClip& clip);
  // Takes in samples ahead of their first playing; 0 without a device. For any thread.
  static std::uint32_t Fill(const Sound& sound);

  // With a manual clock, what is heard from now on: left and right side by side. Null ends it.
  void Record(std::vector<float>* into) { recording = into; }

 private:
  bool Open();
  bool OpenMemory();
  void PlayToMemory();
  std::uint32_t GetBuffer(AudioClip& clip);
  std::uint32_t MakeDelayed(const AudioClip& clip, double position, double delay, bool isLooping);
  double GetLatency() const;
  void OnPaused();
  void OnResumed();

  void* device = nullptr;
  void* context = nullptr;
  std::map<std::uint32_t, std::uint32_t> voices;  // and the buffer that is only this one's, or 0
  double silentTime = 0, pauseStart = 0;
  bool isPaused = false;

  bool isInMemory = false;
  std::int64_t playedFrames = 0;
  std::vector<float>* recording = nullptr;
};

}  // namespace racer::engine
