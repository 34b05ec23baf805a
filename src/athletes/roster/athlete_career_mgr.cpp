/*
 * Keeps the race statistics by athlete id as the server pushes them. Both kinds of push end in
 * OnChange, which stores the entries before it raises CareerChange, so listeners read a finished
 * dictionary.
 */
#include "athletes/roster/athlete_career_mgr.h"

#include "core/services/player_services.h"
#include "engine/base/find_value.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"

namespace racer::athletes {

using engine::Bind;
using net::WsClientEvents;

RACER_PLAYER_SERVICE(AthleteCareerMgr);

void AthCareerMsgHandler::AddListener() {
  routes.On(WsClientEvents::AthCareerSync, Bind<&AthCareerMsgHandler::OnSync>(this));
  routes.On(WsClientEvents::AthCareerChange, Bind<&AthCareerMsgHandler::OnChange>(this));
}

void AthCareerMsgHandler::OnSync(const pb::AthleteCareer& message) {
  // A sync replaces everything, so athletes missing from it are dropped. A change overwrites only
  // the entries that it carries.
  Mgr.AthCareerDict.clear();
  OnChange(message);
}

void AthCareerMsgHandler::OnChange(const pb::AthleteCareer& message) {
  for (const pb::CareerStatistical& career : message.careerstatistical()) {
    Mgr.AthCareerDict[career.id()] = career;
  }
  Mgr.CareerChange.Raise();
}

pb::CareerStatistical AthleteCareerMgr::GetAthCareer(std::int32_t athleteId) const {
  return engine::GetValue(AthCareerDict, athleteId);
}

}  // namespace racer::athletes
