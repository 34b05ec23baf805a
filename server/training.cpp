/*
 * Answers requests to change one athlete, and settles the costs and task counts that go with the
 * change. Route objects at namespace scope tie events to their handlers. A handler looks up the
 * athlete and checks the request, refusing before it takes or changes anything; then it edits the
 * message that FindAthlete returned and passes it to StoreAthlete. Prices and limits come from the
 * game's tables, while rise steps and badge odds come from the server's own rule files.
 */
#include <algorithm>
#include <set>

#include "athletes/badges/badge_config.h"
#include "core/kits/string_kit.h"
#include "engine/base/find_value.h"
#include "net/config/boot_bundles.h"
#include "net/config/range.h"
#include "net/words/name_check.h"
#include "roster/athletes/training_rules.h"
#include "server/athletes.h"
#include "server/battle/battle_rules.h"
#include "server/chance.h"
#include "server/items.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/table.h"
#include "server/world.h"

// Handles what players change about their athletes: levels, stars, names, badges and clothes.
namespace racer::server {

using namespace server_api_params;

namespace {

constexpr auto Change = Events::AthChange;

const net::AnimalCfgBundle& GetTables() { return RaceTables::Get().animals; }

const athletes::BadgeCfgBundle& GetBadgeTables() {
  return GetTable<athletes::BadgeCfgBundle>("badgeCfg");
}

// Star 1 is in row 0. Stars outside the table take the nearest row: with five rows, star 0 reads
// row 0 and star 7 reads row 4.
const net::AthleteStarCfg& GetStarRow(int star) {
  const auto& rows = GetTables().AthleteStarCfg;
  return rows.at(std::clamp(star, 1, static_cast<int>(rows.size())) - 1);
}

// Searches by `Lv`, not by position, so the rows may be in any order. Null means that the table
// does not have the level.
const net::AthleteLvCfg* FindLevel(int level) {
  const auto& rows = GetTables().AthleteLvCfg;
  const auto row =
      std::ranges::find_if(rows, [&](const net::AthleteLvCfg& cfg) { return cfg.Lv == level; });
  return row == rows.end() ? nullptr : &*row;
}

// The percentage depends on the star and is applied to each item on its own, before the amounts
// are added up.
void AddScaled(Rewards& rewards, const std::vector<core::RewardData>& items, int star) {
  for (const core::RewardData& item : items) {
    AddReward(rewards, item.ItemId,
              roster::TakePercent(GetStarRow(star).ConsumeCoefficient, item.ItemCnt));
  }
}

// The grade is the index of the first range that contains the value. A value outside all ranges
// gets the number of rows, which is above every real grade.
int GetStatGrade(int value) {
  const auto& rows = GetTables().StatsRangeCfg;
  return static_cast<int>(
      std::ranges::find_if(rows, [&](const auto& row) { return net::InRange(row, value); }) -
      rows.begin());
}

struct RiseRules {
  struct Grade {
    std::vector<int> from;
    BOOST_DESCRIBE_CLASS(Grade, (), (from), (), ())
  };
  Grade riseGrade;
  BOOST_DESCRIBE_CLASS(RiseRules, (), (riseGrade), (), ())
};

// Counts the steps that the rise reaches, starting from 1. With steps 5, 10 and 20, a rise of 3
// gives 1, a rise of 12 gives 3, and a rise of 20 gives 4. Entering a higher stat grade gives 4 at
// once, however small the rise is.
int GetRiseGrade(int before, int now) {
  const std::vector<int>& steps = GetServerRules<RiseRules, "athletes.json">().riseGrade.from;
  if (GetStatGrade(now) > GetStatGrade(before)) return static_cast<int>(steps.size()) + 1;
  return 1 + static_cast<int>(
                 std::ranges::count_if(steps, [&](int from) { return now - before >= from; }));
}

// Appends without looking for the key, so callers must add each key only once.
void AddEntry(google::protobuf::RepeatedPtrField<Int32Entry>& map, int key, int value) {
  Int32Entry& entry = *map.Add();
  entry.set_key(key);
  entry.set_value(value);
}

void UpgradeLevel(Player& player, const AthleteUpgradeLvReq& request) {
  constexpr auto Event = Events::AthUpAttrReq;
  auto athlete = FindAthlete(player, request.athleteid());
  // The price is in the row of the level to be reached: an athlete at level 9 pays the `Cost` of
  // level 10.
  const net::AthleteLvCfg* level = athlete ? FindLevel(athlete->lv() + 1) : nullptr;
  // The table may have rows beyond `MaxLevel`, so a row that exists is not enough.
  if (!level || athlete->lv() >= GetTables().MaxLevel) return player.Refuse(Event, NotPossible);
  Rewards cost;
  AddScaled(cost, level->Cost, athlete->athletebasicinfo().star());
  if (!Charge(player, cost)) return player.Refuse(Event, TooExpensive);

  AthleteUpgradeLvResp result;
  // Must be a copy, because UpdateStats changes the athlete in place and the old values are needed
  // for the differences below.
  const auto before = athlete->athletebasicinfo().statscurrmap();
  athlete->set_lv(level->Lv);
  UpdateStats(*athlete);
  // Pairs old and new stats by position, which relies on UpdateStats keeping their number and
  // order.
  for (int i = 0; i < before.size(); ++i) {
    const Int32Entry& now = athlete->athletebasicinfo().statscurrmap(i);
    AddEntry(*result.mutable_upstatslvmap(), now.key(),
             GetRiseGrade(before[i].value(), now.value()));
    AddEntry(*result.mutable_upstatsvaluemap(), now.key(), now.value() - before[i].value());
    AddEntry(*result.mutable_resvaluemap(), now.key(), now.value());
  }
  CountAction(player, TaskAction::levelup);
  StoreAthlete(player, *athlete, Events::AthUpAttrResp);
  result.set_athleteid(athlete->id());
  result.set_lv(athlete->lv());
  player.Push(Events::AthUpAttrResult, result);
}
const Route upgradeLevel(Events::AthUpAttrReq, &UpgradeLevel);

// The row is that of the partner's own star, not of the athlete who is upgraded. The model decides
// which of its two columns counts.
int GetPoints(const AthleteInfo& partner, int modelId) {
  const net::AthleteStarCfg& row = GetStarRow(partner.athletebasicinfo().star());
  return partner.athletebasicinfo().modelid() == modelId ? row.PointsAvailable
                                                         : row.StarDiffModelPoints;
}

// Row 0 has the cost for an athlete with star 1, so the star must be at least 1. Stars beyond the
// last row use that row; a model without rows needs 0 points.
int GetRequiredPoints(const AthleteBasicInfo& basic) {
  const auto& costs = GetTables().AthleteStarCostCfg;
  const auto* const rows = engine::FindValue(costs, basic.modelid());
  if (!rows || rows->empty()) return 0;
  return rows->at(std::min<std::size_t>(basic.star(), rows->size()) - 1).CostPoints;
}

// UpgradeStar records the state before and after the draw. If the upgrade fails, both are equal.
void SetStarState(UpgradeStarChange& state, const AthleteBasicInfo& basic) {
  state.set_power(basic.combatpower());
  state.set_powerlv(basic.powerlv());
  state.set_star(basic.star());
}

// Uses up other athletes, the partners, for a chance to raise the athlete's star. If the upgrade
// fails, the player is compensated for the partners' levels.
void UpgradeStar(Player& player, const AthleteUpgradeStarReq& request) {
  constexpr auto Event = Events::AthUpStarReq;
  auto athlete = FindAthlete(player, request.athleteid());
  // The set drops repeated ids, so that a partner named twice gives points and compensation once.
  const std::set<int> partners(request.consumeathlete().begin(), request.consumeathlete().end());
  if (!athlete || athlete->athletebasicinfo().star() >= GetTables().MaxStar || partners.empty()) {
    return player.Refuse(Event, NotPossible);
  }
  AthleteBasicInfo& basic = *athlete->mutable_athletebasicinfo();
  std::int64_t points = 0;
  Rewards compensation;
  // Only adds up points and compensation. Nothing is removed until all partners have passed, so a
  // refusal in the middle leaves the player's athletes as they were.
  for (const int id : partners) {
    const auto partner = FindAthlete(player, id);
    if (!partner || id == athlete->id() || IsAthleteBusy(player, id)) {
      return player.Refuse(Event, NotPossible);
    }
    points += GetPoints(*partner, basic.modelid());
    const net::AthleteLvCfg* level = FindLevel(partner->lv());
    const auto& species = GetTables().AnimalBasic.at(partner->athletebasicinfo().modelid());
    // Scaled by the star with which the species starts, not by the partner's present star. A level
    // without a row gives nothing.
    if (level) AddScaled(compensation, level->Compensation, species.InitStar);
  }
  AthleteUpgradeStarResp result;
  result.set_athleteid(athlete->id());
  // Has to be recorded before the star and the stats change below.
  SetStarState(*result.mutable_oldinfo(), basic);
  const int chance = roster::GetStarRate(points, GetRequiredPoints(basic));
  result.set_upgradestarres(player.GetWorld().random.Range(0, 100) < chance);
  if (result.upgradestarres()) {
    CountAction(player, TaskAction::star);
    basic.set_star(basic.star() + 1);
    UpdateStats(*athlete);
  } else {
    *result.mutable_compensation() = compensation;
  }
  SetStarState(*result.mutable_newinfo(), basic);

  // The partners are used up whether or not the upgrade succeeded.
  RemoveAthletes(player, std::vector<int>(partners.begin(), partners.end()));
  StoreAthlete(player, *athlete, Events::AthUpStarResp);
  // Empty after a success, because only the failed branch fills it.
  if (!result.compensation().empty()) ChangeBalances(player, result.compensation());
  player.Push(Events::AthUpStarResult, result);
}
const Route upgradeStar(Events::AthUpStarReq, &UpgradeStar);

void Rename(Player& player, const AthleteRenameReq& request) {
  // Both limits are allowed: lengths 4 and 12 pass, 3 and 13 are refused.
  constexpr int ShortestName = 4, LongestName = 12;
  const int length = core::StringKit::StrLength(request.athletename());
  auto athlete = FindAthlete(player, request.athleteid());
  if (!athlete || length < ShortestName || length > LongestName ||
      !net::NameCheck::IsPresentable(request.athletename())) {
    return player.Refuse(Events::AthRenameReq, NotPossible);
  }
  athlete->set_name(request.athletename());
  StoreAthlete(player, *athlete, Events::AthRenameResp);
}
const Route rename(Events::AthRenameReq, &Rename);

struct BadgeRules {
  std::map<int, int> odds;  // by rarity
  BOOST_DESCRIBE_CLASS(BadgeRules, (), (odds), (), ())
};

// Draws a badge that is not taken, with the odds of its rarity.
int DrawBadge(engine::Random& random, const std::vector<int>& taken) {
  const auto& odds = GetServerRules<BadgeRules, "badges.json">().odds;
  std::vector<int> badges, weights;
  for (const auto& [id, badge] : GetBadgeTables().BadgeCfg) {
    if (std::ranges::find(taken, id) != taken.end()) continue;
    badges.push_back(id);
    // Each badge gets the full odds of its rarity: three free badges with odds of 20 add 60 to the
    // total weight. A rarity without odds makes at() throw.
    weights.push_back(odds.at(badge.Rarity));
  }
  // 0 marks an empty place, here because no badge is left to draw.
  return badges.empty() ? 0 : badges[ChooseByWeight(random, weights)];
}

// Replaces the badges at the requested places and keeps the others. The price depends on how many
// badges are kept, so it is found before anything is drawn.
void RefreshBadges(Player& player, const BadgeRefreshReq& request) {
  constexpr auto Event = Events::AthBadgeRefresh;
  auto athlete = FindAthlete(player, request.athleteid());
  if (!athlete) return player.Refuse(Event, NotPossible);
  BadgeInfo& info = *athlete->mutable_badgeinfo();
  std::vector<int> badges(info.badge().begin(), info.badge().end());
  // Gives the list one entry per unlocked place. Places that had no entry yet become 0.
  badges.resize(info.unlockbadge());
  // Copied before the chosen places are cleared, so that a refresh cannot return a badge that it
  // replaces.
  std::vector<int> taken = badges;  // badges that must not be drawn
  const std::set<int> places(request.badgeindex().begin(), request.badgeindex().end());
  // The set is sorted, so checking its first and last place covers those between. It also drops
  // repeated places.
  if (places.empty() || *places.begin() < 0 || *places.rbegin() >= std::ssize(badges)) {
    return player.Refuse(Event, NotPossible);
  }
  // Cleared so that the count below leaves them out: with three badges, refreshing one of them is
  // charged as two kept.
  for (const int place : places) badges[place] = 0;
  const auto kept = std::ranges::count_if(badges, [](int id) { return id > 0; });
  const auto& costs = GetBadgeTables().BadgeRefreshCost;
  const auto* const price = engine::FindValue(costs, static_cast<int>(kept));
  if (!price) return player.Refuse(Event, NotPossible);
  Rewards cost;
  AddRewards(cost, price->RefreshCost);
  if (!Charge(player, cost)) return player.Refuse(Event, TooExpensive);
  for (const int place : places) {
    // emplace_back returns the new element, so each drawn badge also joins `taken` and cannot be
    // drawn again for the next place.
    badges[place] = taken.emplace_back(DrawBadge(player.GetWorld().random, taken));
  }
  info.mutable_badge()->Assign(badges.begin(), badges.end());
  StoreAthlete(player, *athlete, Events::AthBadgeRefreshResp);
}
const Route refreshBadges(Events::AthBadgeRefresh, &RefreshBadges);

// Whether the player owns the items, the skin fits the athlete's model, and no body part has two
// items.
bool CanWear(Player& player, const AthleteInfo& athlete, const AthleteWearClothesReq& request) {
  const auto& tables = GetTable<net::CosmeticsCfgBundle>("abCosmeticsCfg");
  std::set<int> parts;
  for (const int item : request.clothes()) {
    const auto* const fashion = engine::FindValue(tables.FashionCfg, item);
    // insert() reports false if an earlier item already uses the body part.
    if (!fashion || !parts.insert(fashion->PartId).second || GetBalance(player, item) <= 0) {
      return false;
    }
  }
  // 0 stands for no skin, which needs neither ownership nor a matching model.
  if (request.skinid() == 0) return true;
  const auto* const skin = engine::FindValue(tables.SkinCfg, request.skinid());
  return skin && skin->BelongModelId == athlete.athletebasicinfo().modelid() &&
         GetBalance(player, request.skinid()) > 0;
}

// The game shows the clothes without waiting for an answer, so the server answers only if it
// refuses them. Before such an answer, it pushes the clothes that the athlete really wears.
void WearClothes(Player& player, const AthleteWearClothesReq& request) {
  auto athlete = FindAthlete(player, request.athleteid());
  if (!athlete) return player.Refuse(Events::ClothesWear, NotPossible);
  if (!CanWear(player, *athlete, request)) {
    StoreAthlete(player, *athlete, Change);
    return player.Refuse(Events::ClothesWear, NotPossible);
  }
  // Compared before the fields are overwritten, so that sending the same clothes again does not
  // count for the task. The order matters: the same items in another order count as a change.
  const bool isChanged = athlete->skinid() != request.skinid() ||
                         !std::ranges::equal(athlete->clothes(), request.clothes());
  *athlete->mutable_clothes() = request.clothes();
  athlete->set_skinid(request.skinid());
  if (isChanged) CountAction(player, TaskAction::dress);
  StoreAthlete(player, *athlete);
}
const Route wearClothes(Events::ClothesWear, &WearClothes);

}  // namespace
}  // namespace racer::server
