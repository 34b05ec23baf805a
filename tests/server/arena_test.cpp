/*
 * Checks the arena through the requests that clients send, the events they get back, and the
 * balances and states of the players. Most tests call JoinArena, let MakeRequest take the first
 * rival of the latest list, and let Race send the request and step the battles by hand until they
 * are over. Events pile up in a client until TakeEvents, so a test calls it before a step whose
 * own event it wants to see. The lineup in the fixture is shared by all clients of a test, and
 * each JoinArena replaces it.
 */
#include "server/arena/arena.h"

#include <boost/json.hpp>

#include "app/sample_player.h"
#include "proto/message.pb.h"
#include "proto/pvp.pb.h"
#include "server/arena/arena_rivals.h"
#include "server/athletes.h"
#include "server/battle/battles.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int Cat = 202, Pig = 1302, Fox = 2102, GoldWhistle = 10122, Gem = 901, Experience = 501;

class ArenaServerTest : public test::ServerTest {
 protected:
  ArenaServerTest() { world->baseUrl = "http://server"; }

  // Joins with three athletes, the level that unlocks the arena, and a first list of rivals.
  test::ServerClient& JoinArena(const std::string& device = "device", int score = 300) {
    // The athletes, the level and the score must be there before the list is asked for.
    test::ServerClient& client = Enter(device);
    athletes = {AddAthlete(client.player, Cat), AddAthlete(client.player, Pig),
                AddAthlete(client.player, Fox)};
    Set(client.player, Experience, 541);
    Set(client.player, ResType::ArenaScore, score);
    client.Send("arena.refresh.list");
    return client;
  }
  test::ServerClient& Enter(const std::string& device) {
    test::ServerClient& client = Join(device);
    client.session.Begin();
    return client;
  }
  // Works out the difference to the wanted count: with 5 tickets, a count of 8 adds 3 and a count
  // of 2 takes 3 away. It goes through ChangeBalances, so the client can learn of the change by an
  // event.
  static void Set(Player& player, ItemId item, std::int64_t count) {
    Rewards change;
    AddReward(change, item, count - GetBalance(player, item));
    if (!change.empty()) ChangeBalances(player, change);
  }
  // Saves the shared lineup as layout type 2, for whichever client is given.
  void Defend(test::ServerClient& client) {
    ArenaSaveLayoutReq request;
    request.mutable_athleteids()->Assign(athletes.begin(), athletes.end());
    request.set_layouttype(2);
    client.Send("arena.save.layout", request);
  }
  // Needs a list with at least one rival among the client's events. Tests that race a certain
  // player replace the user id afterwards.
  ArenaBattleStartReq MakeRequest(test::ServerClient& client) {
    ArenaBattleStartReq request;
    request.mutable_athleteids()->Assign(athletes.begin(), athletes.end());
    request.set_userid(client.Get<ArenaMatchListSync>("game.arena.match.list.sync")
                           .matchteamlist(0)
                           .userinfo()
                           .userid());
    return request;
  }
  // The race runs although no client connects to the room.
  ArenaFinishResp Race(test::ServerClient& client, const ArenaBattleStartReq& request) {
    // Drops older events, so the result read below can only come from this race.
    client.TakeEvents();
    client.Send("arena.battle.start", request);
    // A fixed number of steps that must be enough for a whole race; further steps after its end do
    // no harm to the result.
    for (int frame = 0; frame < 5000; ++frame) world->battles->Advance();
    return client.Get<ArenaFinishResp>("game.arena.finish");
  }

  // Ids of the athletes that Defend, MakeRequest and the tests use. They come from the player who
  // joined last, so a test that saves a defense for an earlier player relies on new players
  // getting equal ids.
  std::vector<int> athletes;
};

