#include "server/athletes.h"

#include <boost/json.hpp>

#include "proto/message_json.h"
#include "server/arena/arena.h"
#include "server/battle/battle_rules.h"
#include "server/chance.h"
#include "server/player_data.h"
#include "server/server_data.h"
#include "server/table.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr const char* Roster = "game.athlete.info.sync";
constexpr int MaxBadges = 6, AthleteType = 3;

// None for the rarity 0, which is the most frequent. The chances are those that the game shows.
int ChooseTrait(engine::Random& random) {
  std::vector<int> rates, traits;
  for (const net::RewardRatio& row :
       GetTable<net::DrawCardCfgBundle>("abDrawCfg").DrawAnimalCfg.AnimalTraitRate) {
    rates.push_back(row.Rate);
  }
  const auto rarity = static_cast<net::RarityType>(ChooseByWeight(random, rates));
  for (const auto& [id, trait] : RaceTables::Get().traits) {
    if (trait.Rarity == rarity) traits.push_back(static_cast<int>(id));
  }
  return traits.empty() ? 0 : traits[random.Range(0, static_cast<int>(traits.size()))];
}

json::value* FindRecord(json::value& roster, int athleteId) {
  for (json::value& athlete : roster.at("athleteInfo").as_array()) {
    if (athlete.at("id").to_number<int>() == athleteId) return &athlete;
  }
  return nullptr;
}

int GetNextId(const json::array& athletes) {
  int last = 0;
  for (const json::value& athlete : athletes)
    last = std::max(last, athlete.at("id").to_number<int>() / 100);
  return (last + 1) * 100 + AthleteType;
}

}  // namespace

void UpdateStats(AthleteInfo& athlete) {
  AthleteBasicInfo& basic = *athlete.mutable_athletebasicinfo();
  const json::value& rule =
      GetServerData("athletes.json").at("stats").at(std::to_string(basic.modelid()));
  const auto& tables = RaceTables::Get().animals;
  basic.clear_statscurrmap();
  int power = 0;
  for (int stat = 1; stat <= 3; ++stat) {
    int value = rule.at("base").at(stat - 1).to_number<int>() +
                rule.at("perLevel").at(stat - 1).to_number<int>() * (athlete.lv() - 1);
    for (const net::AthleteStarCfg& star : tables.AthleteStarCfg) {
      const auto gain = star.UpStarChangeStats.find(stat);
      if (star.Star < basic.star() && gain != star.UpStarChangeStats.end()) value += gain->second;
    }
    auto& entry = *basic.add_statscurrmap();
    entry.set_key(stat);
    entry.set_value(value);
    power += value;
  }
  basic.set_combatpower(power);
  int level = 0;
  while (level + 1 < std::ssize(tables.PowerLvRangeCfg) &&
         power >= tables.PowerLvRangeCfg[level].End)
    ++level;
  basic.set_powerlv(level);
  for (auto& trait : *basic.mutable_traitmap()) trait.set_value(1 + (basic.star() - 1) / 2);
  for (const net::AthleteStarCfg& star : tables.AthleteStarCfg) {
    if (star.Star != basic.star()) continue;
    for (Skill& skill : *athlete.mutable_skills()) skill.set_lv(star.NatureSkillLv);
    athlete.mutable_badgeinfo()->set_unlockbadge(star.BadgeUnlockCnt);
  }
}

int AddAthlete(Player& player, int modelId) {
  json::value roster = ReadPush(player, Roster);
  json::array& athletes = roster.at("athleteInfo").as_array();
  const net::AnimalBasicInfoCfg& species = RaceTables::Get().animals.AnimalBasic.at(modelId);
  AthleteInfoResp change;
  AthleteInfo& athlete = *change.add_athleteinfo();
  athlete.set_id(GetNextId(athletes));
  athlete.set_lv(1);
  athlete.add_skills()->set_id(species.NaturalSkill);
  athlete.mutable_badgeinfo()->set_maxbadgecnt(MaxBadges);
  AthleteBasicInfo& basic = *athlete.mutable_athletebasicinfo();
  basic.set_modelid(modelId);
  basic.set_star(species.InitStar);
  basic.set_registertime(Timers::Now());
  if (const int trait = ChooseTrait(player.GetWorld().random)) basic.add_traitmap()->set_key(trait);
  UpdateStats(athlete);
  athletes.push_back(json::parse(ToJson(athlete)));
  player.GetKept("pushes")[Roster] = roster;
  player.Push(Events::AthChange, change);
  return athlete.id();
}

std::optional<AthleteInfo> FindAthlete(Player& player, int athleteId) {
  json::value roster = ReadPush(player, Roster);
  const json::value* record = FindRecord(roster, athleteId);
  if (!record) return std::nullopt;
  AthleteInfo athlete;
  FromJson(json::serialize(*record), athlete);
  return athlete;
}

void KeepAthlete(Player& player, const AthleteInfo& athlete, const std::string& event) {
  json::value roster = ReadPush(player, Roster);
  json::value* record = FindRecord(roster, athlete.id());
  if (!record) return;
  *record = json::parse(ToJson(athlete));
  player.GetKept("pushes")[Roster] = std::move(roster);
  if (event.empty()) return;
  AthleteInfoResp change;
  *change.add_athleteinfo() = athlete;
  player.Push(event, change);
}

void RemoveAthletes(Player& player, std::span<const int> athleteIds) {
  json::value roster = ReadPush(player, Roster);
  json::array& athletes = roster.at("athleteInfo").as_array();
  AthleteAnimalDelResp change;
  for (const int id : athleteIds) {
    const json::value* record = FindRecord(roster, id);
    if (!record) continue;
    change.add_athleteid(id);
    change.add_modelids(record->at("athleteBasicInfo").at("modelId").to_number<int>());
    athletes.erase(athletes.begin() + (record - athletes.data()));
  }
  player.GetKept("pushes")[Roster] = std::move(roster);
  player.Push(Events::DelAthResp, change);
}

bool IsAthleteBusy(Player& player, int athleteId) {
  for (const AthleteInfo& defender : GetArenaDefence(player)) {
    if (defender.id() == athleteId) return true;
  }
  const json::value home = ReadPush(player, "game.home.self.layout.sync");
  return home.at("athleteLayout").as_object().contains(std::to_string(athleteId));
}

void AddToCareer(Player& player, int athleteId, int rank, int pace) {
  constexpr const char* Careers = "game.athlete.career.sync";
  json::value careers = ReadPush(player, Careers);
  json::array& all = careers.at("careerStatistical").as_array();
  auto record = std::find_if(all.begin(), all.end(), [&](const json::value& career) {
    return career.at("id").to_number<int>() == athleteId;
  });
  CareerStatistical career;
  career.set_id(athleteId);
  if (record != all.end()) {
    FromJson(json::serialize(*record), career);
  } else {
    record = all.insert(all.end(), json::value());
  }
  const int before = career.totalbattlecnt(), now = before + 1;
  career.set_totalbattlecnt(now);
  career.set_championcnt(career.championcnt() + (rank == 1));
  career.set_winningrate(100 * career.championcnt() / now);
  career.set_bestpace(std::max(career.bestpace(), pace));
  career.set_averagepace(
      static_cast<int>((std::int64_t{career.averagepace()} * before + pace) / now));
  *record = json::parse(ToJson(career));
  player.GetKept("pushes")[Careers] = std::move(careers);
  AthleteCareer change;
  *change.add_careerstatistical() = career;
  player.Push(Events::AthCareerChange, change);
}

}  // namespace racer::server
