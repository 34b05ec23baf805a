/*
 * Keeps a player's athletes and derives their stats, ratings and careers. The roster lives in the
 * player's AthSync push, and GetRoster returns a reference into it, so edits there change what the
 * player owns, while the separate pushes inform the connected game. FindAthlete hands out a copy:
 * a change to it counts only after StoreAthlete writes it back, and UpdateStats has to run before
 * that if the level or the stars have changed.
 */
#include "server/athletes.h"

#include "engine/base/find_value.h"
#include "server/arena/arena.h"
#include "server/battle/battle_rules.h"
#include "server/chance.h"
#include "server/entries.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/table.h"
#include "server/world.h"

namespace racer::server {

using namespace server_api_params;

namespace {

constexpr int MaxBadges = 6, AthleteType = 3, IdStep = 100;

struct StatRules {
  struct Stats {
    // Index 0 belongs to stat 1. UpdateStats reads three entries from each list and throws if one
    // is missing.
    std::vector<int> base, perLevel;
    BOOST_DESCRIBE_CLASS(Stats, (), (base, perLevel), (), ())
  };
  std::map<int, Stats> stats;  // by species
  BOOST_DESCRIBE_CLASS(StatRules, (), (stats), (), ())
};

// Draws a rarity with the odds that the game shows, then a trait of that rarity. Returns 0 for the
// most frequent rarity, which has no traits.
int ChooseTrait(engine::Random& random) {
  std::vector<int> rates, traits;
  for (const net::RewardRatio& row :
       GetTable<net::DrawCardCfgBundle>("abDrawCfg").DrawAnimalCfg.AnimalTraitRate) {
    rates.push_back(row.Rate);
  }
  // The position of the drawn row serves as the rarity, so the rows must be in the order of
  // RarityType.
  const auto rarity = static_cast<net::RarityType>(ChooseByWeight(random, rates));
  for (const auto& [id, trait] : RaceTables::Get().traits) {
    if (trait.Rarity == rarity) traits.push_back(static_cast<int>(id));
  }
  return traits.empty() ? 0 : traits[random.Range(0, static_cast<int>(traits.size()))];
}

google::protobuf::RepeatedPtrField<AthleteInfo>& GetRoster(Player& player) {
  return *GetPush(player, Events::AthSync).mutable_athleteinfo();
}

// Returns a pointer into the roster, so writing through it changes the player's record. Null if
// the player has no such athlete.
AthleteInfo* FindRecord(Player& player, int athleteId) {
  for (AthleteInfo& athlete : GetRoster(player)) {
    if (athlete.id() == athleteId) return &athlete;
  }
  return nullptr;
}

// Does not reuse the ids of former athletes that have a career, because careers are never deleted.
int GetNextId(Player& player) {
  int last = 0;
  for (const AthleteInfo& athlete : GetRoster(player)) last = std::max(last, athlete.id() / IdStep);
  for (const auto& career : GetPush(player, Events::AthCareerSync).careerstatistical())
    last = std::max(last, career.id() / IdStep);
  // With 203 as the highest id, 203 / 100 is 2 and the next id is 303. A player without athletes
  // and careers starts with 103.
  return (last + 1) * IdStep + AthleteType;
}

// Removes athletes from the game that were added just before the server was killed. The server has
// lost them, but a reconnecting game keeps all athletes that no push removes. Their ids are
// unknown, so this removes all ids that they may have.
void RemoveLostAthletes(Player& player) {
  constexpr int MaxRemoved = 50;
  if (player.GetWorld().crashCount == 0) return;
  AthleteAnimalDelResp missing;
  const int next = GetNextId(player);
  // Follows the numbering of GetNextId: if the next id is 303, this removes 303, 403, 503 and so
  // on.
  for (int i = 0; i < MaxRemoved; ++i) missing.add_athleteid(next + i * IdStep);
  player.Push(Events::DelAthResp, missing);
}

// Earlier versions gave athletes the same rating, but other stats.
void UpdateOldStats(AthleteInfo& athlete) {
  AthleteInfo updated = athlete;
  const int model = athlete.athletebasicinfo().modelid();
  // UpdateStats throws for a species without rules, so such athletes keep their stats.
  if (!GetServerRules<StatRules, "athletes.json">().stats.contains(model)) return;
  UpdateStats(updated);
  const int rating = updated.athletebasicinfo().combatpower();
  // Takes over the new stats only if the rating stays the same, so this step never changes an
  // athlete's rating.
  if (rating == athlete.athletebasicinfo().combatpower()) athlete = updated;
}

// Stores the first athlete at the player's first login.
const LoginStep arrive(-1, [](Player& player) {
  // The roster has to be filled first, because the other two steps read it: one updates its
  // athletes, and the other derives the next free id from it.
  StoreInitialState(player, Events::AthSync);
  std::ranges::for_each(GetRoster(player), &UpdateOldStats);
  RemoveLostAthletes(player);
});

}  // namespace

// Replaces all the values that follow from species, level and stars, so those three must be set
// before the call. Calling it again without changing them gives the same result.
void UpdateStats(AthleteInfo& athlete) {
  AthleteBasicInfo& basic = *athlete.mutable_athletebasicinfo();
  const StatRules::Stats& rule =
      GetServerRules<StatRules, "athletes.json">().stats.at(basic.modelid());
  const auto& tables = RaceTables::Get().animals;
  basic.clear_statscurrmap();
  int power = 0;
  for (int stat = 1; stat <= 3; ++stat) {
    // Level 1 has the base value alone. With base 50 and perLevel 4, level 6 gives 50 + 4 * 5 =
    // 70.
    int value = rule.base.at(stat - 1) + rule.perLevel.at(stat - 1) * (athlete.lv() - 1);
    for (const net::AthleteStarCfg& star : tables.AthleteStarCfg) {
      const auto* const gain = engine::FindValue(star.UpStarChangeStats, stat);
      // A row holds the gain for leaving its star, so an athlete with 3 stars gets the gains of
      // rows 1 and 2 but not of row 3.
      if (star.Star < basic.star() && gain) value += *gain;
    }
    auto& entry = *basic.add_statscurrmap();
    entry.set_key(stat);
    entry.set_value(value);
    power += value;
  }
  basic.set_combatpower(power);
  // Skips each range whose End the power has reached. With ends of 100, 200 and 300, a power of
  // 100 gives level 1, and 500 gives level 2, because the last range has no upper limit.
  int level = 0;
  while (level + 1 < std::ssize(tables.PowerLvRangeCfg) &&
         power >= tables.PowerLvRangeCfg[level].End)
    ++level;
  basic.set_powerlv(level);
  // The integer division raises traits at every second star: 1 and 2 stars give 1, 3 and 4 stars
  // give 2.
  for (auto& trait : *basic.mutable_traitmap()) trait.set_value(1 + (basic.star() - 1) / 2);
  for (const net::AthleteStarCfg& star : tables.AthleteStarCfg) {
    if (star.Star != basic.star()) continue;
    for (Skill& skill : *athlete.mutable_skills()) skill.set_lv(star.NatureSkillLv);
    athlete.mutable_badgeinfo()->set_unlockbadge(star.BadgeUnlockCnt);
  }
}

int AddAthlete(Player& player, int modelId) {
  const net::AnimalBasicInfoCfg& species = RaceTables::Get().animals.AnimalBasic.at(modelId);
  AthleteInfo athlete;
  athlete.set_id(GetNextId(player));
  athlete.set_lv(1);
  athlete.add_skills()->set_id(species.NaturalSkill);
  athlete.mutable_badgeinfo()->set_maxbadgecnt(MaxBadges);
  AthleteBasicInfo& basic = *athlete.mutable_athletebasicinfo();
  basic.set_modelid(modelId);
  basic.set_star(species.InitStar);
  basic.set_registertime(Timers::Now());
  // 0 stands for no trait and must not become an entry in the map.
  if (const int trait = ChooseTrait(player.GetWorld().random)) basic.add_traitmap()->set_key(trait);
  UpdateStats(athlete);
  *GetRoster(player).Add() = athlete;
  // Works only after the athlete has joined the roster, because StoreAthlete neither stores nor
  // pushes an unknown id.
  StoreAthlete(player, athlete, Events::AthChange);
  return athlete.id();
}

std::set<int> GetModels(Player& player) {
  std::set<int> models;
  for (const AthleteInfo& athlete : GetRoster(player))
    models.insert(athlete.athletebasicinfo().modelid());
  return models;
}

std::optional<AthleteInfo> FindAthlete(Player& player, int athleteId) {
  const AthleteInfo* const athlete = FindRecord(player, athleteId);
  return athlete ? std::optional(*athlete) : std::nullopt;
}

// Replaces an existing record only. An athlete that was removed in the meantime does not come back
// through an old copy.
void StoreAthlete(Player& player, const AthleteInfo& athlete) {
  if (AthleteInfo* const record = FindRecord(player, athlete.id())) *record = athlete;
}

void StoreAthlete(Player& player, const AthleteInfo& athlete,
                  const SocketEvent<No, AthleteInfoResp>& event) {
  if (!FindRecord(player, athlete.id())) return;
  StoreAthlete(player, athlete);
  AthleteInfoResp change;
  *change.add_athleteinfo() = athlete;
  player.Push(event, change);
}

void RemoveAthletes(Player& player, std::span<const int> athleteIds) {
  auto& roster = GetRoster(player);
  AthleteAnimalDelResp change;
  for (const int id : athleteIds) {
    const auto athlete = std::ranges::find(roster, id, &AthleteInfo::id);
    // Unknown and repeated ids are skipped, so the push names only athletes that were really
    // removed.
    if (athlete == roster.end()) continue;
    change.add_athleteid(id);
    // The model has to be read before erase, which invalidates the iterator.
    change.add_modelids(athlete->athletebasicinfo().modelid());
    roster.erase(athlete);
  }
  player.Push(Events::DelAthResp, change);
}

// An athlete is busy if it belongs to the arena defense or has a place in the hub layout.
bool IsAthleteBusy(Player& player, int athleteId) {
  for (const AthleteInfo& defender : GetArenaDefence(player)) {
    if (defender.id() == athleteId) return true;
  }
  return FindEntry(GetPush(player, Events::HubLayoutSync).athletelayout(), athleteId);
}

void AddToCareer(Player& player, int athleteId, int rank, int pace) {
  auto& careers = *GetPush(player, Events::AthCareerSync).mutable_careerstatistical();
  auto record = std::ranges::find(careers, athleteId, &CareerStatistical::id);
  CareerStatistical& career = record == careers.end() ? *careers.Add() : *record;
  // Keeps the old number of races, which the average below needs after the counter has changed. A
  // new career starts with 0, so dividing by `now` is always possible.
  const int before = career.totalbattlecnt(), now = before + 1;
  career.set_id(athleteId);
  career.set_totalbattlecnt(now);
  career.set_championcnt(career.championcnt() + (rank == 1));
  // Whole percent, rounded down: 1 win in 3 races gives 33.
  career.set_winningrate(100 * career.championcnt() / now);
  career.set_bestpace(std::max(career.bestpace(), pace));
  // Weights the old average by its races: an average of 10 over 3 races and a pace of 14 give (30
  // + 14) / 4 = 11. The product is computed in 64 bits so that it can't overflow an int.
  career.set_averagepace(
      static_cast<int>((std::int64_t{career.averagepace()} * before + pace) / now));
  AthleteCareer change;
  *change.add_careerstatistical() = career;
  player.Push(Events::AthCareerChange, change);
}

}  // namespace racer::server
