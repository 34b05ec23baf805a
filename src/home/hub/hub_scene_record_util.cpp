/*
 * Stores the home in the player's preferences as JSON, with one key per container, so a change
 * rewrites just the part it touches. Loading also understands an older set of keys, which
 * identified furniture by type instead of item ID. One old key is enough for LoadLocalData to read
 * the old format and ignore the present one. The old keys must therefore be deleted once the home
 * has been saved in the present format.
 */
#include "home/hub/hub_scene_record_util.h"

#include "core/settings/player_prefs.h"
#include "engine/data/json.h"

namespace racer::home {

using core::CPlayerPrefs;
using core::PlayerKey;
using engine::OrderedMap;

namespace {

constexpr PlayerKey AthleteKey{"hub_ath_layout"};
constexpr PlayerKey AthletePlayKey{"hub_ath_play_dict"};
constexpr PlayerKey StateKey{"hub_interact_state_dict"};
constexpr PlayerKey PosKey{"hub_interact_pos_dict"};
constexpr PlayerKey OldPlayKey{"hub_playing_athlete_dic"};
constexpr PlayerKey OldPosKey{"hub_element_pos_dic"};
constexpr PlayerKey OldLampKey{"hub_dark_mode"};

// ElementType is written but not read back, because GetElementType derives it from InteractId.
struct StoredPlay {
  std::int32_t AthleteId = 0, PlayIndex = 0, InteractId = 0, ElementType = 0;
};
BOOST_DESCRIBE_STRUCT(StoredPlay, (), (AthleteId, PlayIndex, InteractId, ElementType))

struct HubAthletePlayDataOld {
  std::int32_t AthleteId = 0, PlayIndex = 0;
  HubElementType ElementType = HubElementType::None;
};
BOOST_DESCRIBE_STRUCT(HubAthletePlayDataOld, (), (AthleteId, PlayIndex, ElementType))

template <class T>
T Load(PlayerKey key) {
  T value;
  // Without a stored value the container is returned empty, so a new player starts with an empty
  // home.
  if (CPlayerPrefs::HasKey(key)) {
    engine::ReadJsonOrLog(CPlayerPrefs::GetString(key), value, key.name);
  }
  return value;
}

void LoadPresent(HubData& hubData) {
  hubData.AthleteLayout = Load<engine::OrderedSet<std::int32_t>>(AthleteKey);
  for (const auto& [id, play] : Load<OrderedMap<std::int32_t, StoredPlay>>(AthletePlayKey)) {
    hubData.AthletePlayDict[id] = {play.AthleteId, play.PlayIndex, play.InteractId};
  }
  hubData.InteractStateDict = Load<OrderedMap<std::int32_t, std::int32_t>>(StateKey);
  hubData.InteractPosDict = Load<OrderedMap<std::int32_t, engine::Vector3>>(PosKey);
}

// Adds to the home, so LoadLocalData clears it first. The old format has no list of inhabitants:
// whoever has an entry among the plays is taken to live in the home.
void LoadOld(HubData& hubData) {
  for (const auto& [id, play] : Load<OrderedMap<std::int32_t, HubAthletePlayDataOld>>(OldPlayKey)) {
    hubData.AthleteLayout.insert(id);
    hubData.AthletePlayDict[id] = {play.AthleteId, play.PlayIndex,
                                   HubDataUtil::ToElementId(play.ElementType)};
  }
  for (const auto& [type, position] :
       Load<OrderedMap<HubElementType, engine::Vector3>>(OldPosKey)) {
    // Turns the type into the present key: Bench (3) becomes 3 * GameConfig::INT_HUNDRED +
    // MainType.
    hubData.InteractPosDict[HubDataUtil::ToElementId(type)] = position;
  }
  // Tests for the key, so that a lamp without a stored state gets no entry instead of a default
  // one.
  if (CPlayerPrefs::HasKey(OldLampKey)) {
    hubData.InteractStateDict[HubDataUtil::ToElementId(HubElementType::ParlourLamp)] =
        CPlayerPrefs::GetInt(OldLampKey);
  }
}

}  // namespace

void HubSceneRecordUtil::SaveLocalData(const HubData& hubData) {
  SaveLocalAthlete(hubData);
  SaveLocalAthletePlay(hubData);
  SaveLocalInteractState(hubData);
  SaveLocalInteractPos(hubData);
}

void HubSceneRecordUtil::SaveLocalAthlete(const HubData& hubData) {
  CPlayerPrefs::SetString(AthleteKey, engine::WriteJson(hubData.AthleteLayout));
}

// Rewrites all plays from hubData, so an athlete who was removed from AthletePlayDict also
// disappears from the device.
void HubSceneRecordUtil::SaveLocalAthletePlay(const HubData& hubData) {
  OrderedMap<std::int32_t, StoredPlay> stored;
  for (const auto& [id, play] : hubData.AthletePlayDict) {
    stored[id] = {play.AthleteId, play.PlayIndex, play.InteractId,
                  static_cast<std::int32_t>(play.GetElementType())};
  }
  CPlayerPrefs::SetString(AthletePlayKey, engine::WriteJson(stored));
}

void HubSceneRecordUtil::SaveLocalInteractState(const HubData& hubData) {
  CPlayerPrefs::SetString(StateKey, engine::WriteJson(hubData.InteractStateDict));
}

void HubSceneRecordUtil::SaveLocalInteractPos(const HubData& hubData) {
  CPlayerPrefs::SetString(PosKey, engine::WriteJson(hubData.InteractPosDict));
}

void HubSceneRecordUtil::LoadLocalData(HubData& hubData) {
  HubDataUtil::ClearData(hubData);
  if (ExistLocalDataOld()) {
    LoadOld(hubData);
  } else {
    LoadPresent(hubData);
  }
}

// Any one key counts, because a player may have used just the lamp or just moved furniture.
// LoadOld treats the other keys as empty.
bool HubSceneRecordUtil::ExistLocalDataOld() {
  return CPlayerPrefs::HasKey(OldPlayKey) || CPlayerPrefs::HasKey(OldPosKey) ||
         CPlayerPrefs::HasKey(OldLampKey);
}

// Removes the athletes along with the rest, but leaves the old-format keys alone.
void HubSceneRecordUtil::DeleteLocalData() {
  for (const PlayerKey key : {AthleteKey, AthletePlayKey, StateKey, PosKey}) {
    CPlayerPrefs::DeleteKey(key);
  }
}

void HubSceneRecordUtil::DeleteLocalDataOld() {
  // All three have to go, since a single one left behind would make the next load use the old
  // format again.
  for (const PlayerKey key : {OldLampKey, OldPosKey, OldPlayKey}) CPlayerPrefs::DeleteKey(key);
}

void HubSceneRecordUtil::SetAthLayoutData(HubData& hubData,
                                          const engine::OrderedSet<std::int32_t>& athIdSet) {
  // Needs the previous athletes, so AthleteLayout is replaced after the loop. If {1, 2, 3} becomes
  // {2, 4}, the plays of 1 and 3 are erased, 2 stays on its furniture and 4 moves in without a
  // play.
  for (const std::int32_t id : hubData.AthleteLayout) {
    if (!athIdSet.contains(id)) hubData.AthletePlayDict.erase(id);
  }
  hubData.AthleteLayout = athIdSet;
}

}  // namespace racer::home
