#include "server/battle/match_requests.h"

#include <algorithm>
#include <boost/json.hpp>

#include "engine/base/find_value.h"
#include "proto/match.pb.h"
#include "server/battle/battles.h"
#include "server/battle/lineup.h"
#include "server/battle/race_rules.h"
#include "server/battle/race_state.h"
#include "server/chance.h"
#include "server/items.h"
#include "server/numbered_pushes.h"
#include "server/player_data.h"
#include "server/progression/guides.h"
#include "server/route.h"
#include "server/world.h"

// Handles the players' requests for a race.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using net::CompetitionType;

namespace {

// Returns the lowest power of the rivals in the next trophy race. It is lower for beginners.
float GetLowestRivalPower(Player& player) {
  constexpr int FirstRaces = 5;
  constexpr float ForBeginners = 0.6f;
  const float power = GetRecommendedPower(GetBalance(player, ResType::Trophy));
  return RaceState::Of(player).count < FirstRaces ? power * ForBeginners : power;
}

// Returns the approximate power of the rivals after a race against rivals of the power `last`. Wins
// raise it, but not above the power of the player's athlete `own`, so that each training helps.
// Only defeats lower it, regardless of `own`, because it must not pay to race with a weak athlete.
float ChooseRivalPower(Player& player, float last, const Entrant& own, bool hasWon) {
  constexpr float AfterWin = 1.25f, AfterDefeat = 0.9f;
  const float ownPower = static_cast<float>(own.athlete.athletebasicinfo().combatpower()) / 100;
  const float next = hasWon ? std::clamp(ownPower, last, last * AfterWin) : last * AfterDefeat;
  return std::max(next, GetLowestRivalPower(player));
}

void StartPvp(Player& player, const PvpSingleMatchReq& request) {
  auto paid = PayForRace(player, request.selectitems());
  if (!paid) return player.Refuse(Events::PvPMatch, NotPossible);
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  Entrant own = MakePlayerEntrant(player, request.athleteids_size() ? request.athleteids(0) : 0);
  own.selectItems.assign(request.selectitems().begin(), request.selectitems().end());
  RoomPlan plan;
  plan.type = CompetitionType::SinglePvp;
  plan.roomRule = MakeRoomRule(plan.type);
  const ScenesMapMatch& offer = GetPush(player, Events::PvpMapScenesSync).matchinfo(0);
  plan.mapId = offer.mapid();
  plan.paid.assign(paid->begin(), paid->end());
  FillField(plan, std::move(own), trophies, static_cast<float>(offer.recommendpower()));
  player.GetWorld().battles->Match(player, std::move(plan));
}

void StartNovice(Player& player) {
  const RaceRules::FirstRace& rules = RaceRules::Get().firstRace;
  RoomPlan plan;
  plan.type = CompetitionType::Novice;
  plan.roomRule = MakeRoomRule(plan.type);
  plan.mapId = rules.mapId;
  FillField(plan, MakePlayerEntrant(player, 0), 0, rules.rivalPower);
  // Restarts the guide of the first race if the player has never finished that race.
  if (!RaceState::Of(player).firstRace)
    ForgetGuide(player, net::GuidePipelineType::FirstTimeOperate);
  player.GetWorld().battles->Match(player, std::move(plan));
}

const Route pvp(Events::PvPMatch, &StartPvp);
const Route cancel(
    Events::PvPMatchCancel, +[](Player& player, const PvpSingleMatchReq&) {
      player.GetWorld().battles->CancelMatch(player);
    });
const Route novice(Events::NoviceMatch, &StartNovice);
// Reports on the progress of a race, which need no answer.
const Route reports[] = {{Events::ReportSendMatchingStart, +[](Player&) {}},
                         {Events::ReportReceiveMatchingResult, +[](Player&) {}},
                         {Events::ReportConnectBattle, +[](Player&) {}},
                         {Events::ReportReceiveBattleInit, +[](Player&) {}},
                         {Events::ReportBattleOpenCloud, +[](Player&) {}},
                         {Events::ReportBattleFinish, +[](Player&) {}},
                         {Events::ReportBattleResult, +[](Player&) {}},
                         {Events::ReportBattleContinue, +[](Player&) {}},
                         {Events::ReportBattleQuite, +[](Player&) {}}};

const Route hasResult(
    Events::ReportBattleReceiveResult,
    +[](Player& player) { NumberedPushes(player).DropTopic(Topic_Gameplay); });

const LoginStep restore(
    100, +[](Player& player) { player.GetWorld().battles->Restore(player); });

}  // namespace

