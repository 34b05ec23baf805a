#pragma once

#include <memory>
#include <vector>

#include "athletes/roster/athlete_info.h"
#include "engine/base/delegate.h"
#include "net/config/athlete_records.h"
#include "net/push/routes.h"

namespace racer::athletes {

class Athlete;

class AthleteMsgHandler : public net::ManagerMsgHandler<Athlete> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnChange(const pb::AthleteInfoResp& message);
  void OnReplace(const pb::AthleteInfoResp& message);
  void OnBadgeRefresh(const pb::AthleteInfoResp& message);
  void OnDelete(const pb::AthleteAnimalDelResp& message);
  template <class Result>
  void PublishResult(const Result& message);
};

// Raised with the id of the athlete, while the server's push is handled.
struct AthleteListener {
  engine::Event<std::int32_t> AthleteAdded, AthleteDeleted, AthleteInfoChange, AthleteUpdateBadge;
};

// The player's athletes. What he asks for is sent to the server; what comes of it arrives as a
// push. The results of upgrades are published on the bus as pb::AthleteUpgradeLvResp and
// pb::AthleteUpgradeStarResp. Reached with Context::Services<Athlete>().
class Athlete : public core::ManagerOf<Athlete, AthleteMsgHandler> {
 public:
  AthleteListener Listener;
  // By id, the longest owned first.
  engine::OrderedMap<std::int32_t, std::shared_ptr<AthleteInfo>> AthleteInfoDict;
  std::int32_t MainAthleteId = 0;               // runs unless the player chooses another
  engine::OrderedSet<std::int32_t> NewAthlete;  // not looked at yet

  void Init() override;

  // Null when the player has no such athlete.
  std::shared_ptr<AthleteInfo> Find(std::int32_t id) const;
  net::RarityType GetAthleteRarity(std::int32_t id) const;
  // What the athlete's own skill does at its level. Null when there is none.
  const net::SkillLvInfo* GetSkillLvInfo(std::int32_t id) const;
  // Whether another one of its kind could be used up for its next star.
  bool UpgradableBySameAnimal(std::int32_t id) const;
  bool ReachUpgradeGuideCond() const;

  void ChangeMainAthlete(std::int32_t id);
  // The player has looked at it.
  void RemoveNewAthlete(std::int32_t id);
  void CheckAthleteListRedDot() const;

  void UpgradeAthleteLv(std::int32_t id) const;
  void UpgradeAthleteStar(std::int32_t id, const std::vector<std::int32_t>& costAthletes) const;
  void Rename(std::int32_t id, const std::string& name) const;

  // Which badge slots of an athlete the player keeps when he has the others drawn again.
  static std::vector<int> GetBadgeRefreshLock(std::int32_t id);
  static void SaveBadgeRefreshLock(std::int32_t id, const std::vector<int>& locks);

 private:
  friend AthleteMsgHandler;

  void SyncAthlete(const pb::AthleteInfoResp& message);
  void UpdateAthlete(std::shared_ptr<AthleteInfo> athlete);
  void DeleteAthlete(std::int32_t id);
  void SaveNewAthleteList() const;
};

// The athletes chosen for the next race, the runner first.
struct AthleteSelected {
  static inline std::vector<std::int32_t> MainSelectAthletes;
};

}  // namespace racer::athletes
