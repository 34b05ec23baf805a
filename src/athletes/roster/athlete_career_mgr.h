#pragma once

#include "engine/base/delegate.h"
#include "engine/base/ordered_map.h"
#include "net/push/routes.h"
#include "net/ws/pb.h"

namespace racer::athletes {

class AthleteCareerMgr;

class AthCareerMsgHandler : public net::ManagerMsgHandler<AthleteCareerMgr> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnSync(const pb::AthleteCareer& message);
  void OnChange(const pb::AthleteCareer& message);
};

// The race statistics of the player's athletes. Available as Context::Services<AthleteCareerMgr>().
class AthleteCareerMgr : public core::ManagerOf<AthleteCareerMgr, AthCareerMsgHandler> {
 public:
  engine::OrderedMap<std::int32_t, pb::CareerStatistical> AthCareerDict;  // by athlete id
  engine::Event<> CareerChange;

  // All zeros if the athlete has not raced.
  pb::CareerStatistical GetAthCareer(std::int32_t athleteId) const;
};

}  // namespace racer::athletes
