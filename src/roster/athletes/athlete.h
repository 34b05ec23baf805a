#pragma once

#include <memory>
#include <vector>

#include "core/events/launch_events.h"
#include "engine/base/delegate.h"
#include "net/config/athlete_records.h"
#include "net/push/paid_order.h"
#include "net/push/routes.h"
#include "roster/athletes/athlete_info.h"

namespace racer::roster {

class Athlete;

class AthleteMsgHandler : public net::ManagerMsgHandler<Athlete> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnChange(const pb::AthleteInfoResp& message);
  void OnReplace(const pb::AthleteInfoResp& message);
  void OnStarUp(const pb::AthleteInfoResp& message);
  void OnBadgeRefresh(const pb::AthleteInfoResp& message);
  void OnDelete(const pb::AthleteAnimalDelResp& message);
  void OnStarUpResult(const pb::AthleteUpgradeStarResp& result);
  void OnLevelUpResult(const pb::AthleteUpgradeLvResp& result);
};

// Raised with the id of the athlete, while the server's push is handled.
struct AthleteListener {
  engine::Event<std::int32_t> AthleteAdded, AthleteDeleted, AthleteInfoChange, AthleteUpdateBadge;
};

// Where athletes are needed, so that they can't be given away for another's star.
enum class AthleteDuty { Home, ArenaDefence };

// How many athletes of a species the player has, by their stars.
struct AthleteCombineStarData {
  std::int32_t ModelId = 0;
  engine::OrderedMap<std::int32_t, std::int32_t> StarDict;
};

// An athlete as the player tries to win it a star. What comes of that can be told by it.
struct StarUpTry {
  std::int32_t AthleteId = 0;
  std::vector<std::int32_t> Partners;  // they leave the team, whatever comes of it
  std::int32_t Star = 0, CombatPower = 0, PowerLv = 0;
  core::RewardData Compensation;  // for a failure
  BOOST_DESCRIBE_CLASS(StarUpTry, (),
                       (AthleteId, Partners, Star, CombatPower, PowerLv, Compensation), (), ())
};

// The player's athletes. What he asks for is sent to the server; what comes of it arrives as a
// push. The results of upgrades are published on the bus as pb::AthleteUpgradeLvResp and
// pb::AthleteUpgradeStarResp. Reached with Context::Services<Athlete>().
//
// An athlete leaves when the server says so, or with the result of the star-up that has used him
// up. Who is merely not told again stays until the next launch, where the server tells of all.
class Athlete : public core::ManagerOf<Athlete, AthleteMsgHandler> {
 public:
  AthleteListener Listener;
  // On whichever screen.
  net::AwaitedAnswer LevelUp{net::AwaitedAnswer::Price::Paid},
      BadgeRefresh{net::AwaitedAnswer::Price::Paid};
  net::PaidOrder<StarUpTry> StarUp;
  // By id, the longest owned first.
  engine::OrderedMap<std::int32_t, std::shared_ptr<AthleteInfo>> AthleteInfoDict;
  std::int32_t MainAthleteId = 0;               // runs unless the player chooses another
  engine::OrderedSet<std::int32_t> NewAthlete;  // not looked at yet
  engine::OrderedMap<std::int32_t, AthleteCombineStarData> CombineStarDataDict;  // by species

  Athlete();
  void Init() override;

  // Null when the player has no such athlete.
  std::shared_ptr<AthleteInfo> Find(std::int32_t id) const;
  // Something was ordered for an athlete, and since the line was lost the server has not told of
  // all of them: what does not show may be done all the same.
  bool IsInDoubt() const {
    return !untold.empty() && (StarUp.IsUnderWay() || LevelUp.IsUnderWay());
  }
  net::RarityType GetAthleteRarity(std::int32_t id) const;
  // What the athlete's own skill does at its level. Null when there is none.
  const net::SkillLvInfo* GetSkillLvInfo(std::int32_t id) const;
  // Whether another one of its kind could be used up for its next star.
  bool UpgradableBySameAnimal(std::int32_t id) const;
  bool ReachUpgradeGuideCond() const;

  // Whose places the player chooses, and what the server tells of them, is told here.
  void SetOnDuty(AthleteDuty duty, engine::OrderedSet<std::int32_t> ids) {
    onDuty[duty] = std::move(ids);
  }
  bool IsOnDuty(AthleteDuty duty, std::int32_t id) const;

  void ChangeMainAthlete(std::int32_t id);
  // The player has looked at it.
  void RemoveNewAthlete(std::int32_t id);
  void CheckAthleteListRedDot() const;

  // All three give false when the request could not go out.
  bool UpgradeAthleteLv(std::int32_t id) const;
  bool UpgradeAthleteStar(std::int32_t id, const std::vector<std::int32_t>& costAthletes) const;
  bool Rename(std::int32_t id, const std::string& name) const;

  // Which badge slots of an athlete the player keeps when he has the others drawn again.
  static std::vector<int> GetBadgeRefreshLock(std::int32_t id);
  static void SaveBadgeRefreshLock(std::int32_t id, const std::vector<int>& locks);

 private:
  friend AthleteMsgHandler;

  void SyncAthlete(const pb::AthleteInfoResp& message);
  void OnStateTold(const core::EventStateTold&);
  void OnLineLost();
  // Whether its result shows, which is then told as the server would.
  bool FindStarUp(const StarUpTry& before);
  void EndStarUp(const StarUpTry& before, pb::AthleteUpgradeStarResp result);
  void Keep(std::shared_ptr<AthleteInfo> athlete);
  void UpdateAthlete(std::shared_ptr<AthleteInfo> athlete);
  void DeleteAthlete(std::int32_t id);
  void UpdateCombineStarData();
  void SaveNewAthleteList() const;

  engine::OrderedMap<AthleteDuty, engine::OrderedSet<std::int32_t>> onDuty;
  engine::OrderedSet<std::int32_t> untold;  // since the line was lost
  bool isKnown = false;                     // who comes now is new
};

// The athletes chosen for the next race, the runner first.
struct AthleteSelected {
  static inline std::vector<std::int32_t> MainSelectAthletes;
};

}  // namespace racer::roster
