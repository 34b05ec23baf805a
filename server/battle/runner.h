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

// Who runs: an athlete and its owner.
struct Entrant {
  server_api_params::AthleteInfo athlete;
  std::string userId, userName;
  int teamId = 0;
  bool hasPlayer = false;  // it waits for his whistle; without one it uses its own
  std::vector<server_api_params::Reward> selectItems;
  engine::OrderedMap<int, std::int64_t> balances;  // what its owner can use up in the race
  BOOST_DESCRIBE_CLASS(Entrant, (),
                       (athlete, userId, userName, teamId, hasPlayer, selectItems, balances), (),
                       ())

  float GetStat(int stat) const;  // 1 speed, 2 power, 3 stamina, in the points that players see
};

// One athlete in a race: its legs, its lungs, its skill and what works on it. The race tells it
// what is around it and takes it on frame by frame.
class Runner {
 public:
  struct Surroundings {
    race::PathSegmentType ground = race::PathSegmentType::Straight;
    float seconds = 0;                // since the start
    float progress = 0, left = 1000;  // part of the track behind it, metres before it
    int rank = 1, field = 8;
    float ahead = 1000, behind = 1000;  // metres to the nearest rivals
    float toFirst = 0;                  // metres to whoever leads
    float lead = 0, earnedLead = 0;     // metres before the middle of the field
    bool isSheltered = false;           // runs in somebody's slipstream
  };

  Runner(Entrant entrant, int unitId, float side, engine::Random& random);

  const Entrant entrant;
  const int unitId;
  const net::AnimalBasicInfoCfg& species;
  double distance = 0;
  double earned = 0;  // where it would be without the pack
  float side = 0;     // metres right of the middle
  float speed = 0;
  int rank = 0;
  bool isWatched = false;    // a player looks at it from behind
  double finishSeconds = 0;  // 0: still runs
  int whistles = 0;          // that were blown for it
  Surroundings around;

  void Run(float seconds);
  // From then on only a player blows its whistle, until he leaves it alone.
  void SetWhistle(bool isOn);
  void LeaveAlone();
  void Take(const Boost& boost);
  // A push by a rival or a thing; some athletes hardly mind.
  void Suffer(const Boost& boost);
  // False while it cools down or when none is left.
  bool UseItem(int itemId);
  // Has none left and could use one at once.
  bool CanTakeMore(int itemId) const;
  void AddItem(int itemId, int count);

  // Fights to stay at the heels of whoever leads.
  bool IsFollower() const;

  // In this frame.
  bool HasBegun(race::SkillFlagType phase) const { return skillPhase == phase && phaseTime == 0; }
  SkillKind GetSkillKind() const { return skillKind; }
  float GetSkillEffect(std::size_t index) const;  // percent
  bool IsTired() const { return hasTired; }       // since this frame

  // What clients are told of it in this frame.
  void Describe(response::UnitState& state) const;
  void EndFrame() { states.clear(); }
  // To who has not heard of what works on it.
  void TellLasting();

 private:
  struct Passive {
    int id = 0;
    bool isTrait = false, isActive = false;
    float silentUntil = 0;
  };
  struct Item {
    std::int64_t count = 0;
    float coolDown = 0, working = 0;  // seconds
  };

  float GetTrait(net::EffectType type) const;  // as a part of 1
  bool IsTraitActive(int trait) const;
  bool IsBadgeActive(BadgeRule rule) const;
  void NoteState(int id, race::EffectStateType type, int flag, int value = 0);
  void UpdatePassives();
  void UpdateWhistle(float seconds);
  void UpdateSkill(float seconds);
  void EnterPhase(race::SkillFlagType phase);
  bool WantsSkill() const;
  float GetSpeedPercent() const;
  float GetPackPercent() const;

  engine::Random& random;
  float cruise, acceleration, maxStamina, stamina;
  bool isLed, isWhistling = false, isHeld = false, hasTired = false;
  float luck = 0, luckTime = 0;
  std::vector<Boost> boosts;  // their seconds run down
  std::vector<Passive> passives;
  std::map<int, Item> items;

  const net::SkillLvInfo* skill = nullptr;
  SkillKind skillKind = SkillKind::dash;
  race::SkillFlagType skillPhase = race::SkillFlagType::SkillNormal;
  float phaseTime = 1, skillTime = 0, nextSkill = 0;
  int skillsLeft = 0, dice = 0;

  std::vector<response::SkillAndBuffState> states;  // that began or ended in this frame
};

}  // namespace racer::server
