#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/math/random.h"
#include "proto/battle_response.pb.h"
#include "proto/sync.pb.h"
#include "race/track/path_export_data.h"
#include "race/units/unit_types.h"
#include "server/battle/battle_rules.h"

namespace racer::server {

// An athlete in a race, and its owner.
struct Entrant {
  server_api_params::AthleteInfo athlete;
  std::string userId, userName;
  int teamId = 0;
  bool hasPlayer = false;  // the player blows the whistle; otherwise, the server does
  std::vector<server_api_params::Reward> selectItems;
  engine::OrderedMap<int, std::int64_t> balances;  // items that the owner can use in the race
  BOOST_DESCRIBE_CLASS(Entrant, (),
                       (athlete, userId, userName, teamId, hasPlayer, selectItems, balances), (),
                       ())

  float GetStat(int stat) const;  // 1 speed, 2 power, 3 stamina, in the points that players see
  int GetPower() const;           // the rating in hundredths
};

// Simulates an athlete in a race: speed, stamina, skill and effects. For each frame, RaceSimulation
// sets `around` and calls Run.
class Runner {
 public:
  struct Surroundings {
    race::PathSegmentType ground = race::PathSegmentType::Straight;
    float seconds = 0;                // since the start
    float progress = 0, left = 1000;  // completed share of the track, meters left
    int rank = 1, field = 8;
    float ahead = 1000, behind = 1000;  // meters to the nearest rivals
    float nearest = 1000;               // the same in any direction, also sideways
    float toFirst = 0;                  // meters to the leader
    // Meters ahead of the average runner, by `distance` and by `earned`.
    float lead = 0, earnedLead = 0;
    bool isSheltered = false;  // in another runner's slipstream
  };

  Runner(Entrant entrant, int unitId, float side, engine::Random& random);

  const Entrant entrant;
  const int unitId;
  const net::AnimalBasicInfoCfg& species;
  double distance = 0;
  // The distance without the speed changes that keep the runners together (RunnerRules::Pack).
  double earned = 0;
  float side = 0;  // meters right of the middle
  float speed = 0;
  int rank = 0;
  bool isFollowedByCamera = false;  // the player's camera follows it
  double finishSeconds = 0;         // 0 while it is running
  int whistles = 0;                 // how often its whistle was blown
  Surroundings around;

  void Run(float seconds);
  // Gives the player control of the whistle until ReleaseWhistle is called.
  void SetWhistle(bool isOn);
  void ReleaseWhistle();
  void Take(const Boost& boost);
  // Applies the effect of a collision, which some traits and badges weaken.
  void ApplyCollision(const Boost& boost);
  // Slows down a rival, more so with some traits.
  void Bump(Runner& rival) const;
  // Uses one item. Returns false during the cooldown, or if the runner has no such item left.
  bool UseItem(int itemId);
  // Whether the player can buy the item now: the runner has none left, and the cooldown is over.
  bool CanTakeMore(int itemId) const;
  void AddItem(int itemId, int count);

  // Whether the runner is one of the followers that RunnerRules::Pack keeps close behind the
  // leader.
  bool IsFollower() const;

  // Whether the skill has entered this phase in this frame.
  bool HasBegun(race::SkillFlagType phase) const { return skillPhase == phase && phaseTime == 0; }
  SkillKind GetSkillKind() const { return skillKind; }
  bool IsUsing(SkillKind kind) const {
    return skillKind == kind && skillPhase == race::SkillFlagType::SkillEnter;
  }
  float GetSkillEffect(std::size_t index) const;  // percent
  float GetSkillSeconds() const;                  // how long the skill lasts
  // The additional share of coins that a trait earns after the race. It has no EffectType.
  float GetCoinBonus() const { return GetTrait(net::EffectType::None); }
  bool HasTired() const { return hasTired; }  // has run out of stamina in this frame

  // Fills in the state that clients receive in this frame.
  void Describe(response::UnitState& state) const;
  void EndFrame() { states.clear(); }
  // Adds lasting states, such as a blown whistle, to the next frame again. For a client that has
  // just connected.
  void RepeatLastingStates();

 private:
  struct Passive {
    int id = 0;
    bool isTrait = false, isActive = false;
    float silentUntil = 0;
  };
  struct Item {
    std::int64_t count = 0;
    float coolDown = 0, working = 0;  // seconds left
  };

  // Returns the sum of these effects: a count or a fraction.
  float GetTrait(net::EffectType type) const;
  bool IsTraitActive(int trait) const;
  bool IsBadgeActive(BadgeRule rule) const;
  void NoteState(int id, race::EffectStateType type, int flag, int value = 0);
  void UpdatePassives();
  void UpdateWhistle(float seconds);
  void UpdateSkill(float seconds);
  void EnterPhase(race::SkillFlagType phase);
  float GetStartSeconds() const;  // how long the skill takes to start
  bool WantsSkill() const;
  float GetSpeedPercent() const;
  float GetPackPercent() const;

  engine::Random& random;
  float cruise, acceleration, maxStamina, stamina;
  bool isLed, isWhistling = false, isHeld = false;
  float nextWhistle = 0.7f;  // the share of its stamina at which it whistles again by itself
  bool hasTired = false, isTired = false;
  bool hasStartedWell = false;  // was among the first three after the start
  float luck = 0, luckTime = 0;
  std::vector<Boost> boosts;  // active boosts, with the `seconds` that are left
  std::vector<Passive> passives;
  std::map<int, Item> items;

  const net::SkillLvInfo* skill = nullptr;
  SkillKind skillKind = SkillKind::dash;
  race::SkillFlagType skillPhase = race::SkillFlagType::SkillNormal;
  float phaseTime = 1, skillTime = 0;
  float nextSkill = 0;  // the completed share of the track from which it can be used again
  int skillsLeft = 0, dice = 0;

  std::vector<response::SkillAndBuffState> states;  // that began or ended in this frame
};

}  // namespace racer::server
