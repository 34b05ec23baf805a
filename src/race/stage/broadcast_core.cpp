/*
 * Turns broadcast entries into spoken and written commentary. NewBroadcast either passes an entry
 * straight to Say or queues it before the start, and OnUpdate then works through the queue as the
 * audio source falls silent. Say builds the text, starts the clip and adds a row to a list that
 * scrolls up and later fades. Clips loaded only for the announcer are remembered until Stop
 * destroys them, and rows are reused once the list is full.
 */
#include "race/stage/broadcast_core.h"

#include "core/audio/audio_source_controller.h"
#include "engine/base/log.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/data/localisation.h"
#include "engine/host/device.h"
#include "engine/scene/copy.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"
#include "net/tables/broadcast_model.h"
#include "race/results/broadcast_item.h"
#include "race/units/animals_run_manager.h"

namespace racer::race {

using engine::AudioClip;
using engine::Tween;

RACER_COMPONENT(BroadcastAudioPlayer);
RACER_COMPONENT(BroadcastCore);

namespace {

// How far below its template position the first line starts.
constexpr float FirstItemDrop = 280;
// The largest number of placeholders in a text.
constexpr std::size_t MaxPlaceholders = 4;

bool IsRunning() {
  const auto race = AnimalsRunManager::Instance();
  return race && race->IsRunning();
}

}  // namespace

engine::AudioSource* BroadcastAudioPlayer::GetAudioSource() const {
  return audioSource ? audioSource->Source.Get() : nullptr;
}

void BroadcastAudioPlayer::PlayAudio(const std::string& clipName) {
  if (!audioSource || !audioSource->IsOn()) return;
  // This must be asked before the lookup. Afterwards, a clip loaded just now would look like one
  // that was in use already, and Stop would not free it.
  const bool isShared = engine::HasLoaded<AudioClip>(clipName);
  auto* const clip = engine::FindAsset<AudioClip>(clipName);
  if (!clip) return;  // many lines have no recording
  if (!isShared) ownClips.emplace_back(clip);
  engine::AudioSource& source = *audioSource->Source;
  source.clip = clip;
  source.Play();
}

// Frees the recordings, because most lines contain names and are never repeated.
void BroadcastAudioPlayer::Stop() {
  // Playback ends before the clips are destroyed, as the source may still be playing one of them.
  // The exchange leaves the list empty, so no clip is destroyed twice.
  if (engine::AudioSource* source = GetAudioSource()) source->Stop();
  for (const auto& clip : std::exchange(ownClips, {})) engine::Destroy(clip);
}

void BroadcastCore::NewBroadcast(const response::BroadcastState& entry) {
  // Entries without an announcer have no voice, so they are shown at once and leave the queue
  // alone.
  if (entry.announcerid() == 0) return Say(entry);
  if (IsRunning()) {
    // Lines still waiting from before the start are dropped, so they can't follow the newer one.
    beforeRunAudioQueue.clear();
    return Say(entry);
  }
  // The entry goes through the queue even if nothing is playing, which keeps the order of arrival.
  beforeRunAudioQueue.push_back(entry);
  SayNextWaiting();
}

void BroadcastCore::OnUpdate() {
  if (!beforeRunAudioQueue.empty() && !IsRunning()) SayNextWaiting();
}

void BroadcastCore::Say(const response::BroadcastState& entry) {
  const std::string text = GetText(entry);
  // The clip does not depend on the text being shown: an entry with a file name but no text is
  // still heard.
  if (entry.announcerid() != 0) audioPlayer->PlayAudio(GetClip(entry, text));
  if (!text.empty()) ShowBroadcastItem(entry.announcerid(), text);
}

std::string BroadcastCore::GetText(const response::BroadcastState& entry) {
  std::vector<std::string> names(entry.placeholder().begin(), entry.placeholder().end());
  for (std::string& name : names) {
    // Such placeholders are keys for translation; others, such as a plain name, are inserted as
    // they are.
    if (name.starts_with("map_name_") || name.starts_with("athlete_name_")) {
      name = engine::Localise(name);
    }
  }
  return GetBroadcastValue(entry.contentid(), names);
}

// Returns the name of the line's recording or, if there is none, of the synthesized voice.
std::string BroadcastCore::GetClip(const response::BroadcastState& entry, const std::string& text) {
  // A given file name takes precedence. Otherwise content 12 with the text "Go" yields
  // "AudioVoice/announcer_12/Go", so the clip depends on the translated text.
  if (!entry.broadcastfilename().empty() || text.empty()) return entry.broadcastfilename();
  return fmt::format("AudioVoice/announcer_{}/{}", entry.contentid(), text);
}

void BroadcastCore::SayNextWaiting() {
  const engine::AudioSource* source = audioPlayer->GetAudioSource();
  // The line waits until the source exists, because it would be silent without one.
  if (!source || source->IsPlaying()) return;
  // Say works on a reference to the front entry, so the entry may be removed only afterwards.
  Say(beforeRunAudioQueue.front());
  beforeRunAudioQueue.pop_front();
}

void BroadcastCore::StopBroadcastAudio() {
  beforeRunAudioQueue.clear();
  audioPlayer->Stop();
}

void BroadcastCore::ShowBroadcastItem(int announcerId, const std::string& text) {
  // Completes the movement of older lines, which would otherwise stop short and overlap.
  for (const auto& item : broadcastItemList) Tween::KillAll(*item, true);
  BroadcastItem& item = TakeItem();
  item.SetDetail(text, announcerId);
  // The text is set before this, because the placement uses the row's height. currentShowItem must
  // still be the previous row here and changes only afterwards.
  PlaceBelow(item);
  broadcastItemList.push_back(&item);
  currentShowItem = &item;
  MoveItemsUp(item.GetTransformRect().height);
  FadeLater();
}

// Fades the commentary out if no new line appears for a while.
void BroadcastCore::FadeLater() {
  constexpr float ShownSeconds = 3.6f, FadeSeconds = 0.4f;
  auto* const group = itemContent->GetComponent<engine::CanvasGroup>();
  if (!group) return;
  // Drops the pending fade of the previous line without completing it. Each new line thus restarts
  // the time, and the commentary is gone 4 seconds after the last one.
  Tween::KillAll(*group);
  group->SetAlpha(1);
  Tween::Fade(*group, 0, FadeSeconds).SetDelay(ShownSeconds);
}

BroadcastItem& BroadcastCore::TakeItem() {
  // The sixth line reuses the row of the first. A reused row leaves the list here, and the caller
  // appends it again as the newest.
  if (broadcastItemList.size() < MaxItemCount) {
    return engine::Instantiate(*itemPrefab, itemContent.Get());
  }
  BroadcastItem& oldest = *broadcastItemList.front();
  broadcastItemList.pop_front();
  return oldest;
}

void BroadcastCore::PlaceBelow(BroadcastItem& item) {
  engine::Transform& place = item.GetTransform();
  const float height = item.GetTransformRect().height;
  if (!currentShowItem) {
    // Places longer lines lower, because the position in the template is meant for a single row of
    // text.
    const float longer = height - itemPrefab->GetTransformRect().height;
    // Only half of the extra height is added. A row of 100 with a template of 60 starts 280 + 20 =
    // 300 lower.
    place.SetLocalPosition(place.GetLocalPosition() -
                           engine::Vector3(0, FirstItemDrop + longer / 2, 0));
    return;
  }
  currentShowItem->SetGray();
  // Half of each height separates the two positions: rows of 60 and 100 are placed 80 apart.
  const float distance = (currentShowItem->GetTransformRect().height + height) / 2;
  place.SetLocalPosition(currentShowItem->GetTransform().GetLocalPosition() -
                         engine::Vector3(0, distance, 0));
}

void BroadcastCore::MoveItemsUp(float height) {
  if (itemWindow) itemWindow->SetHeight(height);
  // The new row is in the list already, so it rises by its own height together with the older
  // ones.
  for (const auto& item : broadcastItemList) {
    const engine::Vector3 above =
        item->GetTransform().GetLocalPosition() + engine::Vector3(0, height, 0);
    Tween::LocalMove(*item, above, ItemDoMoveDuration);
  }
}

std::string BroadcastCore::GetBroadcastValue(int broadcastId,
                                             const std::vector<std::string>& placeholder) {
  const auto line = net::Table<net::BroadcastModel>::Ins()->GetModel(broadcastId);
  const std::string* text = line ? engine::Localisation::Instance().Find(line->key) : nullptr;
  if (!text) return {};
  // With more than four placeholders, the names are left out and the text is formatted without
  // arguments.
  if (placeholder.size() > MaxPlaceholders) return engine::Format(*text);
  return engine::FormatWith(
      *text, std::vector<engine::FormatArgument>(placeholder.begin(), placeholder.end()));
}

std::filesystem::path BroadcastVoiceExt::FilePath() {
  return engine::Device::GetDataFolder() / "BroadcastVoice";
}

bool BroadcastVoiceExt::SaveBroadcastVoice(std::string_view bytes, const std::string& fileName) {
  const std::filesystem::path name(fileName);
  // The name must equal its own last component, so "a/b.wav" is refused. "." and ".." would pass
  // that comparison and need their own tests.
  if (name.empty() || name != name.filename() || name == "." || name == "..") {
    engine::LogError("Invalid file name for an announcer recording");
    return false;
  }
  return engine::WriteFile(FilePath() / name, bytes);
}

}  // namespace racer::race
