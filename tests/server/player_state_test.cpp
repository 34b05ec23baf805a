/*
 * Puts a complete older player file in place of a new player's state, restarts the server and
 * checks that features read it and write it back unchanged. The file is edited and inspected
 * through GetFile, while RaceState, the friends and the balances show what the server made of it.
 * At the end, one state is changed to see that just this change reaches the file.
 */
#include "server/player_state.h"

#include <boost/json.hpp>

#include "proto/pvp.pb.h"
#include "server/battle/race_state.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/social/friends.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

namespace json = boost::json;
using namespace server_api_params;

// The file of a player after a week, as an earlier version of the server wrote it.
constexpr const char* Before = R"({
  "races": {"pace": 797, "streak": 1, "paid": {"roomId": "10000001-811574981", "items": {"201": 382, "101": 54}},
            "count": 2, "firstRace": true},
  "league": {"settled": [4]},
  "friends": {"305353": 1767369730, "200005": 1767369731}, "friendRequests": {"305354": 1767297698},
  "conversations": {"single_305353": {"type": 1, "source": "305353", "isPinned": 1},
                    "group_810000": {"type": 5, "source": "810000"}},
  "likedHomes": {"200005": 1767297708}, "visits": {"305353": 20454}, "greetings": {"0": 1767225611},
  "activities": {"timing": {"ranking": "timing 1766966400", "end": 1777915000, "model": 302}},
  "games": {"3": {"stages": 2, "day": 20454, "rewards": 3}},
  "groups": {"team": ""}, "pass": {"gifts": 1}, "mailIds": {"last": 3},
  "promotions": {"1": 1767225601, "2": 1767225601, "3": 1767225601},
  "topics": {"7": 2}, "forgottenTopics": {"7": 2}})";
// Stored by event name beneath "pushes" in the same file. "Ext" is itself JSON inside a string, so
// its escaped quotes must also survive the reading and writing.
constexpr const char* PushesBefore = R"({
  "game.user.info.sync": {"userInfo": {"userID": "10000001", "nickname": "Noor", "faceURL": "local://avatar_animal_1902",
                          "pvpScore": 986, "pvpStage": 8, "exp": 982, "clanID": "", "Ext": "{\"PraiseNum\":48}"}},
  "game.user.base.sync": {"item": {"101": 5332, "201": 47735, "501": 982, "601": 946, "1101": 635, "122": 6, "10122": 2}},
  "game.pvp.sync": {"trophy": 946, "seasonMaxTrophy": 986},
  "game.career.road.v2.sync": {"prog": 986, "claimIndex": 34, "allowClaimIndex": 35},
  "game.guide.sync": {"guideState": {"1": 1, "2": 1, "10": 3}},
  "game.athlete.info.sync": {"athleteInfo": [{"id": 5003, "lv": 25, "name": "", "skinId": 0, "athleteBasicInfo":
                             {"modelId": 302, "statsCurrMap": {"1": 36064}, "registerTime": "1747440000"}}]},
  "game.best.record.sync": {"bestRecordMap": {"101": {"id": 101, "modelId": 302, "minTime": 46496}}}})";

class PlayerStateTest : public test::ServerTest {
 protected:
  // KeepStates has to run first, because changes made through Of are otherwise not in the document
  // yet. The result is a reference into the world's data, so assigning to it replaces the stored
  // state.
  json::object& GetFile(Player& player) {
    player.KeepStates();
    return world->players.GetDocument(player.GetUserId()).at("state").as_object();
  }
};

TEST_F(PlayerStateTest, OldPlayerFilesAreReadUnchanged) {
  const json::object before = json::parse(Before).as_object(),
                     pushes = json::parse(PushesBefore).as_object();
  // This assignment discards the whole state, so the pushes can only be added after it.
  GetFile(Join().player) = before;
  GetFile(Join().player)["pushes"] = pushes;
  // Makes the server read the file again instead of using what it holds in memory.
  Restart();
  test::ServerClient& client = Join();
  client.session.Begin();
  // Opening the rankings makes more features use their old state before it is compared.
  for (const char* ranking : {"timing.race.rank", "pvp.league.rank"}) client.Send(ranking);

  std::vector<std::string> friends;
  for (const Player* other : GetFriends(client.player)) friends.push_back(other->GetUserId());
  EXPECT_EQ(friends, (std::vector<std::string>{"305353", "200005"}));
  EXPECT_EQ(client.Get<PvpLeagueSync>("game.pvp.league.sync").settlementpid(), 4);
  EXPECT_EQ(RaceState::Of(client.player).streak, 1);
  const json::object& now = GetFile(client.player);
  // Comparing the text also covers the order of keys, which a comparison of JSON objects ignores.
  // A feature that was dropped makes at() throw, while added ones are allowed.
  for (const auto& [feature, state] : before)
    EXPECT_EQ(json::serialize(now.at(feature)), json::serialize(state)) << feature;

  for (const auto& [event, data] : pushes)
    EXPECT_EQ(json::serialize(now.at("pushes").at(event)), json::serialize(data)) << event;
  EXPECT_EQ(GetUserInfo(client.player).nickname(), "Noor");
  EXPECT_EQ(GetBalance(client.player, ResType::Coin), 47'735);

  // Only what changes is written.
  RaceState::Of(client.player).streak = 0;
  // The file says 2 races, so 3 must be written.
  ++RaceState::Of(client.player).count;
  json::object races = before.at("races").as_object();
  // A streak of 0 is expected to be left out of the file, not written as 0. Erasing can change the
  // order of the remaining keys, so the last check compares values instead of text.
  races.erase("streak");
  races["count"] = 3;
  EXPECT_EQ(GetFile(client.player).at("races"), json::value(races));
}

}  // namespace
}  // namespace racer::server
