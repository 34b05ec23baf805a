/*
 * Makes a new player look like one who has played for a while. It copies a scripted player into
 * the messages that the player holds, then adds balances, finishes the guides and marks rewards as
 * claimed. The copy has to come first, because the wardrobe is collected from the athletes that it
 * fills in. A separate function stores the consent to the terms.
 */
#include "app/sample_player.h"

#include <set>

#include "core/settings/player_prefs.h"
#include "progression/guide/guide_screens.h"
#include "server/arena/arena.h"
#include "server/battle/lineup.h"
#include "server/battle/race_state.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/player.h"
#include "server/player_data.h"
#include "server/progression/guides.h"
#include "server/progression/promotions.h"
#include "server/progression/tasks.h"
#include "server/scripted_players.h"

namespace racer::app {
namespace {

// Has to be the id of an existing scripted player, because MakeSamplePlayer dereferences the
// result of the lookup.
constexpr const char* Likeness = "200005";  // the scripted player to copy

// Takes the scripted player by value, because its user id is replaced before the messages are
// filled. The shared original keeps its own id.
void CopyScriptedPlayer(server::Player& player, server::ScriptedPlayer life) {
  using server::Events;
  life.userId = player.GetUserId();
  life.Fill(server::GetPush(player, Events::UserSync));
  life.Fill(server::GetPush(player, Events::AthSync));
  life.Fill(server::GetPush(player, Events::HubLayoutSync));
  life.Fill(server::GetPush(player, Events::PvPInfoSync));
  server::RaceState::Of(player).count = 60;  // no longer a beginner
  // The message needs at least one match entry already, because mutable_matchinfo(0) does not add
  // one.
  server::GetPush(player, Events::PvpMapScenesSync)
      .mutable_matchinfo(0)
      ->set_recommendpower(static_cast<int>(server::GetRecommendedPower(life.trophies)));
  // Uses the same athletes for defense and attack.
  server::ArenaState& arena = server::ArenaState::Of(player);
  arena.map = life.model->arenaMap;
  arena.defence = arena.attack = life.model->defence;
}

// Returns the skins and clothes of the athletes, which the player must own.
std::set<int> GetWardrobe(server::Player& player) {
  // A set, so that a skin shared by two athletes is given only once.
  std::set<int> items;
  for (const auto& athlete : server::GetPush(player, server::Events::AthSync).athleteinfo()) {
    // Adds the default skin as well, so that the player owns it even if the athlete wears another.
    items.insert({athlete.skinid(), server::GetDefaultSkin(athlete.athletebasicinfo().modelid())});
    items.insert(athlete.clothes().begin(), athlete.clothes().end());
  }
  return items;
}

// Collects everything in one Rewards object and applies it with a single change. Must run after
// CopyScriptedPlayer, or GetWardrobe would miss the copied athletes.
void AddBalances(server::Player& player, const server::ScriptedPlayer& life) {
  server::Rewards gifts;
  server::AddReward(gifts, static_cast<int>(core::ResType::Trophy), life.trophies);
  server::AddReward(gifts, static_cast<int>(core::ResType::ArenaScore), life.arenaScore);
  for (const auto& [item, count] : {std::pair(core::ResType::Coin, 48'250),
                                    {core::ResType::Milk, 3'180},
                                    {core::ResType::GreenGem, 640},
                                    {core::ResType::PlayerExp, 946},
                                    {core::ResType::BpExp, 1'224}}) {
    server::AddReward(gifts, static_cast<int>(item), count);
  }
  for (const int item : GetWardrobe(player)) server::AddReward(gifts, item, 1);
  server::ChangeBalances(player, gifts);
}

// Marks most rewards for past achievements as claimed.
void TakeRewards(server::Player& player) {
  auto& road = server::GetPush(player, server::Events::CareerRoadSync);
  // Leaves the last five permitted rewards unclaimed, so that there is still something to collect:
  // with 12 permitted, the index becomes 7.
  road.set_claimindex(road.allowclaimindex() - 5);
  auto& pass = server::GetPush(player, server::Events::BattlePassSync);
  for (int tier = 1; tier <= 7; ++tier)
    server::GetEntry(*pass.mutable_freeclaimstate(), tier).set_value(2);
  // The counts have to agree with each other: of three races, all ended in the top three and one
  // was won.
  for (const auto& [deed, count] : {std::pair(server::TaskAction::race, 3),
                                    {server::TaskAction::top3, 3},
                                    {server::TaskAction::win, 1},
                                    {server::TaskAction::levelup, 2},
                                    {server::TaskAction::game, 320}}) {
    server::CountAction(player, deed, count);
  }
}

}  // namespace

void MakeSamplePlayer(server::Player& player) {
  const server::ScriptedPlayer& life = *server::FindScriptedPlayer(Likeness);
  CopyScriptedPlayer(player, life);
  AddBalances(player, life);
  server::FinishGuides(player);
  server::SeePromotions(player);
  TakeRewards(player);
}

void AcceptTerms() {
  // Uses the key of the privacy dialog itself, so that both mean the same stored consent.
  core::CPlayerPrefs::SetBool(progression::PrivacyPolicyDialogCtx::AgreePrivacyPolicyKey, true);
}

}  // namespace racer::app
