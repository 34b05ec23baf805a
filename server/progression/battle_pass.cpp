#include "server/progression/battle_pass.h"

#include <algorithm>
#include <boost/json/object.hpp>

#include "economy/resources/reward_status.h"
#include "engine/base/find_value.h"
#include "progression/battle_pass/battle_pass_cfg.h"
#include "proto/message_json.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/mail/mails.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/table.h"
#include "server/world.h"

// The season pass. Its points are an item whose balance starts at 0 in each season.
namespace racer::server {

using namespace server_api_params;
using core::RewardData;
using economy::RewardStatus;

namespace {

const progression::BattlePassConfig* FindSeason(int sid) {
  const auto& seasons =
      GetTable<progression::BattlePassConfigBundle>("abBattlePassCfg").BattlePassCfg;
  const auto season = std::ranges::find_if(seasons, [&](const auto& s) { return s.sid == sid; });
  return season == seasons.end() ? nullptr : &*season;
}

BattlePassSync& GetPass(Player& player) { return GetPush(player, Events::BattlePassSync); }

// Makes the steps claimable that these points have reached.
void OpenSteps(google::protobuf::RepeatedPtrField<Int32Entry>& steps,
               const progression::BattlePassConfig& season, int points) {
  for (const auto& tier : season.BpLvCfg) {
    Int32Entry& step = GetEntry(steps, tier.Id);
    if (step.value() == static_cast<int>(RewardStatus::Claimed)) continue;
    step.set_value(static_cast<int>(points >= tier.UnlockAllExp ? RewardStatus::CanClaim
                                                                : RewardStatus::Locked));
  }
}

// Sets the level that the points have reached. Levels start at 1. After the last step, every
// `ExtraRwd.Exp` points bring another level, up to a maximum, and a gift if the player has bought
// the pass.
void SetLevel(BattlePassSync& pass, const progression::BattlePassConfig& season, int claimedGifts) {
  const auto& tiers = season.BpLvCfg;
  const auto next = std::ranges::find_if(
      tiers, [&](const auto& tier) { return pass.bpprog() < tier.UnlockAllExp; });
  const int reached = static_cast<int>(next - tiers.begin());
  const int beyond = pass.bpprog() - (reached > 0 ? tiers[reached - 1].UnlockAllExp : 0);
  const bool isAtEnd = next == tiers.end();
  const int gifts = isAtEnd ? std::min(beyond / season.ExtraRwd.Exp, season.ExtraRwd.MaxCnt) : 0;
  pass.set_bplv(reached + gifts);
  pass.set_bplvprog(isAtEnd ? beyond % season.ExtraRwd.Exp : beyond);
  pass.set_bplvmaxprog(isAtEnd ? season.ExtraRwd.Exp : next->Exp);
  pass.set_extracnt(pass.paidseason() >= season.sid ? gifts - claimedGifts : 0);
  pass.set_extraprog(isAtEnd ? beyond % season.ExtraRwd.Exp : 0);
  pass.set_extramaxprog(season.ExtraRwd.Exp);
}

struct PassState {
  struct Season {
    std::string pass;  // as JSON
    int gifts = 0;
    BOOST_DESCRIBE_CLASS(Season, (), (pass, gifts), (), ())
  };
  int gifts = 0;                  // claimed so far
  std::map<int, Season> seasons;  // all but the current one
  BOOST_DESCRIBE_CLASS(PassState, (), (gifts, seasons), (), ())
};
int& GetClaimedGifts(Player& player) { return GetState<PassState>(player, "pass").gifts; }

void Follow(Player& player) {
  BattlePassSync& pass = GetPass(player);
  const auto* const season = FindSeason(pass.sid());
  if (!season) return player.Push(Events::BattlePassSync, pass);
  pass.set_bpprog(static_cast<int>(GetBalance(player, ResType::BpExp)));
  SetLevel(pass, *season, GetClaimedGifts(player));
  OpenSteps(*pass.mutable_freeclaimstate(), *season, pass.bpprog());
  if (pass.paidseason() >= season->sid)
    OpenSteps(*pass.mutable_payclaimstate(), *season, pass.bpprog());
  player.Push(Events::BattlePassSync, pass);
}
const BalanceStep follow(ResType::BpExp, &Follow);

// At the end of a season, mails the rewards that the player has reached but not claimed. Players
// who have not unlocked the pass get none, although everybody has reached its first step.
void SendUnclaimed(Player& player) {
  BattlePassSync& pass = GetPass(player);
  const auto* const season = FindSeason(pass.sid());
  if (!season) return;
  if (pass.paidseason() < season->sid && !IsModuleOpen(player, net::ModuleType::BattlePass)) return;
  Rewards rewards;
  const auto takeStep = [&](auto& steps, int tierId, const auto& ofStep) {
    const Int32Entry* const step = FindEntry(steps, tierId);
    if (!step || step->value() != static_cast<int>(RewardStatus::CanClaim)) return;
    GetEntry(steps, tierId).set_value(static_cast<int>(RewardStatus::Claimed));
    AddRewards(rewards, ofStep);
  };
  for (const auto& tier : season->BpLvCfg) {
    takeStep(*pass.mutable_freeclaimstate(), tier.Id, tier.FreeRewards);
    takeStep(*pass.mutable_payclaimstate(), tier.Id, tier.PayRewards);
  }
  AddRewards(rewards, season->ExtraRwd.Rewards, pass.extracnt());
  GetClaimedGifts(player) += pass.extracnt();
  if (rewards.empty()) return;
  boost::json::object letter = GetServerData<"mails.json", "seasonPass">().as_object();
  // If the machine's clock is late, the mail must not have expired once the clock is right again.
  const std::int64_t early = std::max<std::int64_t>(season->endTime - Timers::Now(), 0);
  letter["days"] = letter.at("days").as_int64() + early / Day;
  SendMail(player, letter, rewards);
}

struct ReopenedSteps {
  bool isDone = false;
  BOOST_DESCRIBE_CLASS(ReopenedSteps, (), (isDone), (), ())
};

// Passes once had skins without their athletes. Lets players who have claimed such a step claim it
// again, once.
void ReopenSteps(Player& player) {
  if (ReadState<ReopenedSteps>(player, "reopenedPassSteps").isDone) return;
  GetState<ReopenedSteps>(player, "reopenedPassSteps").isDone = true;
  const auto* const season = FindSeason(GetPass(player).sid());
  if (!season) return;
  for (Int32Entry& step : *GetPass(player).mutable_payclaimstate()) {
    const auto tier = std::ranges::find(season->BpLvCfg, step.key(), &progression::TierRewards::Id);
    const bool hasAthlete =
        tier != season->BpLvCfg.end() &&
        std::ranges::count(tier->PayRewards, core::ResMainType::Animal, &RewardData::GetMainType);
    if (hasAthlete && step.value() == static_cast<int>(RewardStatus::Claimed))
      step.set_value(static_cast<int>(RewardStatus::CanClaim));
  }
}

// Moves the player to the new season if one has begun. After the last one in the table, there is
// none, with the number 0. If the machine's clock was only wrong for a while, the former pass
// continues. Runs regularly for connected players, and at each login.
void BeginSeason(Player& player) {
  StoreInitialState(player, Events::BattlePassSync);
  ReopenSteps(player);
  BattlePassSync& pass = GetPass(player);
  BattlePassSync next = GetInitialPush(Events::BattlePassSync);
  if (!FindSeason(next.sid())) next.set_sid(0);
  if (pass.sid() == next.sid()) return;
  SendUnclaimed(player);
  PassState& state = GetState<PassState>(player, "pass");
  state.seasons[pass.sid()] = {ToJson(pass), state.gifts};
  const PassState::Season known = engine::GetValue(state.seasons, next.sid());
  state.gifts = known.gifts;
  if (!known.pass.empty()) {
    next.Clear();
    FromStoredJson(known.pass, next);
  }
  next.set_paidseason(pass.paidseason());
  pass = next;
  Rewards points;
  AddReward(points, ResType::BpExp, pass.bpprog() - GetBalance(player, ResType::BpExp));
  points.empty() ? Follow(player) : ChangeBalances(player, points);
}
const LoginStep arrive(-1, &BeginSeason);
const StartStep seasons(+[](World& world) { world.players.Every(5, &BeginSeason); });

// Claims a step and returns its rewards, or nothing if the step cannot be claimed.
Rewards TakeStep(Player& player, const progression::BattlePassConfig& season, int tierId,
                 bool isPaid) {
  Rewards rewards;
  BattlePassSync& pass = GetPass(player);
  auto& steps = isPaid ? *pass.mutable_payclaimstate() : *pass.mutable_freeclaimstate();
  const auto tier =
      std::ranges::find_if(season.BpLvCfg, [&](const auto& t) { return t.Id == tierId; });
  const Int32Entry* const step = FindEntry(steps, tierId);
  if (tier == season.BpLvCfg.end() || !step ||
      step->value() != static_cast<int>(RewardStatus::CanClaim))
    return rewards;
  GetEntry(steps, tierId).set_value(static_cast<int>(RewardStatus::Claimed));
  player.Push(Events::BattlePassSync, pass);
  AddRewards(rewards, isPaid ? tier->PayRewards : tier->FreeRewards);
  return rewards;
}

Rewards TakeGifts(Player& player, const progression::BattlePassConfig& season) {
  Rewards rewards;
  BattlePassSync& pass = GetPass(player);
  const int gifts = pass.extracnt();
  if (gifts <= 0 || pass.paidseason() < season.sid) return rewards;
  GetClaimedGifts(player) += gifts;
  pass.set_extracnt(0);
  player.Push(Events::BattlePassSync, pass);
  AddRewards(rewards, season.ExtraRwd.Rewards, gifts);
  return rewards;
}

void Claim(Player& player, const BpRewardClaimReq& request) {
  const auto* const season = FindSeason(GetPass(player).sid());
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
  if (claimed.changes().empty()) return player.Refuse(Events::BattlePassClaim, NotPossible);
  *claimed.mutable_changes() = Give(player, claimed.changes());
  player.Push(Events::BattlePassClaimResp, claimed);
}
const Route claim(Events::BattlePassClaim, &Claim);
// Points are not for sale.
const Route buyPoints(
    Events::BattlePassBuyExp, +[](Player& player, const BpBuyExpReq&) {
      player.Refuse(Events::BattlePassBuyExp, NotPossible);
    });

}  // namespace

void ActivatePass(Player& player, int goodsId) {
  BattlePassSync& pass = GetPass(player);
  const auto* const season = FindSeason(pass.sid());
  if (!season || season->GoodId != goodsId) return;
  pass.set_paidseason(season->sid);
  Follow(player);
}

}  // namespace racer::server
