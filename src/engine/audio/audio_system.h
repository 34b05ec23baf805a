#pragma once

#include <cstdint>
#include <vector>

#include "engine/audio/audio_source.h"
#include "engine/loop/system.h"

namespace racer::engine {

// The sound device and its voices. Without a device everything runs in silence.
class AudioSystem : public SystemOf<AudioSystem>, public Tracked {
 public:
  AudioSystem();
  ~AudioSystem() override;
  void OnStart() override;
  void OnPhase(Phase phase) override;
  void OnStop() override;

  // Seconds that the device has run: it stands still while the game is in the background.
  double GetClock() const;

  bool HasDevice() const { return context; }
  // A voice that plays the clip from a sample on, after a silence of exact length. 0 without a
  // device.
  std::uint32_t Start(AudioClip& clip, double position, double delay, bool isLooping, float gain);
  void End(std::uint32_t& voice);
  void SetPaused(std::uint32_t voice, bool isPaused);
  void SetGain(std::uint32_t voice, float gain);
  void Place(std::uint32_t voice, const Component* source);  // null: in the listener's head
  void PlaceListener(const Component& listener);
  // Nobody keeps the voice: it ends with its clip.
  void Forget(std::uint32_t voice) { loose.push_back(voice); }
  void Release(AudioClip& clip);

 private:
  std::uint32_t GetBuffer(AudioClip& clip);
  std::uint32_t MakeSilence(const AudioClip& like, double seconds);
  void DeleteVoice(std::uint32_t voice);
  void OnPaused();
  void OnResumed();

  void* device = nullptr;
  void* context = nullptr;
  std::vector<std::uint32_t> loose;
  double silentTime = 0, pauseStart = 0;
  bool isPaused = false;
};

}  // namespace racer::engine
