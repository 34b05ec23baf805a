#pragma once

#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/singleton.h"
#include "proto/battle_response.pb.h"

namespace racer::core {
class AudioSourceEntity;
}
namespace racer::engine {
class AssetHandle;
class AudioSource;
}  // namespace racer::engine

namespace racer::race {

class BroadcastItem;

// The announcer's voice: one clip at a time, by the name of its asset.
class BroadcastAudioPlayer : public engine::Component {
 public:
  // From the start, in place of what is playing. Nothing happens while effects are switched off,
  // nor for a clip that does not exist.
  void PlayAudio(const std::string& clipName);
  // Also lets go of all clips.
  void Stop();
  engine::AudioSource* GetAudioSource() const;  // null before its first frame

 private:
  engine::Ref<core::AudioSourceEntity> audioSource;
  std::map<std::string, std::shared_ptr<engine::AssetHandle>> cacheClipDict;

  BOOST_DESCRIBE_CLASS(BroadcastAudioPlayer, (Component), (), (), (audioSource))
};

// The announcer of the race. Before the start he says one line after the other; during the run a
// new one interrupts the last.
class BroadcastCore : public engine::MonoSingleton<BroadcastCore> {
 public:
  static constexpr std::size_t MaxItemCount = 5;
  static constexpr float ItemDoMoveDuration = 0.2f;

  // An entry that is due: says it and shows its text.
  void NewBroadcast(const response::BroadcastState& entry);
  void StopBroadcastAudio();
  void OnUpdate() override;

  // Adds a line of commentary; older ones move up and turn grey.
  void ShowBroadcastItem(int announcerId, const std::string& text);
  // What the announcer says, in the player's language; empty when the id is unknown.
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
  engine::Ref<engine::RectTransform> itemWindow;  // shows the newest line and nothing else
  engine::Ref<BroadcastAudioPlayer> audioPlayer;
  engine::Ref<BroadcastItem> currentShowItem;
  std::deque<engine::Ref<BroadcastItem>> broadcastItemList;  // the oldest first
  std::deque<response::BroadcastState> beforeRunAudioQueue;  // lines that wait, text and voice

  BOOST_DESCRIBE_CLASS(BroadcastCore, (Component), (), (),
                       (itemPrefab, itemContent, itemWindow, audioPlayer))
};

// Recordings of the announcer that the game has received.
struct BroadcastVoiceExt {
  static std::filesystem::path FilePath();
  // False when the name is no plain file name, or the file cannot be written.
  static bool SaveBroadcastVoice(std::string_view bytes, const std::string& fileName);
};

}  // namespace racer::race