TEST_F(ArenaServerTest, RaceCostsTicketAndChangesBothScores) {
  test::ServerClient& client = JoinArena();
  const ArenaBattleStartReq request = MakeRequest(client);
  Player& rival = *world->players.Find(request.userid());
  // Read before the race, which changes it.
  const std::int64_t rivalScore = GetBalance(rival, ResType::ArenaScore);
  // Rivals are offered near the player's own score: 290 to 370 for a score of 300.
  EXPECT_NEAR(static_cast<double>(rivalScore), 330, 40);
  const ArenaFinishResp result = Race(client, request);

  // A new player has 5 tickets, and the race costs one.
  EXPECT_EQ(client.Get<ArenaTicketChange>("game.arena.ticket.change").ticketinfo().ticketleftcnt(),
            4);
  EXPECT_EQ(result.beforescore(), 300);
  EXPECT_EQ(result.afterscore(), 300 + result.scorechange());
  EXPECT_EQ(result.scorechange() > 0, result.winstate() == 1);
  // Two teams of three athletes.
  EXPECT_EQ(result.pvpfinish().allrankresult_size(), 6);
  // The result lists where the score comes from, and the parts must add up to the whole change.
  std::int64_t explained = 0;
  for (const FinishRwdSource& source : result.pvpfinish().finishrwdsource()) {
    if (source.rwdinfo().itemid() == ItemId(ResType::ArenaScore))
      explained += source.rwdinfo().itemcnt();
  }
  EXPECT_EQ(explained, result.scorechange());
  // The rival's score moves the other way, by fixed amounts: 6 less after the player's victory, 4
  // more after a defeat.
  EXPECT_EQ(GetBalance(rival, ResType::ArenaScore), rivalScore + (result.winstate() == 1 ? -6 : 4));

  const auto sync = client.Get<ArenaSync>("game.arena.sync");
  EXPECT_EQ(sync.score(), result.afterscore());
  // The test saves no layout itself, yet one must exist under key 1, with a power already worked
  // out.
  ASSERT_EQ(sync.arenalayoutmap_size(), 1);
  EXPECT_EQ(sync.arenalayoutmap(0).key(), 1);
  EXPECT_GT(sync.arenalayoutmap(0).value().layoutpower(), 0);
  const auto report = client.Get<BattleLogInfo>("game.arena.battle.log.change");
  // Type 1 reports the player's own attack; attacks on the player's defense have type 2.
  EXPECT_EQ(report.logtype(), 1);
  EXPECT_GT(report.defteaminfo().teampower(), 0);
}

