#pragma once

#include <deque>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/singleton.h"
#include "proto/battle_response.pb.h"

namespace racer::core {
class AudioSourceEntity;
}
namespace racer::engine {
class AudioClip;
class AudioSource;
}  // namespace racer::engine

namespace racer::race {

class BroadcastItem;

// Plays the announcer's voice clips by asset name, one at a time.
class BroadcastAudioPlayer : public engine::Component {
 public:
  // Interrupts the current clip. Does nothing if sound effects are off or the clip does not exist.
  void PlayAudio(const std::string& clipName);
  // Also frees the clips that only the announcer uses.
  void Stop();
  engine::AudioSource* GetAudioSource() const;  // null before its first frame

 private:
  engine::Ref<core::AudioSourceEntity> audioSource;
  std::vector<engine::Ref<engine::AudioClip>> ownClips;

  BOOST_DESCRIBE_CLASS(BroadcastAudioPlayer, (Component), (), (), (audioSource))
};

// The race's announcer. Before the start, each line waits for the previous line to end. During the
// race, a new line interrupts the previous line.
class BroadcastCore : public engine::MonoSingleton<BroadcastCore> {
 public:
  static constexpr std::size_t MaxItemCount = 5;
  static constexpr float ItemDoMoveDuration = 0.2f;

  // Speaks and shows an entry that is due. Entries queue up before the start.
  void NewBroadcast(const response::BroadcastState& entry);
  // Called when the race ends. Also drops the lines that are waiting.
  void StopBroadcastAudio();
  void OnUpdate() override;

  // Adds a line of commentary. Older lines move up and turn gray.
  void ShowBroadcastItem(int announcerId, const std::string& text);
  // The announcer's text in the player's language; empty if the id is unknown.
  static std::string GetBroadcastValue(int broadcastId,
                                       const std::vector<std::string>& placeholder);

 private:
  static std::string GetText(const response::BroadcastState& entry);
  static std::string GetClip(const response::BroadcastState& entry, const std::string& text);
  void Say(const response::BroadcastState& entry);
  void SayNextWaiting();
  BroadcastItem& TakeItem();
  void PlaceBelow(BroadcastItem& item);
  void MoveItemsUp(float height);
  void FadeLater();

  engine::Ref<BroadcastItem> itemPrefab;
  engine::Ref<engine::SceneObject> itemContent;
  engine::Ref<engine::RectTransform> itemWindow;  // shows only the newest line
  engine::Ref<BroadcastAudioPlayer> audioPlayer;
  engine::Ref<BroadcastItem> currentShowItem;
  std::deque<engine::Ref<BroadcastItem>> broadcastItemList;  // the oldest first
  std::deque<response::BroadcastState> beforeRunAudioQueue;  // lines waiting to be spoken

  BOOST_DESCRIBE_CLASS(BroadcastCore, (Component), (), (),
                       (itemPrefab, itemContent, itemWindow, audioPlayer))
};

// Stores recordings of the announcer that the game has received.
struct BroadcastVoiceExt {
  static std::filesystem::path FilePath();
  // False if the name is not a plain file name, or writing fails.
  static bool SaveBroadcastVoice(std::string_view bytes, const std::string& fileName);
};

}  // namespace racer::race
