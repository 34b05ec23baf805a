#include <boost/json.hpp>

#include "proto/message_json.h"
#include "server/athletes.h"
#include "server/player_data.h"
#include "server/scripted_players.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

constexpr int Bench = 334, Treadmill = 1634, Lamp = 734, Fridge = 434;

class HomeTest : public test::ServerTest {
 protected:
  static std::string GetHome(Player& player) {
    return ToJson(GetPush(player, Events::HubLayoutSync));
  }
  static void Play(test::ServerClient& client, int athlete, int furniture, int place) {
    HomeUpdateAthleteStateReq request;
    auto& entry = *request.add_statemap();
    entry.set_key(athlete);
    entry.mutable_value()->set_interactid(furniture);
    entry.mutable_value()->set_playindex(place);
    client.Send("home.update.athlete.state", request);
  }
};

TEST_F(HomeTest, KeepsValidLayoutAndCorrectsTheRest) {
  test::ServerClient& ann = Join("ann");
  const int first = 103, second = AddAthlete(ann.player, 602);
  ann.TakeEvents();
  HomeAthleteLayoutSaveReq living;
  living.add_athletelayoutlist(first);
  living.add_athletelayoutlist(second);
  ann.Send("home.athlete.layout.save", living);
  Play(ann, first, Bench, 0);
  Play(ann, second, Bench, 1);
  HomeInteractLayoutSaveReq places;
  auto& fridge = *places.add_interactunitlist();
  fridge.set_id(Fridge);
  fridge.mutable_pos()->set_x(-150);
  ann.Send("home.interact.layout.save", places);
  EXPECT_TRUE(ann.TakeEvents().empty());

  struct Case {
    int athlete, furniture, place;
  };
  for (const Case& c :
       {Case{first, Bench, 1}, {first, Bench, 2}, {first, Treadmill, 0}, {9, Bench, 0}}) {
    Play(ann, c.athlete, c.furniture, c.place);
    EXPECT_EQ(ann.TakeEvents(), std::vector<std::string>{"game.home.self.layout.sync"})
        << c.furniture << " " << c.place;
  }
  living.clear_athletelayoutlist();
  living.add_athletelayoutlist(second);
  living.add_athletelayoutlist(77);  // an unknown athlete
  ann.Send("home.athlete.layout.save", living);
  EXPECT_EQ(ann.TakeEvents().size(), 1u);
  Restart();
  const std::string home = GetHome(Join("ann").player);
  EXPECT_NE(home.find(fmt::format(R"("athletePlayMap":{{"{}":{{"interactId":334,"playIndex":1}}}})",
                                  second)),
            std::string::npos)
      << home;
  EXPECT_NE(home.find(R"("x":-150)"), std::string::npos) << home;

  Join("ann").Send("home.reset.layout");
  EXPECT_EQ(GetHome(Join("ann").player), fmt::format(R"({{"athleteLayout":{{"{}":1}}}})", second));
}

TEST_F(HomeTest, DiscardsUnknownFields) {
  test::ServerClient& ann = Join("ann");
  HomeInteractLayoutSaveReq places;
  auto& fridge = *places.add_interactunitlist();
  fridge.set_id(Fridge);
  fridge.GetReflection()->MutableUnknownFields(&fridge)->AddLengthDelimited(
      999, std::string(50'000, 'x'));
  ann.Send("home.interact.layout.save", places);
  const HomeSelfLayout& home = GetPush(ann.player, Events::HubLayoutSync);
  EXPECT_EQ(home.interactunitmap_size(), 1);
  EXPECT_LT(home.ByteSizeLong(), 1000u);
}

TEST_F(HomeTest, PlayersVisitEachOther) {
  test::ServerClient &ann = Join("ann"), &ben = Join("ben");
  Play(ben, 103, Bench, 1);
  HomeOtherLayoutReq request;
  request.set_userid(ben.player.GetUserId());
  ann.Send("home.other.layout", request);
  const auto home = ann.Get<HomeOtherLayout>("game.other.home.layout.sync");
  EXPECT_EQ(home.userinfo().userid(), ben.player.GetUserId());
  ASSERT_EQ(home.athleteinfomap_size(), 1);
  EXPECT_EQ(home.athleteinfomap(0).value().id(), 103);
  EXPECT_EQ(home.athleteplaymap(0).value().interactid(), Bench);
  const auto hasLamp = [](const auto& open) { return open.key() == Lamp; };
  EXPECT_FALSE(std::ranges::any_of(home.unlockmap(), hasLamp));
  EXPECT_GT(home.unlockmap_size(), 3);
  request.set_userid(GetScriptedPlayers().front().userId);
  ann.Send("home.other.layout", request);
  const auto all = ann.Get<HomeOtherLayout>("game.other.home.layout.sync").unlockmap();
  EXPECT_EQ(std::ranges::count_if(all, [](const auto& open) { return open.key() % 100 == 34; }), 22)
      << "the best player must own all furniture";

  // Homes in the form of earlier versions can still be visited.
  Player& neighbour = *world->players.Find(GetScriptedPlayers()[1].userId);
  neighbour.GetStoredState("pushes")["game.home.self.layout.sync"] =
      boost::json::parse(R"({"athleteLayout":{},"unlockMap":{"334":1}})");
  request.set_userid(neighbour.GetUserId());
  ann.TakePushes();
  ann.Send("home.other.layout", request);
  EXPECT_EQ(ann.Get<HomeOtherLayout>("game.other.home.layout.sync").userinfo().userid(),
            neighbour.GetUserId());
  ann.TakePushes();

  for (const std::string& nobody : {ann.player.GetUserId(), std::string("0")}) {
    request.set_userid(nobody);
    ann.Send("home.other.layout", request);
    EXPECT_EQ(ann.GetRefusal("home.other.layout"), 547);
    ann.TakePushes();
  }
  ann.Send("home.pull.stranger.list");
  const auto strangers = ann.Get<HomeStrangerList>("game.home.stranger.list");
  EXPECT_EQ(strangers.userlist_size(), 10);
  std::set<const Rival*> models;
  for (const UserInfo& stranger : strangers.userlist()) {
    if (const ScriptedPlayer* scripted = FindScriptedPlayer(stranger.userid()))
      models.insert(scripted->model);
  }
  EXPECT_GE(models.size(), 9u) << "the homes must differ";
}

}  // namespace
}  // namespace racer::server