void FillField(RoomPlan& plan, Entrant own, std::int64_t trophies, float power,
               const std::set<std::string>& rivals) {
  engine::Random random;
  plan.entrants = ChooseRivals(7, trophies, power, random, rivals, &own);
  plan.entrants.insert(plan.entrants.begin() + std::min<std::size_t>(3, plan.entrants.size()),
                       std::move(own));
}

// The golden whistle is the only item that players can bring.
std::optional<Rewards> PayForRace(Player& player, const Rewards& selectItems, Rewards costs) {
  if (selectItems.size() > 1) return std::nullopt;
  for (const Reward& item : selectItems) {
    if (item.itemid() != ItemId(ResType::ItemGoldWhistle) || item.itemcnt() <= 0)
      return std::nullopt;
    *costs.Add() = item;
  }
  return Charge(player, costs) ? std::optional(std::move(costs)) : std::nullopt;
}

std::string MakeRoomRule(CompetitionType type, const std::vector<int>& medals) {
  const BattleRules& rules = BattleRules::Get();
  json::array conditions, views;
  if (const auto* const mode = engine::FindValue(rules.mode, static_cast<int>(type))) {
    for (const race::RunViewType view : mode->RunViews) {
      views.emplace_back(boost::describe::enum_to_string(view, ""));
    }
    for (const SettlementRule& rule : mode->SettlementCond) {
      const int value = rule.ofTier && !medals.empty() ? medals.at(*rule.ofTier - 1) : rule.Val;
      conditions.push_back({{"Key", rule.Key}, {"Expr", rule.Expr}, {"Val", value}});
    }
  }
  return json::serialize(
      json::object{{"RunViews", std::move(views)}, {"SettlementCond", std::move(conditions)}});
}

namespace {

// Chooses an unlocked track, but never the same track twice in a row. The most recently unlocked
// tracks are twice as likely.
int ChooseTrack(std::int64_t trophies, int lastMapId, engine::Random& random) {
  std::vector<RaceRules::Track> open = RaceRules::Get().ticket.maps;
  std::erase_if(
      open, [&](const auto& track) { return track.trophy > trophies || track.mapId == lastMapId; });
  std::vector<int> weights;
  for (const auto& track : open) weights.push_back(track.trophy == open.back().trophy ? 2 : 1);
  return open[ChooseByWeight(random, weights)].mapId;
}

}  // namespace

void OfferNextRace(Player& player, const RoomPlan& last, bool hasWon) {
  // Tracks stay open even if the player loses trophies.
  const int trophies = GetPush(player, Events::PvPInfoSync).seasonmaxtrophy();
  engine::Random random;
  PvpMapScenesResp& offers = GetPush(player, Events::PvpMapScenesSync);
  ScenesMapMatch& offer = *offers.mutable_matchinfo(0);
  const int next = ChooseTrack(trophies, offer.mapid(), random);
  offer.set_mapid(next);
  offer.set_scenesid(RaceTables::Get().GetMap(next).ScenesId);
  offer.set_titlekey(fmt::format("map_name_{}", next));
  offer.set_matchtoken(std::to_string(random.Range(1, 1 << 30)));
  const Entrant& own = *std::ranges::find(last.entrants, true, &Entrant::hasPlayer);
  offer.set_recommendpower(static_cast<int>(
      ChooseRivalPower(player, static_cast<float>(offer.recommendpower()), own, hasWon)));
  player.Push(Events::PvpMapScenesSync, offers);
}

}  // namespace racer::server
