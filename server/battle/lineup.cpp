/*
 * Builds the entrants of a race. MakePlayerEntrant makes one from a player's athlete and balances,
 * and ChooseRivals fills the other places with rivals of a similar trophy count, scaled to a given
 * power. GetRecommendedPower looks up a power by trophies. While rivals are picked, Looks collects
 * the species and clothes that are taken, so each pick limits the later ones.
 */
#include "server/battle/lineup.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "server/athletes.h"
#include "server/battle/race_rules.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/scripted_players.h"

namespace racer::server {

namespace {

// Returns the index of the first range whose End is above the power, or else the last index. With
// ends of 100, 200 and 300, a power of 150 gives 1, and both 200 and 999 give 2.
int GetPowerLevel(int combatPower) {
  const auto& ranges = RaceTables::Get().animals.PowerLvRangeCfg;
  int level = 0;
  while (level + 1 < std::ssize(ranges) && combatPower >= ranges[level].End) ++level;
  return level;
}

// The species and clothes of the athletes chosen so far.
struct Looks {
  std::set<int> species, clothes;

  bool IsNew(const server_api_params::AthleteInfo& athlete) const {
    return !species.contains(athlete.athletebasicinfo().modelid());
  }
  void Note(const server_api_params::AthleteInfo& athlete) {
    species.insert(athlete.athletebasicinfo().modelid());
    clothes.insert(athlete.clothes().begin(), athlete.clothes().end());
  }
  // Takes off clothes that another athlete already wears.
  void Dress(server_api_params::AthleteInfo& athlete) const {
    std::vector<int> worn(athlete.clothes().begin(), athlete.clothes().end());
    std::erase_if(worn, [&](int item) { return clothes.contains(item); });
    athlete.mutable_clothes()->Assign(worn.begin(), worn.end());
  }
};

// Scales the athlete's stats to this power. If the power is lower than before, also reduces traits
// and badges.
void SetPower(Entrant& entrant, float power) {
  auto& basic = *entrant.athlete.mutable_athletebasicinfo();
  // The field combatpower holds 100 times the power. With 6000 and a new power of 45, the share is
  // 0.75: a stat of 2000 becomes 1500, a trait level of 3 becomes 2, and 3 badges become 2. Must
  // be calculated before combatpower is overwritten below.
  const float share = power * 100 / static_cast<float>(std::max(1, basic.combatpower()));
  for (auto& stat : *basic.mutable_statscurrmap()) {
    stat.set_value(static_cast<int>(static_cast<float>(stat.value()) * share));
  }
  const float learned = std::min(share, 1.0f);
  for (auto& trait : *basic.mutable_traitmap()) {
    const float level = std::round(static_cast<float>(trait.value()) * learned);
    trait.set_value(std::max(1, static_cast<int>(level)));
  }
  auto& badges = *entrant.athlete.mutable_badgeinfo()->mutable_badge();
  badges.Truncate(static_cast<int>(std::lround(static_cast<float>(badges.size()) * learned)));
  basic.set_combatpower(static_cast<int>(power * 100));
  basic.set_powerlv(GetPowerLevel(basic.combatpower()));
}

}  // namespace

Entrant MakePlayerEntrant(Player& player, int athleteId) {
  const auto chosen = FindAthlete(player, athleteId);
  Entrant entrant;
  // An unknown id falls back to the first athlete, so the player must have at least one.
  entrant.athlete = chosen ? *chosen : GetPush(player, Events::AthSync).athleteinfo(0);
  entrant.userId = player.GetUserId();
  entrant.userName = GetPush(player, Events::UserSync).userinfo().nickname();
  entrant.hasPlayer = true;
  entrant.balances[ItemId(ResType::GreenGem)] = GetBalance(player, ResType::GreenGem);
  for (const auto& [itemId, rule] : BattleRules::Get().items) {
    entrant.balances[itemId] = GetBalance(player, itemId);
  }
  return entrant;
}

std::vector<Entrant> ChooseRivals(int count, std::int64_t trophies, float power,
                                  engine::Random& random, const std::set<std::string>& wanted,
                                  const Entrant* own) {
  std::vector<std::pair<std::int64_t, const Rival*>> near;
  for (const Rival& rival : GetRivals()) {
    const std::int64_t distance = std::abs(rival.user.pvpscore() - trophies);
    const bool isWanted = wanted.contains(rival.user.userid());
    // Adds a random number to the distance, so that the rivals vary.
    near.emplace_back(isWanted ? -1 : distance + random.Range(0, 400), &rival);
  }
  // Wanted rivals come first with their -1. Among the others, one 100 trophies away can fall
  // behind one 300 away, but not behind one 600 away.
  std::ranges::sort(near);
  std::vector<Entrant> rivals;
  Looks looks;
  if (own) looks.Note(own->athlete);
  for (const auto& [distance, rival] : near) {
    if (std::ssize(rivals) == count) break;
    // Skips rivals with the player's name. The announcer calls the runners by name, so the player
    // would not know who is meant.
    const bool isNamesake = own && rival->user.nickname() == own->userName;
    // A negative distance marks a wanted rival, who is taken despite the name and, below, despite
    // a species that is already in the race.
    if (isNamesake && distance >= 0) continue;
    std::vector<const server_api_params::AthleteInfo*> athletes;
    for (const auto& athlete : rival->athletes) {
      if (distance < 0 || looks.IsNew(athlete)) athletes.push_back(&athlete);
    }
    // When the species run out, the result is shorter than count.
    if (athletes.empty()) continue;
    Entrant& entrant = rivals.emplace_back();
    entrant.athlete = *athletes[random.Range(0, static_cast<int>(athletes.size()))];
    entrant.userId = rival->user.userid();
    entrant.userName = rival->user.nickname();
    // Must come before Note, or the athlete's own clothes would count as taken and all come off.
    looks.Dress(entrant.athlete);
    looks.Note(entrant.athlete);
    SetPower(entrant, power * random.Range(0.8f, 1.1f));
  }
  return rivals;
}

float GetRecommendedPower(std::int64_t trophies) {
  float power = 0;
  for (const RaceRules::Power& row : RaceRules::Get().ticket.recommendPower) {
    // The last match wins, so the rows must be in ascending order of trophies. With rows at 0, 500
    // and 1000, 700 trophies take the power of the row at 500. Below the first row, the result is
    // 0.
    if (row.trophy <= trophies) power = row.power;
  }
  return power;
}

}  // namespace racer::server
