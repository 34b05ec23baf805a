#pragma once

#include "home/hub/hub_data.h"

namespace racer::home {

// Stores the player's home in the preferences, so that it can be shown before the server has sent
// it. A home in the older format, which uses other keys, is read until it has been sent to the
// server.
struct HubSceneRecordUtil {
  static void SaveLocalData(const HubData& hubData);
  static void SaveLocalAthlete(const HubData& hubData);
  static void SaveLocalAthletePlay(const HubData& hubData);
  static void SaveLocalInteractState(const HubData& hubData);
  static void SaveLocalInteractPos(const HubData& hubData);

  // Treats unreadable data as missing.
  static void LoadLocalData(HubData& hubData);
  static bool ExistLocalDataOld();
  static void DeleteLocalData();
  static void DeleteLocalDataOld();

  // Replaces the athletes who live there. Those who leave no longer play on anything.
  static void SetAthLayoutData(HubData& hubData, const engine::OrderedSet<std::int32_t>& athIdSet);
};

}  // namespace racer::home