// The fastest and the two slowest athletes defend.
TEST_F(ArenaServerTest, TasksCountVictoryWithoutFirstPlace) {
  test::ServerClient& defender = JoinArena("defender");
  Defend(defender);
  // Changes the stats in the stored push itself, so the race meets one defender far ahead and two
  // far behind. The attackers should then take the places between, and win as a team without the
  // first place.
  for (AthleteInfo& athlete : *GetPush(defender.player, Events::AthSync).mutable_athleteinfo()) {
    for (auto& stat : *athlete.mutable_athletebasicinfo()->mutable_statscurrmap())
      stat.set_value(athlete.id() == athletes[0] ? 500'000 : 100);
  }
  test::ServerClient& client = JoinArena("attacker");
  // A race is only allowed against an offered rival, so the defender is put into the offers
  // directly. The list event still names the earlier rivals, hence the new user id in the request
  // below.
  GetArena(client.player).rivals = {defender.player.GetUserId()};
  ArenaBattleStartReq request = MakeRequest(client);
  request.set_userid(defender.player.GetUserId());
  EXPECT_EQ(Race(client, request).winstate(), 1);
  EXPECT_EQ(ReadState<NumbersById>(client.player, "deeds").at("win"), 1);
}

TEST_F(ArenaServerTest, RivalsChangeDailyForOnlinePlayers) {
  test::ServerClient& client = JoinArena();
  // More refreshes than a day allows; the count must stop at 0 and not go below.
  for (int i = 0; i < 20; ++i) client.Send("arena.refresh.list");
  EXPECT_EQ(client.Get<ArenaMatchListSync>("game.arena.match.list.sync").refreshleftcnt(), 0);
  client.TakeEvents();
  // No request follows, so the new list must reach the player by itself.
  Advance(Day);
  const auto next = client.Get<ArenaMatchListSync>("game.arena.match.list.sync");
  EXPECT_EQ(next.refreshleftcnt(), next.refreshtotalcnt());
}

// Each race moves the defense to another map. The defender also changes the lineup, and finally
// deletes the account.
TEST_F(ArenaServerTest, OtherAttackersLearnChangesOfDefense) {
  test::ServerClient& defender = JoinArena("defender");
  Defend(defender);
  test::ServerClient &other = JoinArena("other"), &attacker = JoinArena("attacker");
  ArenaBattleStartReq request = MakeRequest(attacker);
  request.set_userid(defender.player.GetUserId());
  // Both players get the same single rival, so a change of the defense concerns the other player
  // as well as the attacker.
  for (test::ServerClient* client : {&other, &attacker})
    GetArena(client->player).rivals = {request.userid()};
  // From here on, a list can reach the other player only because of someone else's action.
  other.TakeEvents();
  Race(attacker, request);
  const auto offers = other.Get<ArenaMatchListSync>("game.arena.match.list.sync");
  ASSERT_EQ(offers.matchteamlist_size(), 1);
  EXPECT_EQ(offers.matchteamlist(0).matchmapid(), GetArenaMap(defender.player));

  // Reversing puts a different athlete first, which shows below whether the new lineup arrived.
  std::ranges::reverse(athletes);
  Defend(defender);
  const auto changed = other.Get<ArenaMatchListSync>("game.arena.match.list.sync");
  EXPECT_EQ(changed.matchteamlist(0).athletelist(0).id(), athletes[0]);

  world->players.Delete(defender.player.GetToken());
  const auto left = other.Get<ArenaMatchListSync>("game.arena.match.list.sync");
  // The list arrives even though it is empty, so the deleted player is no longer on offer.
  EXPECT_EQ(left.matchteamlist_size(), 0);
}

TEST_F(ArenaServerTest, RaceCountsAlthoughRivalDeletesAccount) {
  test::ServerClient& defender = JoinArena("defender");
  Defend(defender);
  test::ServerClient& attacker = JoinArena("attacker");
  ArenaBattleStartReq request = MakeRequest(attacker);
  request.set_userid(defender.player.GetUserId());
  GetArena(attacker.player).rivals = {request.userid()};
  // Sends the request without Race, because the account must vanish between the start and the
  // finish.
  attacker.Send("arena.battle.start", request);
  world->players.Delete(defender.player.GetToken());
  for (int frame = 0; frame < 5000; ++frame) world->battles->Advance();
  // A victory and a defeat both change the score, so 0 would mean that the race did not count.
  EXPECT_NE(attacker.Get<ArenaFinishResp>("game.arena.finish").scorechange(), 0);
}

TEST_F(ArenaServerTest, RivalsHaveDifferentAthletes) {
  test::ServerClient& client = JoinArena();
  for (int list = 0; list < 10; ++list) {
    // Hides the fixture's lineup and starts empty for each list, so athletes may come again in a
    // later list but not within one.
    std::set<int> athletes;
    const auto rivals = client.Get<ArenaMatchListSync>("game.arena.match.list.sync");
    for (const ArenaMatchTeam& team : rivals.matchteamlist()) {
      // The insertion reports false for an id that is already there. Only the first athlete of
      // each team is compared.
      EXPECT_TRUE(athletes.insert(team.athletelist(0).id()).second) << team.userinfo().nickname();
    }
    // Makes the next list directly, because refresh requests are limited per day.
    OfferRivals(client.player);
  }
}

TEST_F(ArenaServerTest, FirstWinStartsStreak) {
  test::ServerClient& client = Enter("device");
  app::MakeSamplePlayer(client.player);  // as strong as the rivals
  client.Send("arena.refresh.list");
  // JoinArena is not used here, so the lineup that MakeRequest reads must be set by hand.
  athletes = ArenaState::Of(client.player).attack;
  ArenaFinishResp result;
  // The empty result has win state 0, which starts the loop; it then races until the first
  // victory, with 30 tickets instead of the usual 5.
  for (Set(client.player, ResType::ArenaTicket, 30); result.winstate() == 0;) {
    // Ends the test when the tickets run out, since a refused race would bring no result.
    ASSERT_GT(GetBalance(client.player, ResType::ArenaTicket), 0);
    result = Race(client, MakeRequest(client));
    // Holds in both cases: a defeat leaves the streak at 0, and the first victory makes it 1.
    EXPECT_EQ(result.streakwincnt(), result.winstate());
  }
}

TEST_F(ArenaServerTest, InvalidRaceRequestsCostNothing) {
  test::ServerClient& client = JoinArena();
  const ArenaBattleStartReq fair = MakeRequest(client);
  // Each case changes a fresh copy of a request that would be accepted, so its one change is the
  // only reason for a refusal.
  const struct {
    const char* fault;
    void (*change)(ArenaBattleStartReq&);
  } cases[] = {
      {"not an offered rival", [](auto& request) { request.set_userid("200058"); }},
      {"the player as rival", [](auto& request) { request.set_userid("10000001"); }},
      {"one athlete twice", [](auto& r) { r.set_athleteids(1, r.athleteids(0)); }},
      {"an athlete of another player", [](auto& request) { request.set_athleteids(1, 58003); }},
      {"too few athletes", [](auto& request) { request.mutable_athleteids()->RemoveLast(); }},
      {"a negative count of an item",
       [](auto& request) {
         // A negative count, if it were simply subtracted, would give the player tickets.
         request.add_selectitems()->set_itemid(ItemId(ResType::ArenaTicket));
         request.mutable_selectitems(0)->set_itemcnt(-1);
       }},
      {"an item that the player lacks", [](auto& request) {
         request.add_selectitems()->set_itemid(GoldWhistle);
         request.mutable_selectitems(0)->set_itemcnt(99);
       }}};
  for (const auto& [fault, change] : cases) {
    ArenaBattleStartReq request = fair;
    change(request);
    client.TakeEvents();
    client.Send("arena.battle.start", request);
    EXPECT_NE(client.GetRefusal("arena.battle.start"), 0) << fault;
    // All cases share one player, so a ticket lost in any of them would show from there on.
    EXPECT_EQ(GetBalance(client.player, ResType::ArenaTicket), 5) << fault;
  }
  // Sends the unchanged request, so a refusal can only come from the state of the player.
  const auto isRefused = [&] {
    client.TakeEvents();
    client.Send("arena.battle.start", fair);
    return client.GetRefusal("arena.battle.start") != 0;
  };
  Set(client.player, Experience, 540);
  EXPECT_TRUE(isRefused());  // one point below the level that unlocks the arena
  // Restores the level, so that the missing ticket is the only reason for the second refusal.
  Set(client.player, Experience, 541);
  Set(client.player, ResType::ArenaTicket, 0);
  EXPECT_TRUE(isRefused());
}

TEST_F(ArenaServerTest, TicketsRegenerateAndCanBeBought) {
  test::ServerClient& client = JoinArena();
  Race(client, MakeRequest(client));
  // Sends a request and reads the ticket count that comes with its answer.
  const auto read = [&](const char* event) {
    client.TakeEvents();
    client.Send(event);
    return client.Get<ArenaTicketChange>("game.arena.ticket.change").ticketinfo();
  };
  Set(client.player, ResType::ArenaTicket, 2);
  // A ticket returns every 7200 seconds. One and a half periods give one, from 2 to 3, and the
  // half that is left must not be lost: the next half period completes it and gives the fourth.
  Advance(7200 * 1.5);
  EXPECT_EQ(read("arena.pull.battle.log").ticketleftcnt(), 3);
  Advance(7200 * 0.5);
  EXPECT_EQ(read("arena.pull.battle.log").ticketleftcnt(), 4);
  // Nine periods would give nine tickets, but restoring stops at 5.
  Advance(7200 * 9);
  EXPECT_EQ(read("arena.pull.battle.log").ticketleftcnt(), 5);
  client.TakeEvents();
  Set(client.player, ResType::ArenaTicket, 8);  // more than are restored over time
  EXPECT_EQ(client.Get<ArenaTicketChange>("game.arena.ticket.change").ticketinfo().ticketleftcnt(),
            8);
}

TEST_F(ArenaServerTest, SeasonEndRewardsThoseWhoRaced) {
  test::ServerClient& client = JoinArena("racer");
  JoinArena("idler");
  // Score and season are kept now, because the end of the season changes both.
  const int score = Race(client, MakeRequest(client)).afterscore();
  const int season = client.Get<ArenaSync>("game.arena.sync").periodid();
  client.TakeEvents();
  // A season lasts 14 days, so this leads into the next one from any moment of the current one.
  Advance(14 * Day);  // while the player is online
  const auto sync = client.Get<ArenaSync>("game.arena.sync");
  EXPECT_EQ(sync.periodid(), season + 1);
  // State 2 means that a reward waits to be claimed; without one, or after the claim, the state is
  // 0.
  EXPECT_EQ(sync.state(), 2);
  // The next season starts with 70 percent, rounded down: 306 gives 21420 / 100, which is 214.
  EXPECT_EQ(sync.score(), score * 70 / 100);
  // The second client is the idler, who joined but never raced.
  EXPECT_EQ(clients[1].Get<ArenaSync>("game.arena.sync").state(), 0);

  const std::int64_t gems = GetBalance(client.player, Gem);
  client.Send("arena.period.reward.claim");
  const auto finish = client.Get<ArenaPeriodFinish>("game.arena.period.finish");
  EXPECT_EQ(finish.oldscore(), score);
  ASSERT_GT(finish.rwds_size(), 0);
  EXPECT_EQ(GetBalance(client.player, Gem), gems + finish.rwds(0).itemcnt());
  EXPECT_EQ(client.Get<ArenaSync>("game.arena.sync").state(), 0);
  client.TakeEvents();
  // The repeated claim must not pay again, hence the same expected balance as after the first.
  client.Send("arena.period.reward.claim");  // the game sends this each time it opens the arena
  EXPECT_EQ(GetBalance(client.player, Gem), gems + finish.rwds(0).itemcnt());
}

TEST_F(ArenaServerTest, RequestAfterSeasonEndReceivesNextSeason) {
  test::ServerClient& client = JoinArena();
  const int season = client.Get<ArenaSync>("game.arena.sync").periodid();
  client.TakeEvents();
  // Moves only the clock, where other tests call Advance, so the request itself has to find that
  // the season is over.
  engine::Time::AdvanceManualClock(14 * Day);
  client.Send("arena.refresh.list");
  EXPECT_EQ(client.Get<ArenaSync>("game.arena.sync").periodid(), season + 1);
}

TEST_F(ArenaServerTest, DefenseIsAttackedWhilePlayerIsAway) {
  JoinArena("undefended");
  Defend(JoinArena("defended"));
  Advance(1);
  Restart();
  // Nobody is online during these days, so the attacks have to be made up for when the player
  // returns.
  Advance(5 * Day);
  EXPECT_EQ(
      Enter("undefended").Get<BattleLogSync>("game.arena.battle.log.sync").battleloglist_size(), 0);
  test::ServerClient& client = Enter("defended");
  const auto reports = client.Get<BattleLogSync>("game.arena.battle.log.sync");
  ASSERT_EQ(reports.battleloglist_size(), 3);
  int change = 0;
  for (const BattleLogInfo& report : reports.battleloglist()) {
    EXPECT_EQ(report.logtype(), 2);
    EXPECT_GT(report.atkteaminfo().teampower(), 0);
    // The changes of all reports together must explain the score at the end, so no attack may go
    // unreported.
    change += report.scorechange();
  }
  // The newest report comes first, and it must be from the last day.
  EXPECT_GT(reports.battleloglist(0).ts(), reports.battleloglist(2).ts());
  EXPECT_GE(reports.battleloglist(0).ts(), Timers::Now() - Day);
  EXPECT_EQ(GetBalance(client.player, ResType::ArenaScore), 300 + change);
}

TEST_F(ArenaServerTest, PlayersRaceEachOtherAndLeavingLoses) {
  test::ServerClient& defender = JoinArena("defender");
  Defend(defender);
  test::ServerClient& client = JoinArena("attacker", 310);
  GetArena(client.player).rivals = {defender.player.GetUserId()};
  ArenaBattleStartReq request = MakeRequest(client);
  request.set_userid(defender.player.GetUserId());
  defender.TakeEvents();
  client.TakeEvents();
  client.Send("arena.battle.start", request);
  // Far fewer steps than a whole race needs, so the race is still running when the player leaves.
  for (int frame = 0; frame < 20; ++frame) world->battles->Advance();
  const auto room = client.Get<MatchResultResp>("game.arena.room.result");
  EXPECT_EQ(room.battletype(), 11);
  const auto race = world->battles->Find(client.player, room.roomid());
  ASSERT_TRUE(race);
  proto::Msg quit;
  quit.set_event("quit.mid.game");
  // Hands the message to the race without a connection; the next step deals with it.
  race->Receive(quit.SerializeAsString());
  world->battles->Advance();

  EXPECT_LT(client.Get<ArenaSync>("game.arena.sync").score(), 310);
  // The defender had 300 and gains 4, as after any successful defense.
  EXPECT_EQ(defender.Get<ArenaDefFinishChange>("game.arena.def.change").score(), 304);
  const auto report = defender.Get<BattleLogInfo>("game.arena.battle.log.change");
  EXPECT_EQ(report.otherinfo().userid(), client.player.GetUserId());
  // Results are seen from the side of the reader: for the defender this is a victory.
  EXPECT_EQ(report.result(), 1);
}

TEST_F(ArenaServerTest, RankingsArePaged) {
  test::ServerClient& client = JoinArena("device", 2000);
  PvpRankReq request;
  request.set_page(3);
  client.Send("arena.rank", request);
  // Hides the fixture's world for the rest of the test.
  const auto world = client.Get<PvpRankResp>("game.arena.rank.sync");
  EXPECT_GT(world.pagecount(), 100);
  ASSERT_EQ(world.list_size(), 20);
  // Pages count from 1 and hold 20 entries, so page 3 begins at 2 * 20 + 1 = 41.
  EXPECT_EQ(world.list(0).rank(), 41);
  EXPECT_GE(world.list(0).score(), world.list(19).score());
  EXPECT_FALSE(world.list(0).userinfo().nickname().empty());
  EXPECT_EQ(world.selftrophy(), 2000);

  request.set_page(1);
  client.Send("arena.stage.rank", request);
  const auto stage = client.Get<PvpRankResp>("game.arena.stage.rank.sync");
  EXPECT_LT(stage.pagecount(), world.pagecount());
  // The list of a stage leaves out players of higher stages, so even its first entry stays below
  // 2300, and ranks start again at 1.
  EXPECT_LT(stage.list(0).score(), 2300);
  EXPECT_EQ(stage.list(0).rank(), 1);
  EXPECT_GE(stage.selfrank(), 1);
  // Players of higher stages no longer count, so the own rank is better here than among all.
  EXPECT_LT(stage.selfrank(), world.selfrank());
}

}  // namespace
}  // namespace racer::server
