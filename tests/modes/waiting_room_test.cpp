/*
 * Checks which places athletes get as players enter and leave a waiting room. The fixture creates
 * and selects athlete 103 and opens the dialog. PushRoom then sends the room's list of users as
 * the server would, and GetPlaces reads the x positions of the models for comparison.
 */
#include "race/flow/match_dialogs.h"
#include "roster/athletes/athlete.h"
#include "roster/model/sub_scene_athlete.h"
#include "support/served_player_test.h"

namespace racer::modes {
namespace {

using roster::SubSceneAthlete;

class WaitingRoomTest : public test::ServedPlayerTest {
 protected:
  WaitingRoomTest() {
    engine::Instantiate(*engine::FindTemplate("home/showcase"));
    const auto stage = SubSceneAthlete::Instance();
    stage->CreateAthlete(103, {0, 0, 0}, {0, 0, 0}, {});
    roster::AthleteSelected::MainSelectAthletes = {103};
    Play(0.2);
    core::Open<race::WaitingMatchDialog>(race::WaitingMatchContext());
    Play(1.2);
  }
  void PushRoom(std::initializer_list<const char*> users) {
    std::string list;
    for (const char* user : users) {
      list += fmt::format(R"({}{{"userId": "{}", "modelId": 202}})", list.empty() ? "" : ",", user);
    }
    net::ReceivePush("game.pvp.match.room.player",
                     fmt::format(R"({{"athleteDisplayInfo": [{}]}})", list));
  }
  std::vector<float> GetPlaces() {
    std::vector<float> places;
    for (const auto& model : SubSceneAthlete::Instance()->RunBases) {
      places.push_back(model->GetTransform().GetLocalPosition().x);
    }
    // Sorted so that a comparison tells which places are taken, not which model stands where.
    std::ranges::sort(places);
    return places;
  }
};

TEST_F(WaitingRoomTest, NewPlayersTakeFreedPlaces) {
  PushRoom({"21", "22"});
  // Repeating a list must not add models: two listed users and the player's own athlete make 3.
  PushRoom({"21", "22"});
  Play(0.2);
  const std::vector<float> three = GetPlaces();
  ASSERT_EQ(three.size(), 3u);
  // A push carries the whole list, so 21 has left; no frame runs before the count is checked.
  PushRoom({"22"});
  EXPECT_EQ(GetPlaces().size(), 2u);
  PushRoom({"22", "23"});
  Play(0.2);
  EXPECT_EQ(GetPlaces(), three);
  // A player can leave before their athlete has loaded.
  PushRoom({"22", "23", "24"});
  PushRoom({"22", "23"});
  Play(0.2);
  EXPECT_EQ(GetPlaces(), three);
}

}  // namespace
}  // namespace racer::modes
