#include "server/progression/battle_pass.h"

#include <algorithm>
#include <boost/json.hpp>

#include "economy/resources/reward_status.h"
#include "progression/battle_pass/battle_pass_cfg.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/route.h"
#include "server/table.h"
#include "server/world.h"

// The season pass. Its points are an item, which begins at 0 with each season.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using economy::RewardStatus;

namespace {

constexpr const char* Sync = "game.battlepass.sync";

const progression::BattlePassConfig* FindSeason(int sid) {
  const auto& seasons =
      GetTable<progression::BattlePassConfigBundle>("abBattlePassCfg").BattlePassCfg;
  const auto season =
      std::find_if(seasons.begin(), seasons.end(), [&](const auto& s) { return s.sid == sid; });
  return season == seasons.end() ? nullptr : &*season;
}

int GetNumber(const json::value& data, std::string_view name) {
  return data.at(name).to_number<int>();
}

// Steps that were reached can be claimed, those of the pass once it is bought.
void OpenSteps(json::value& states, const progression::BattlePassConfig& season, int points) {
  for (const auto& tier : season.BpLvCfg) {
    json::value& state = states.as_object()[std::to_string(tier.Id)];
    if (!state.is_null() && state.to_number<int>() == static_cast<int>(RewardStatus::Claimed)) {
      continue;
    }
    state = static_cast<int>(points >= tier.UnlockAllExp ? RewardStatus::CanClaim
                                                         : RewardStatus::Locked);
  }
}

// Steps count from 1; beyond the last one each further stretch counts as one more and brings a
// gift to who has bought the pass.
void SetLevel(json::object& pass, const progression::BattlePassConfig& season, int points,
              int claimedGifts) {
  const auto& tiers = season.BpLvCfg;
  const auto next = std::find_if(tiers.begin(), tiers.end(),
                                 [&](const auto& tier) { return points < tier.UnlockAllExp; });
  const int reached = static_cast<int>(next - tiers.begin());
  const int beyond = points - (reached > 0 ? tiers[reached - 1].UnlockAllExp : 0);
  const bool isAtEnd = next == tiers.end();
  const int gifts = isAtEnd ? std::min(beyond / season.ExtraRwd.Exp, season.ExtraRwd.MaxCnt) : 0;
  pass["bpLv"] = reached + gifts;
  pass["bpLvProg"] = isAtEnd ? beyond % season.ExtraRwd.Exp : beyond;
  pass["bpLvMaxProg"] = isAtEnd ? season.ExtraRwd.Exp : next->Exp;
  pass["extraCnt"] =
      pass.at("paidSeason").to_number<int>() >= season.sid ? gifts - claimedGifts : 0;
  pass["extraProg"] = isAtEnd ? beyond % season.ExtraRwd.Exp : 0;
  pass["extraMaxProg"] = season.ExtraRwd.Exp;
}

struct PassState {
  int gifts = 0;  // that he has claimed
  BOOST_DESCRIBE_CLASS(PassState, (), (gifts), (), ())
};
int& GetClaimedGifts(Player& player) { return GetState<PassState>(player, "pass").gifts; }

void Follow(Player& player) {
  const auto* const season = FindSeason(GetNumber(ReadPush(player, Sync), "sid"));
  if (!season) return;
  const int points = static_cast<int>(GetBalance(player, ResType::BpExp));
  ChangePush(player, Sync, [&](json::value& data) {
    data.as_object()["bpProg"] = points;
    SetLevel(data.as_object(), *season, points, GetClaimedGifts(player));
    OpenSteps(data.at("freeClaimState"), *season, points);
    if (GetNumber(data, "paidSeason") >= season->sid) {
      OpenSteps(data.at("payClaimState"), *season, points);
    }
  });
}
const BalanceStep follow(ResType::BpExp, &Follow);

// A new season begins for everybody who is there, and for others when they come.
void BeginSeason(Player& player) {
  json::value next = ReadBeginning(player, Sync);
  if (!player.ReadKept("pushes").contains(Sync)) player.GetKept("pushes")[Sync] = next;
  const json::value now = ReadPush(player, Sync);
  if (GetNumber(now, "sid") == GetNumber(next, "sid")) return;
  next.as_object()["paidSeason"] = now.at("paidSeason");
  player.GetKept("pushes")[Sync] = std::move(next);
  GetClaimedGifts(player) = 0;
  Rewards points;
  AddReward(points, ResType::BpExp, -GetBalance(player, ResType::BpExp));
  points.empty() ? Follow(player) : ChangeBalances(player, points);
}
const LoginStep arrive(-1, &BeginSeason);
const StartStep seasons(+[](World& world) { world.players.Every(5, &BeginSeason); });

// Nothing when there is nothing to claim.
Rewards TakeStep(Player& player, const progression::BattlePassConfig& season, int tierId,
                 bool isPaid) {
  Rewards rewards;
  const char* const track = isPaid ? "payClaimState" : "freeClaimState";
  const auto tier = std::find_if(season.BpLvCfg.begin(), season.BpLvCfg.end(),
                                 [&](const auto& t) { return t.Id == tierId; });
  const json::value pass = ReadPush(player, Sync);
  const json::value* state = pass.at(track).as_object().if_contains(std::to_string(tierId));
  if (tier == season.BpLvCfg.end() || !state ||
      state->to_number<int>() != static_cast<int>(RewardStatus::CanClaim)) {
    return rewards;
  }
  ChangePush(player, Sync, [&](json::value& data) {
    data.at(track).as_object()[std::to_string(tierId)] = static_cast<int>(RewardStatus::Claimed);
  });
  AddRewards(rewards, isPaid ? tier->PayRewards : tier->FreeRewards);
  return rewards;
}

Rewards TakeGifts(Player& player, const progression::BattlePassConfig& season) {
  Rewards rewards;
  const json::value pass = ReadPush(player, Sync);
  const int gifts = GetNumber(pass, "extraCnt");
  if (gifts <= 0 || GetNumber(pass, "paidSeason") < season.sid) return rewards;
  GetClaimedGifts(player) += gifts;
  ChangePush(player, Sync, [](json::value& data) { data.as_object()["extraCnt"] = 0; });
  AddRewards(rewards, season.ExtraRwd.Rewards, gifts);
  return rewards;
}

void Claim(Player& player, const BpRewardClaimReq& request) {
  const auto* const season = FindSeason(GetNumber(ReadPush(player, Sync), "sid"));
  PushBattlepassClaimMsg claimed;
  if (season && request.sid() == season->sid) {
    if (request.type() == Bp_REWARD_CLAIM_TYPE_EXTRA) {
      *claimed.mutable_changes() = TakeGifts(player, *season);
    } else if (request.type() == BP_REWARD_CLAIM_TYPE_NORMAL ||
               request.type() == BP_REWARD_CLAIM_TYPE_ADVANCE) {
      *claimed.mutable_changes() =
          TakeStep(player, *season, request.id(), request.type() == BP_REWARD_CLAIM_TYPE_ADVANCE);
    }
  }
  if (claimed.changes().empty()) return player.Refuse("battlepass.claim", NotPossible);
  ChangeBalances(player, claimed.changes());
  player.Push(Events::BattlePassClaimResp, claimed);
}
const Route claim(Events::BattlePassClaim, &Claim);
// Points have no price.
const Route buyPoints(
    Events::BattlePassBuyExp,
    +[](Player& player, const BpBuyExpReq&) { player.Refuse(" battlepass.bug.exp", NotPossible); });

}  // namespace

void ActivatePass(Player& player, int goodsId) {
  const auto* const season = FindSeason(GetNumber(ReadPush(player, Sync), "sid"));
  if (!season || season->GoodId != goodsId) return;
  ChangePush(player, Sync,
             [&](json::value& data) { data.as_object()["paidSeason"] = season->sid; });
  Follow(player);
}

}  // namespace racer::server
