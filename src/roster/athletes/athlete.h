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

// Raised with the athlete's ID while a push from the server is being handled.
struct AthleteListener {
  engine::Event<std::int32_t> AthleteAdded, AthleteDeleted, AthleteInfoChange, AthleteUpdateBadge;
};

// Places that use athletes. An athlete on duty cannot be used up for another's star.
enum class AthleteDuty { Home, ArenaDefence };

// The player's athletes of one species, counted by star.
struct AthleteCombineStarData {
  std::int32_t ModelId = 0;
  engine::OrderedMap<std::int32_t, std::int32_t> StarDict;
};

// An athlete before an attempt to gain a star. If the server's answer is lost, a comparison with
// this record shows the outcome.
struct StarUpAttempt {
  std::int32_t AthleteId = 0;
  std::vector<std::int32_t> Partners;  // used up, whatever the outcome
  std::int32_t Star = 0, CombatPower = 0, PowerLv = 0;
  core::RewardData Compensation;  // received if the star-up fails
  BOOST_DESCRIBE_CLASS(StarUpAttempt, (),
                       (AthleteId, Partners, Star, CombatPower, PowerLv, Compensation), (), ())
};

// The player's athletes. Requests go to the server, and results arrive as pushes. The results of
// upgrades are published on the bus as pb::AthleteUpgradeLvResp and pb::AthleteUpgradeStarResp.
// Available as Context::Services<Athlete>().
//
// An athlete is removed when the server deletes it, or with the result of the star-up that has used
// it up. Athletes that are merely missing from a later full sync stay until the next launch, when
// the server sends all of them.
class Athlete : public core::ManagerOf<Athlete, AthleteMsgHandler> {
 public:
  AthleteListener Listener;
  // The requests that the server has not answered yet. All screens share them.
  net::AwaitedAnswer LevelUp{net::AwaitedAnswer::Price::Paid},
      BadgeRefresh{net::AwaitedAnswer::Price::Paid};
  net::PaidOrder<StarUpAttempt> StarUp;
  // By ID, longest owned first.
  engine::OrderedMap<std::int32_t, std::shared_ptr<AthleteInfo>> AthleteInfoDict;
  std::int32_t MainAthleteId = 0;               // races unless the player selects another
  engine::OrderedSet<std::int32_t> NewAthlete;  // not viewed yet
  engine::OrderedMap<std::int32_t, AthleteCombineStarData> CombineStarDataDict;  // by species

  Athlete();
  void Init() override;

  // Returns null if the player has no such athlete.
  std::shared_ptr<AthleteInfo> Find(std::int32_t id) const;
  // Whether the outcome of an upgrade is unknown because the connection dropped, and the server has
  // not resent all athletes yet. The upgrade may have succeeded even if it does not show.
  bool IsUpgradeOutcomeUnknown() const {
    return !notResent.empty() && (StarUp.IsUnderWay() || LevelUp.IsUnderWay());
  }
  net::RarityType GetAthleteRarity(std::int32_t id) const;
  // The effect of the athlete's natural skill at its level. Null if there is none.
  const net::SkillLvInfo* GetSkillLvInfo(std::int32_t id) const;
  // Whether the player has another athlete of the species, which could be used up for the next
  // star.
  bool UpgradableBySameAnimal(std::int32_t id) const;
  bool ReachUpgradeGuideCond() const;

  // Sets the athletes in use at a place. Called by the owner of the place, on changes by the player
  // or the server.
  void SetOnDuty(AthleteDuty duty, engine::OrderedSet<std::int32_t> ids) {
    onDuty[duty] = std::move(ids);
  }
  bool IsOnDuty(AthleteDuty duty, std::int32_t id) const;

  void ChangeMainAthlete(std::int32_t id);
  // Called when the player has viewed the athlete.
  void RemoveNewAthlete(std::int32_t id);
  void CheckAthleteListRedDot() const;

  // Send a request to the server. Return false if it could not be sent.
  bool UpgradeAthleteLv(std::int32_t id) const;
  bool UpgradeAthleteStar(std::int32_t id, const std::vector<std::int32_t>& costAthletes) const;
  bool Rename(std::int32_t id, const std::string& name) const;

  // The badge slots that the player keeps when rerolling the others.
  static std::vector<int> GetBadgeRefreshLock(std::int32_t id);
  static void SaveBadgeRefreshLock(std::int32_t id, const std::vector<int>& locks);

 private:
  friend AthleteMsgHandler;

  void SyncAthlete(const pb::AthleteInfoResp& message);
  void OnStateReceived(const core::EventStateReceived&);
  void OnConnectionLost();
  // Checks whether the result of the star-up is visible. If so, publishes it as if the server had
  // sent it.
  bool RecoverLostStarUp(const StarUpAttempt& before);
  void EndStarUp(const StarUpAttempt& before, pb::AthleteUpgradeStarResp result);
  void Keep(std::shared_ptr<AthleteInfo> athlete);
  void UpdateAthlete(std::shared_ptr<AthleteInfo> athlete);
  void DeleteAthlete(std::int32_t id);
  void UpdateCombineStarData();
  void SaveNewAthleteList() const;

  engine::OrderedMap<AthleteDuty, engine::OrderedSet<std::int32_t>> onDuty;
  engine::OrderedSet<std::int32_t> notResent;  // IDs; not resent since the connection dropped
  bool isKnown = false;  // whether the first sync is complete; athletes that arrive later are new
};

// The athletes selected for the next race. The first one runs.
struct AthleteSelected {
  static inline std::vector<std::int32_t> MainSelectAthletes;
};

}  // namespace racer::roster
