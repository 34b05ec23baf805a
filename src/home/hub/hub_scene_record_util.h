#pragma once

#include "home/hub/hub_data.h"

namespace racer::home {

// The player's own home in the preferences, so that it can be shown before the server has told it.
// An older form under other keys is still read, until the server knows what it says.
struct HubSceneRecordUtil {
  static void SaveLocalData(const HubData& hubData);
  static void SaveLocalAthlete(const HubData& hubData);
  static void SaveLocalAthletePlay(const HubData& hubData);
  static void SaveLocalInteractState(const HubData& hubData);
  static void SaveLocalInteractPos(const HubData& hubData);

  // What cannot be read counts as absent.
  static void LoadLocalData(HubData& hubData);
  static bool ExistLocalDataOld();
  static void DeleteLocalData();
  static void DeleteLocalDataOld();

  // Others live there from now on; who has left plays on nothing.
  static void SetAthLayoutData(HubData& hubData, const engine::OrderedSet<std::int32_t>& athIdSet);
};

}  // namespace racer::home
