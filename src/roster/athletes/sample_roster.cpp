/*
 * Builds a repeatable roster from fixed lists and simple arithmetic and delivers it as JSON
 * through ReceivePush, as if the server had sent it. It then sets the new athletes and the main
 * athlete directly on the Athlete service and pushes career figures for the main one. The
 * configuration tables and the service must be available first, and the roster must arrive before
 * the fields that refer to its IDs.
 */
#include "roster/athletes/sample_roster.h"

#include "core/services/context.h"
#include "net/config/boot_config_manager.h"
#include "net/push/receive_push.h"
#include "net/push/ws_client_events.h"
#include "proto/message_json.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::roster {
namespace {

void SetStats(pb::AthleteBasicInfo& basic, std::int32_t power) {
  constexpr std::array shares{38, 29, 33};  // percent of the power
  for (int stat = 1; stat <= 3; ++stat) {
    auto& entry = *basic.add_statscurrmap();
    entry.set_key(stat);
    // The shares add up to 100, so the stats add up to the power apart from rounding: 248000 gives
    // 94240, 71920 and 81840.
    entry.set_value(power * shares[stat - 1] / 100);
  }
  basic.set_combatpower(power);
  const auto& rows = net::BootConfigManager::Animal->PowerLvRangeCfg;
  // The distance from the first row is the level that GetPowerLvIcon expects. The power must lie
  // within one of the table's ranges, because the subtraction needs a row.
  basic.set_powerlv(static_cast<std::int32_t>(AthleteUtils::GetPowerLvRangeCfg(power) - &rows[0]));
}

pb::AthleteInfo MakeAthlete(std::int32_t id, std::int32_t model, std::int32_t star, std::int32_t lv,
                            std::int32_t power, std::int32_t trait) {
  pb::AthleteInfo athlete;
  athlete.set_id(id);
  athlete.set_lv(lv);
  pb::AthleteBasicInfo& basic = *athlete.mutable_athletebasicinfo();
  basic.set_modelid(model);
  basic.set_star(star);
  // Higher IDs get later times, in keeping with the order in which athletes are obtained.
  basic.set_registertime(1'780'000'000 + id * 3600);
  SetStats(basic, power);
  if (trait != 0) {
    auto& entry = *basic.add_traitmap();
    entry.set_key(trait);
    entry.set_value(1);
  }
  auto& skill = *athlete.add_skills();
  // The species must be in the table, since at() throws for a missing key.
  skill.set_id(net::BootConfigManager::Animal->AnimalBasic.at(model).NaturalSkill);
  skill.set_lv(star);
  auto& badges = *athlete.mutable_badgeinfo();
  badges.set_maxbadgecnt(6);
  // Star 1 has no slot and star 3 has two, just enough for the two badges that the first athlete
  // receives below.
  badges.set_unlockbadge(star - 1);
  return athlete;
}

}  // namespace

void FillSampleRoster(std::int32_t star, std::int32_t lv, int count) {
  constexpr std::array models{2102, 102, 1002, 2202, 502,  1402, 1502, 202,
                              402,  602, 2502, 902,  1602, 1302, 2302, 802};
  constexpr std::array traits{326, 2126, 2726, 826, 926, 0, 426, 1026, 1626, 0, 1226, 1326};
  pb::AthleteInfoResp roster;
  for (int i = 0; i < count; ++i) {
    // The power drops by 14300 per athlete and starts again after 18. The small second term keeps
    // athletes 18 places apart from being equal: the one at index 18 gets 289940. The first
    // athlete has a fixed power instead.
    const std::int32_t power = 291'200 - 14'300 * (i % 18) - 70 * i;
    *roster.add_athleteinfo() = MakeAthlete(
        (i + 1) * 100 + 3, models[i % models.size()], i == 0 ? star : 1 + i * 5 % 4,
        i == 0 ? lv : 1 + i * 7 % 30, i == 0 ? 248'000 : power, traits[i % traits.size()]);
  }
  // This needs a count of at least 1.
  auto& first = *roster.mutable_athleteinfo(0);
  first.set_name("Pip");
  for (const int badge : {1003, 3002}) first.mutable_badgeinfo()->add_badge(badge);
  net::ReceivePush(net::WsClientEvents::AthSync, ToJson(roster));
  Athlete& athletes = core::Context::Services<Athlete>();
  // These are the third and the ninth athlete, as IDs run 103, 203, 303 and so on. Assigning the
  // set after the push replaces whatever the push left in it.
  athletes.NewAthlete = {303, 903};
  athletes.CheckAthleteListRedDot();
  athletes.MainAthleteId = SampleAthlete;

  pb::AthleteCareer careers;
  auto& career = *careers.add_careerstatistical();
  career.set_id(SampleAthlete);
  career.set_totalbattlecnt(88);
  career.set_championcnt(37);
  career.set_winningrate(42);
  career.set_bestpace(984);
  career.set_averagepace(761);
  net::ReceivePush(net::WsClientEvents::AthCareerSync, ToJson(careers));
}

}  // namespace racer::roster
