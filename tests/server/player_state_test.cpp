#include "server/player_state.h"

#include <boost/json.hpp>

#include "proto/pvp.pb.h"
#include "server/battle/race_state.h"
#include "server/items.h"
#include "server/social/friends.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

namespace json = boost::json;
using namespace server_api_params;

// What a week of playing had left in a player's file when features wrote it by hand.
constexpr const char* Before = R"({
  "races": {"pace": 797, "streak": 1, "paid": {"roomId": "10000001-811574981", "items": {"201": 382, "101": 54}},
            "count": 2, "firstRace": true},
  "league": {"settled": [5]},
  "friends": {"305353": 1767369730, "200005": 1767369731}, "friendRequests": {"305354": 1767297698},
  "conversations": {"single_305353": {"type": 1, "source": "305353", "isPinned": 1},
                    "group_810000": {"type": 5, "source": "810000"}},
  "likedHomes": {"200005": 1767297708}, "visits": {"305353": 20454}, "greetings": {"0": 1767225611},
  "activities": {"timing": {"ranking": "timing 1766966400", "end": 1777915000, "model": 302}},
  "games": {"3": {"stages": 2, "day": 20454, "rewards": 3}},
  "groups": {"team": ""}, "pass": {"gifts": 1}, "mailIds": {"last": 3},
  "promotions": {"1": 1767225601, "2": 1767225601, "3": 1767225601},
  "topics": {"7": 2}, "forgottenTopics": {"7": 2}})";

class PlayerStateTest : public test::ServerTest {
 protected:
  json::object& GetFile(Player& player) {
    player.KeepStates();
    return world->players.GetDocument(player.GetUserId()).at("state").as_object();
  }
};

TEST_F(PlayerStateTest, FilesFromBeforeStayAsTheyAre) {
  const json::object before = json::parse(Before).as_object();
  GetFile(Join().player) = before;
  Restart();
  test::ServerClient& client = Join();
  client.session.Begin();
  for (const char* ranking : {"timing.race.rank", "pvp.league.rank"}) client.Send(ranking);

  std::vector<std::string> friends;
  for (const Player* other : GetFriends(client.player)) friends.push_back(other->GetUserId());
  EXPECT_EQ(friends, (std::vector<std::string>{"305353", "200005"}));
  EXPECT_EQ(client.Get<PvpLeagueSync>("game.pvp.league.sync").settlementpid(), 5);
  EXPECT_EQ(RaceState::Of(client.player).streak, 1);
  const json::object& now = GetFile(client.player);
  for (const auto& [feature, state] : before)
    EXPECT_EQ(json::serialize(now.at(feature)), json::serialize(state)) << feature;

  // Only what changes is written.
  RaceState::Of(client.player).streak = 0;
  ++RaceState::Of(client.player).count;
  json::object races = before.at("races").as_object();
  races.erase("streak");
  races["count"] = 3;
  EXPECT_EQ(GetFile(client.player).at("races"), json::value(races));
}

}  // namespace
}  // namespace racer::server
