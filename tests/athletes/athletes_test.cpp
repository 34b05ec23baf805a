/*
 * Feeds server messages to the game as JSON and checks what the roster and the wardrobe make of
 * them: records, events, red dots and the requests that go out. Push delivers a message,
 * EventStateReceived marks the end of a state, and TakeRequests returns what the game has sent.
 * Disposing the player context and calling Startup begins a new session on the same saved
 * preferences, so services must be looked up again afterwards. The tests near the end cover table
 * lookups, traits and sorting, mostly without messages.
 */
#include "athletes/dress_up/athlete_dress_up.h"
#include "athletes/dress_up/dress_up_handlers.h"
#include "athletes/dress_up/dress_up_red_dot.h"
#include "athletes/dress_up/dress_up_source.h"
#include "athletes/roster/athlete_career_mgr.h"
#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/source_manager.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "net/config/boot_config_manager.h"
#include "net/push/push_msg_controller.h"
#include "net/push/resp_code.h"
#include "progression/tasks/task_manager.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "roster/athletes/trait_util.h"
#include "support/player_test.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::athletes {

using roster::Athlete;
using roster::AthleteSortType;
using roster::AthleteUtils;
using roster::TraitUtil;

namespace {

using core::Context;
using Ids = std::vector<std::int32_t>;

class AthletesTest : public test::PlayerTest {
 protected:
  // Returns the IDs in the roster's own order, which is the order of arrival and not of the
  // numbers: 9 stays ahead of 4.
  static Ids GetIds() {
    Ids ids;
    for (const auto& [id, athlete] : GetRoster().AthleteInfoDict) ids.push_back(id);
    return ids;
  }
  // Looks the service up on each call, so that a test gets the roster of the new session after it
  // has restarted the player services.
  static Athlete& GetRoster() { return Context::Services<Athlete>(); }
  static int GetDots(const std::string& path) {
    return Context::Services<ui::RedDotManager>().GetDotNum(path);
  }
};

// Writes the events into one string, so that a single comparison covers their kind, order and
// number. The space after a number ends it, which keeps a search for "-2 " from matching "-21 ".
struct Listener : engine::Tracked {
  explicit Listener(roster::AthleteListener& events) {
    events.AthleteAdded += engine::Bind<&Listener::OnAdded>(this);
    events.AthleteDeleted += engine::Bind<&Listener::OnDeleted>(this);
    events.AthleteInfoChange += engine::Bind<&Listener::OnChange>(this);
    events.AthleteUpdateBadge += engine::Bind<&Listener::OnBadge>(this);
  }
  void OnAdded(std::int32_t id) { received += fmt::format("+{} ", id); }
  void OnDeleted(std::int32_t id) { received += fmt::format("-{} ", id); }
  void OnChange(std::int32_t id) { received += fmt::format("~{} ", id); }
  void OnBadge(std::int32_t id) { received += fmt::format("*{} ", id); }
  std::string received;
};

TEST_F(AthletesTest, RosterFollowsTheServer) {
  Athlete& roster = GetRoster();
  Listener listener(roster.Listener);
  // The first athlete listed becomes the main one. A sync is state and not news, so neither this
  // one nor the next raises an event or a red dot, and the next one keeps athlete 9 although it
  // lists just athlete 4.
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 9}, {"id": 4}]})");
  EXPECT_EQ(roster.MainAthleteId, 9);
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 4, "lv": 2}]})");
  EXPECT_EQ(GetIds(), (Ids{9, 4}));
  EXPECT_EQ(listener.received, "");
  EXPECT_EQ(GetDots(ui::RedDotConst::HomeAthletesList), 0);

  // Athlete 4 is known and counts as changed, while 11 is unknown and counts as added, which
  // lights the red dot. The upgrade then gives another "~4" and the badge message "*4".
  Push("game.athlete.info.change", R"({"athleteInfo": [{"id": 4, "lv": 3}, {"id": 11}]})");
  Push("game.athlete.upgrade.lv.v3", R"({"athleteInfo": [{"id": 4, "lv": 4}]})");
  Push("game.refresh.badge", R"({"athleteInfo": [{"id": 4, "lv": 4}]})");
  EXPECT_EQ(roster.Find(4)->Lv, 4);
  EXPECT_EQ(GetDots(ui::RedDotConst::HomeAthletesList), 1);

  Athlete::SaveBadgeRefreshLock(9, {1, 0});
  // Removing the main athlete moves that role to the one who is left. The stored badge lock of 9
  // and the new mark of 11 must go too, or they would outlive their athletes.
  Push("game.athlete.del", R"({"athleteId": [11, 9]})");
  EXPECT_EQ(GetIds(), Ids{4});
  EXPECT_EQ(roster.MainAthleteId, 4);
  EXPECT_EQ(Athlete::GetBadgeRefreshLock(9), std::vector<int>());
  EXPECT_EQ(GetDots(ui::RedDotConst::HomeAthletesList), 0);
  EXPECT_EQ(listener.received, "~4 +11 ~4 *4 -11 -9 ");
}

TEST_F(AthletesTest, MainAthleteAndNewMarksPersist) {
  Push("game.athlete.info.change", R"({"athleteInfo": [{"id": 3}, {"id": 5}]})");
  GetRoster().ChangeMainAthlete(5);
  GetRoster().RemoveNewAthlete(3);
  Push("game.item.sync", R"({"currencyBalance": {"3320": 1}})");
  // The new session has received no athletes yet, so the values checked next can come from the
  // saved preferences alone.
  Context::GetPlayerCtx()->Dispose();
  core::PlayerServices::Startup();
  EXPECT_EQ(GetRoster().MainAthleteId, 5);
  EXPECT_EQ(GetRoster().NewAthlete, engine::OrderedSet<std::int32_t>{5});
  EXPECT_TRUE(Context::Services<AthleteDressUp>().NewItemSet.contains(3320));
  // The saved main athlete 5 is not in this list, so the first one listed takes its place.
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 7}, {"id": 3}]})");
  EXPECT_EQ(GetRoster().MainAthleteId, 7);
}

TEST_F(AthletesTest, NewMarksAreStoredPerPlayer) {
  const auto signIn = [](std::int64_t userId) {
    // The old session ends before the user changes, and Startup comes last, because the services
    // load the marks of the user who is stored at that time.
    Context::GetPlayerCtx()->Dispose();
    net::LoginUserInfo user;
    user.userId = userId;
    user.token = "token";
    net::LoginHelper::SaveUserInfo(user);
    core::PlayerServices::Startup();
  };
  // Stores marks as earlier versions did: for the device, not for each player.
  core::CPlayerPrefs::SetIntList(core::DeviceKey{"AthleteDressUpNew"}, {3320});
  // Player 8 is the first to sign in and takes over the marks of the device. Player 9 comes later
  // and finds none, so the marks are not handed out twice.
  signIn(8);
  EXPECT_TRUE(Context::Services<AthleteDressUp>().NewItemSet.contains(3320));
  Push("game.athlete.info.change", R"({"athleteInfo": [{"id": 3}]})");
  Athlete::SaveBadgeRefreshLock(3, {1});
  signIn(9);
  EXPECT_TRUE(Context::Services<AthleteDressUp>().NewItemSet.empty());
  EXPECT_TRUE(GetRoster().NewAthlete.empty());
  EXPECT_TRUE(Athlete::GetBadgeRefreshLock(3).empty());
  signIn(8);
  EXPECT_TRUE(Context::Services<AthleteDressUp>().NewItemSet.contains(3320));
  EXPECT_TRUE(GetRoster().NewAthlete.contains(3));
  EXPECT_EQ(Athlete::GetBadgeRefreshLock(3), std::vector<int>{1});
}

TEST_F(AthletesTest, LaterStateAddsAthletesAndRemovesNone) {
  // Sends a state in the order in which a reconnecting game could get it: the roster, then
  // athletes won, and finally the event that completes the state.
  const auto push = [](const char* roster, const char* won = "{}") {
    Push("game.athlete.info.sync", roster);
    Push("game.athlete.info.change", won);
    core::Bus().Publish(core::EventStateReceived{});
  };
  push(R"({"athleteInfo": [{"id": 9}, {"id": 4}, {"id": 5}]})");
  Listener listener(GetRoster().Listener);
  // Athlete 9 is missing here but stays without an event. The new badge of 4 gives "~4 *4", 5
  // gives "~5", and the unknown 11 and 12 are added and marked as new, unlike the three from the
  // first state.
  push(R"({"athleteInfo": [{"id": 4, "badgeInfo": {"badge": [1002]}}, {"id": 5}, {"id": 11}]})",
       R"({"athleteInfo": [{"id": 12}]})");
  EXPECT_EQ(GetIds(), (Ids{9, 4, 5, 11, 12}));
  EXPECT_EQ(GetRoster().NewAthlete, (engine::OrderedSet<std::int32_t>{11, 12}));
  EXPECT_EQ(GetRoster().MainAthleteId, 9);
  EXPECT_EQ(listener.received, "~4 *4 ~5 +11 +12 ");
}

// The server may list the athletes in any order.
TEST_F(AthletesTest, DefaultMainAthleteDoesNotChange) {
  // The second round is a new session with the data saved by the first. Going by the list alone, 5
  // would become the main athlete, so the 3 must come from the saved choice.
  for (const char* roster : {R"({"athleteInfo": [{"id": 3}, {"id": 5}]})",
                             R"({"athleteInfo": [{"id": 5}, {"id": 3}]})"}) {
    Context::GetPlayerCtx()->Dispose();
    core::PlayerServices::Startup();
    Push("game.athlete.info.sync", roster);
    core::Bus().Publish(core::EventStateReceived{});
    EXPECT_EQ(GetRoster().MainAthleteId, 3);
  }
}

TEST_F(AthletesTest, PartialStateKeepsOtherAthletes) {
  Push("game.athlete.info.change", R"({"athleteInfo": [{"id": 3}, {"id": 5}]})");
  GetRoster().ChangeMainAthlete(5);
  Context::GetPlayerCtx()->Dispose();
  core::PlayerServices::Startup();
  // The state comes in two parts, and the first lacks the chosen main athlete. The choice and the
  // new marks must still hold once the state is complete, so a missing athlete may not be written
  // off after one part.
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 3}]})");
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 5}]})");
  core::Bus().Publish(core::EventStateReceived{});
  EXPECT_EQ(GetRoster().MainAthleteId, 5);
  EXPECT_EQ(GetRoster().NewAthlete, (engine::OrderedSet<std::int32_t>{3, 5}));

  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 3}]})");
  net::WsClient::Instance().EventConnectionLost.Raise();
  core::Bus().Publish(core::EventStateReceived{});  // the server has not sent the athletes again
  EXPECT_EQ(GetIds(), (Ids{3, 5}));
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 3, "lv": 2}]})");
  core::Bus().Publish(core::EventStateReceived{});  // only the changed athletes were sent
  EXPECT_EQ(GetIds(), (Ids{3, 5}));
}

TEST_F(AthletesTest, RecordsKeepOrderAndDropInvalidEntries) {
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 1, "clothes": [3320, 3320, 5],
       "badgeInfo": {"badge": [1002, 0, -1, 1001]},
       "athleteBasicInfo": {"modelId": 202, "traitMap": {"21526": 2, "126": 1}}}]})");
  const auto athlete = GetRoster().Find(1);
  // The repeated 3320 is kept once. Item 5 stays in the set but belongs to no part of the outfit,
  // so the dictionary has one entry. The badges 0 and -1 are dropped, and the others keep their
  // order.
  EXPECT_EQ(athlete->FashionSet, (engine::OrderedSet<std::int32_t>{3320, 5}));
  EXPECT_EQ(athlete->GetFashionDict().size(), 1u);
  EXPECT_EQ(athlete->BadgeInfo.Badge, (Ids{1002, 1001}));
  EXPECT_EQ(TraitUtil::GetTrait(*athlete), std::pair(21526, 2));
  // An athlete without a name of its own shows the name of its species, until the rename below
  // gives it one.
  const std::string species = athlete->GetDisplayName();
  EXPECT_NE(species, "");
  Push("game.athlete.rename", R"({"athleteInfo": [{"id": 1, "name": "Pip"}]})");
  EXPECT_EQ(GetRoster().Find(1)->GetDisplayName(), "Pip");

  const struct {
    std::int32_t itemId, modelId, skinId;
  } rewards[] = {{202, 202, 0}, {2020132, 202, 2020132}, {201, 0, 0}};
  // Item 202 is an athlete and gives its model without a skin. Item 2020132 is a skin and gives
  // the model that it belongs to as well. Item 201 is neither, so both values stay 0.
  for (const auto& reward : rewards) {
    const auto shown = roster::AthleteInfoExt::ToAthlete(core::RewardData{reward.itemId, 1});
    EXPECT_EQ(shown->BasicInfo.ModelId, reward.modelId);
    EXPECT_EQ(shown->SkinId, reward.skinId);
  }
}

TEST_F(AthletesTest, ClothesReplaceEachOtherAndAreSentTogether) {
  // 3320 and 3420 are hats, 12920 are glasses, 102 is a lion and 1020232 its golden skin.
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 1, "clothes": [3320, 12920],
       "athleteBasicInfo": {"modelId": 102}}]})");
  // The golden skin has a crown. The athlete gets its own hat back when the skin comes off.
  const auto own = GetRoster().Find(1)->GetFashionDict();
  roster::BigAnimalData look{.AthleteId = 1, .ModelId = 102, .FashionDict = own};
  DressUpHandlerSkin skins(102);
  DressUpVm golden{.ItemId = 1020232};
  // The first click puts the skin on and clears the hat. The second click on the same skin takes
  // it off, and the outfit has its two parts again.
  skins.HandlerItemClick(golden, look);
  EXPECT_FALSE(look.FashionDict.contains(roster::FashionPartType::Hat));
  skins.HandlerItemClick(golden, look);
  EXPECT_EQ(look.FashionDict.size(), own.size());

  auto* const dressUp = Context::FindService<AthleteDressUp>();
  // The roster has no athlete 8, so this call sends nothing, and four calls lead to three
  // requests. Each request carries the whole outfit: the new hat replaces 3320, and the skin then
  // removes the hat. Taking the skin off does not bring the hat back here.
  dressUp->UploadFashion(8, roster::FashionPartType::Hat, 3420);
  dressUp->UploadFashion(1, roster::FashionPartType::Hat, 3420);
  dressUp->UploadSkin(1, 1020232);
  dressUp->UploadSkin(1, AthleteDressUp::TakeOff);
  EXPECT_EQ(TakeRequests(3),
            (Requests{R"(athlete.wear.clothes {"athleteId":1,"clothes":[12920,3420]})",
                      R"(athlete.wear.clothes {"athleteId":1,"clothes":[12920],"skinId":1020232})",
                      R"(athlete.wear.clothes {"athleteId":1,"clothes":[12920]})"}));
}

TEST_F(AthletesTest, RefusedClothesAreTakenOff) {
  Push("game.athlete.info.sync", R"({"athleteInfo": [{"id": 1, "clothes": [3320],
       "athleteBasicInfo": {"modelId": 102}}]})");
  auto& dressUp = Context::Services<AthleteDressUp>();
  Listener listener(GetRoster().Listener);
  // Builds the message by hand in order to set an error code, which makes it a refusal of the last
  // change of clothes.
  const auto refuse = [] {
    pb::GeneralMsgData push;
    push.set_event("athlete.wear.clothes");
    push.set_errcode(net::RespCode::Error_400);
    net::PushMsgController::Instance().HandlePushMsg(push);
  };
  const auto& athlete = *GetRoster().Find(1);
  dressUp.UploadFashion(1, roster::FashionPartType::Hat, 3420);
  // The change was shown before the server answered, so the refusal has to restore hat 3320. The
  // upload and the refusal together raise one event.
  refuse();
  EXPECT_EQ(athlete.FashionSet, engine::OrderedSet<std::int32_t>{3320});
  EXPECT_EQ(listener.received, "~1 ");
  // The server may have accepted one of two changes, so the game sends what the player sees.
  dressUp.UploadFashion(1, roster::FashionPartType::Hat, 3420);
  dressUp.UploadSkin(1, 1020132);
  // With two changes open, one refusal does not tell which of them failed. Both are undone, and
  // the game sends the restored outfit. That makes four requests so far: one from the first
  // upload, two from these, and the correction.
  refuse();
  EXPECT_EQ(athlete.SkinId, 0);
  EXPECT_EQ(TakeRequests(4).back(), R"(athlete.wear.clothes {"athleteId":1,"clothes":[3320]})");
  // Clothes that the server itself has sent stay on after a refusal.
  dressUp.UploadFashion(1, roster::FashionPartType::Hat, 3420);
  dressUp.UploadSkin(1, 1020132);
  Push("game.athlete.info.change", R"({"athleteInfo": [{"id": 1, "clothes": [3420],
       "athleteBasicInfo": {"modelId": 102}}]})");
  // The message above made hat 3420 part of the server's own state. The refusal therefore returns
  // to 3420 and not to 3320, and the correction sent as the third request contains it.
  refuse();
  EXPECT_EQ(GetRoster().Find(1)->FashionSet, engine::OrderedSet<std::int32_t>{3420});
  EXPECT_EQ(TakeRequests(3).back(), R"(athlete.wear.clothes {"athleteId":1,"clothes":[3420]})");
}

TEST_F(AthletesTest, OnlyClothesReceivedDuringPlayAreNew) {
  auto* const dressUp = Context::FindService<AthleteDressUp>();
  // This sync sets the starting point, so 3320 is owned but not new. The next message raises its
  // count from 1 to 2, which does not make it new either, while 3420 and 1020232 appear for the
  // first time.
  Push("game.user.base.sync", R"({"item": {"3320": 1}})");
  Push("game.item.sync", R"({"currencyBalance": {"3320": 2, "3420": 1, "1020232": 1}})");
  EXPECT_EQ(dressUp->NewItemSet, (engine::OrderedSet<std::int32_t>{3420, 1020232}));
  EXPECT_EQ(GetDots("Home.Fashion.Icon.Tab.Hat.3420"), 1);
  EXPECT_EQ(GetDots("Home.Fashion.Icon.Tab.None.1020232"), 1);
  dressUp->RemoveNewItem(3420);
  EXPECT_EQ(GetDots(ui::RedDotConst::HomeFashion), 1);
  // The golden skin fits model 102, so the lion shows a red dot and the other model does not.
  EXPECT_TRUE(dressUp->NewDressUpRedDot(102));
  EXPECT_FALSE(dressUp->NewDressUpRedDot(202));
  // A count of 0 means that the item is gone. It leaves the owned items, and its red dot goes out
  // with it.
  Push("game.user.base.sync", R"({"item": {"3320": 1, "3420": 0, "1020232": 0}})");
  EXPECT_EQ(dressUp->ItemSet, (engine::OrderedSet<std::int32_t>{3320}));
  EXPECT_EQ(GetDots(ui::RedDotConst::HomeFashion), 0);
}

TEST_F(AthletesTest, ClothesShowWhereTheyCanBeObtained) {
  Push("shop.goods.sync", R"({"goods": [{"goodsId": 7, "discount": 20, "buyLeft": 1}]})");
  const auto pushTask = [](int status) {
    Push("event.task.sync", fmt::format(R"({{"items": [{{"taskGroupId": 4, "details": [
        {{"taskGroupId": 4, "taskId": 9, "status": {}}}]}}]}})",
                                        status));
  };
  pushTask(0);
  Push("game.item.res.source.sync", R"({"itemList": [
      {"id": 1020132, "display": 1, "taskGroupId": 4, "taskId": 9, "goodsId": 7},
      {"id": 1020232, "display": 1, "taskGroupId": 4, "taskId": 8, "goodsId": 7, "redirectType": 6},
      {"id": 2020132, "display": 1, "goodsId": 8, "redirectType": 6}, {"id": 3320}]})");
  // The rows differ in which parts of a source can be found. Item 1020232 names task 8, which the
  // group does not have, and 2020132 names goods 8, which the shop does not sell, so those sources
  // are missing and 2020132 has no discount. Item 3320 has no display flag, and 3420 is not listed
  // at all.
  const struct {
    std::int32_t item;
    bool isDisplayed, isFromTask, isForSale, leadsElsewhere;
    int discount;
  } things[] = {{1020132, true, true, true, false, 20},
                {1020232, true, false, true, true, 20},
                {2020132, true, false, false, true, 0},
                {3320, false, false, false, false, 0},
                {3420, false, false, false, false, 0}};
  for (const auto& thing : things) {
    const DressUpSource source(thing.item);
    EXPECT_EQ(source.IsDisplayed(), thing.isDisplayed) << thing.item;
    EXPECT_EQ(source.TaskSource != nullptr, thing.isFromTask) << thing.item;
    EXPECT_EQ(source.ShopSource != nullptr, thing.isForSale) << thing.item;
    EXPECT_EQ(source.LeadsElsewhere(), thing.leadsElsewhere) << thing.item;
    EXPECT_EQ(source.GetDiscount(), thing.discount) << thing.item;
  }

  Push("game.athlete.info.sync",
       R"({"athleteInfo": [{"id": 1, "athleteBasicInfo": {"modelId": 102}},
       {"id": 2, "athleteBasicInfo": {"modelId": 202}}]})");
  std::vector<std::string> problems;
  engine::SceneObject* const marks = engine::ReadTemplate(
      R"(<Object><DressUpRedDot redDot="dot"/><Object name="dot" active="false"/></Object>)",
      "dots", problems);
  // Creates a new mark on each call, so it tests what a mark shows when it first appears. The mark
  // created further down tests whether an existing one follows an update.
  const auto isLit = [&](int athlete) {
    auto& mark = *engine::Instantiate(*marks).GetComponent<DressUpRedDot>();
    mark.SetFashionRedDot(athlete);
    return mark.GetObject().Find("dot")->IsActive();
  };
  EXPECT_FALSE(isLit(1));
  DressUpSource(1020132).Go();  // the task is not done yet
  auto& mark = *engine::Instantiate(*marks).GetComponent<DressUpRedDot>();
  mark.SetFashionRedDot(1);
  pushTask(1);
  core::Bus().Publish(progression::TaskGroupUpdate{4});
  EXPECT_TRUE(mark.GetObject().Find("dot")->IsActive());
  EXPECT_TRUE(isLit(1));
  // Athlete 2 has model 202, and the item whose task is now done belongs to model 102.
  EXPECT_FALSE(isLit(2));
  DressUpSource(1020132).Go();
  // One request in total shows that the first Go, before the task was done, claimed nothing.
  EXPECT_EQ(TakeRequests(1), Requests{R"(task.claim {"taskGroupId":4,"taskId":9})"});
  engine::Destroy(marks);
}

TEST_F(AthletesTest, TableLookupsAreClamped) {
  // Stars outside the table are moved to its nearest end: 0 becomes 1, and 99 becomes 7. Reaching
  // the star that the athlete already has costs nothing.
  EXPECT_EQ(AthleteUtils::GetStarCfg(0)->Star, 1);
  EXPECT_EQ(AthleteUtils::GetStarCfg(99)->Star, 7);
  EXPECT_EQ(AthleteUtils::GetStarCostPoints(1, 1), 0);
  // 20 milk at 105 percent.
  EXPECT_EQ(AthleteUtils::GetUpgradeLvCost(2, 2), (std::vector<core::RewardData>{{101, 21}}));
  // A level beyond the table has no cost at all, so callers get an empty list and not the cost of
  // the last level.
  EXPECT_TRUE(AthleteUtils::GetUpgradeLvCost(2, 1000).empty());
  EXPECT_EQ(AthleteUtils::GetPowerLvIcon(-1), "icon_power_D");
  EXPECT_EQ(AthleteUtils::GetPowerLvIcon(99), "icon_power_SS");
  EXPECT_EQ(AthleteUtils::GetPowerLvRangeCfg(40000)->Icon, "icon_power_C");
  EXPECT_EQ(AthleteUtils::GetPowerLvRangeCfg(100000000)->Icon, "icon_power_SS");
}

TEST_F(AthletesTest, StarUpNeedsAnotherAthleteOfSameSpecies) {
  Push("game.athlete.info.sync", R"({"athleteInfo": [
       {"id": 1, "athleteBasicInfo": {"modelId": 202, "star": 7}},
       {"id": 2, "athleteBasicInfo": {"modelId": 302, "star": 1}}]})");
  EXPECT_FALSE(GetRoster().ReachUpgradeGuideCond());
  Push("game.athlete.info.change",
       R"({"athleteInfo": [{"id": 3, "athleteBasicInfo": {"modelId": 202, "star": 1}}]})");
  // Athlete 1 already has 7 stars, the highest number, and athlete 2 is the only one of its
  // species. Athlete 3 can rise, because athlete 1 has the same model. The partner may have more
  // stars than the athlete.
  EXPECT_FALSE(GetRoster().UpgradableBySameAnimal(1));
  EXPECT_FALSE(GetRoster().UpgradableBySameAnimal(2));
  EXPECT_TRUE(GetRoster().UpgradableBySameAnimal(3));
  GetRoster().UpgradeAthleteStar(3, {1});
  EXPECT_EQ(TakeRequests(1),
            Requests{R"(athlete.upgrade.star.v3 {"athleteId":3,"consumeAthlete":[1]})"});
}

TEST_F(AthletesTest, StarUpResultIgnoresAthleteId) {
  struct Screen : engine::Component {
    std::int32_t athlete = 0;
    void OnResult(const pb::AthleteUpgradeStarResp& result) { athlete = result.athleteid(); }
  };
  auto& screen = engine::SceneObject::Create("screen").AddComponent<Screen>();
  core::Bus().Subscribe(engine::Bind<&Screen::OnResult>(&screen));
  for (const char* result : {"{}", R"({"athleteId": 4})"}) {
    // Cleared for each round, so that a result which does not arrive shows up as 0 and not as the
    // 3 from the round before.
    screen.athlete = 0;
    GetRoster().StarUp.Give(screen, {.AthleteId = 3}, [] { return true; }, {});
    Push("game.athlete.upgrade.star.result", result);
    EXPECT_EQ(screen.athlete, 3) << result;
  }
}

TEST_F(AthletesTest, LostStarUpResultIsInferredFromState) {
  struct Screen : engine::Component {
    std::string received;
    void OnResult(const pb::AthleteUpgradeStarResp& result) {
      received += result.upgradestarres() ? "won" : "lost";
    }
  };
  constexpr const char *Sync = "game.athlete.info.sync", *Gone = "game.athlete.del",
                       *Result = "game.athlete.upgrade.star.result";
  constexpr const char *HigherStar =
                           R"({"athleteInfo": [{"id": 1, "athleteBasicInfo": {"star": 2}}]})",
                       *Same = R"({"athleteInfo": [{"id": 1, "athleteBasicInfo": {"star": 1}}]})",
                       *Others = R"({"athleteInfo": [{"id": 2}, {"id": 3}, {"id": 4}]})",
                       *Partners = R"({"athleteId": [2, 3]})";
  // Each case drops the connection during a star-up of athlete 1 with partners 2 and 3. The
  // outcome "?" means that the order is still open, and an empty one that it ended without a
  // result. A higher star counts as won if the partners are gone from the state. If they are still
  // listed, the star came from elsewhere. Removed partners with an unchanged star mean that it was
  // lost.
  const struct {
    const char* name;
    // The pushes before and after the connection drops.
    std::vector<std::pair<const char*, const char*>> before, after;
    std::string outcome;
    Ids team;
  } cases[] = {
      {"no update", {}, {}, "?", {1, 2, 3, 4}},
      {"same star", {}, {{Sync, Same}}, "?", {1, 2, 3, 4}},
      {"higher star", {}, {{Sync, HigherStar}}, "won", {1, 4}},
      {"higher star from another device",
       {},
       {{Sync, HigherStar}, {Sync, Others}},
       "",
       {1, 2, 3, 4}},
      {"partners removed before the drop, then no update", {{Gone, Partners}}, {}, "?", {1, 4}},
      {"partners removed before the drop, then the same star",
       {{Gone, Partners}},
       {{Sync, Same}},
       "lost",
       {1, 4}},
      {"only the result", {}, {{Result, R"({"upgradeStarRes": true})"}}, "won", {1, 4}},
      {"result before the drop", {{Result, "{}"}, {Gone, Partners}}, {}, "lost", {1, 4}}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.name);
    Context::GetPlayerCtx()->Dispose();
    core::PlayerServices::Startup();
    Push(Sync, R"({"athleteInfo": [{"id": 1, "athleteBasicInfo": {"star": 1}},
                                   {"id": 2}, {"id": 3}, {"id": 4}]})");
    core::Bus().Publish(core::EventStateReceived{});
    auto& screen = engine::SceneObject::Create("screen").AddComponent<Screen>();
    core::Bus().Subscribe(engine::Bind<&Screen::OnResult>(&screen));
    Listener listener(GetRoster().Listener);
    auto& order = GetRoster().StarUp;
    order.Give(screen, {.AthleteId = 1, .Partners = {2, 3}, .Star = 1}, [] { return true; }, {});
    for (const auto& [event, message] : one.before) Push(event, message);
    net::WsClient::Instance().EventConnectionLost.Raise();
    for (const auto& [event, message] : one.after) Push(event, message);
    // The state counts as incomplete as long as the outcome is unknown, so the order may stay open
    // after it.
    core::Bus().Publish(
        core::EventStateReceived{.isComplete = !GetRoster().IsUpgradeOutcomeUnknown()});
    // Joins both findings into one string. A result that arrives while the order stays open would
    // give "won?", which matches none of the cases.
    EXPECT_EQ(screen.received + (order.IsUnderWay() ? "?" : ""), one.outcome);
    EXPECT_EQ(GetIds(), one.team);
    // The first and the last position agree if the text occurs once or not at all, so this also
    // holds for cases in which the partners stay.
    EXPECT_EQ(listener.received.find("-2 "), listener.received.rfind("-2 "))
        << "must report each removed athlete once";
    engine::Destroy(&screen.GetObject());
  }
}

TEST_F(AthletesTest, TraitsHaveDescriptionsAndChangeSkillUses) {
  const auto& traits = net::BootConfigManager::AnimalTrait;
  for (const auto& [trait, row] : *traits) {
    const std::string text = TraitUtil::GetTraitDesc(static_cast<std::int32_t>(trait), 1);
    EXPECT_NE(text, "");
    // A brace left in the text would be a placeholder that got no value.
    EXPECT_EQ(text.find('{'), std::string::npos) << text;
  }
  EXPECT_EQ(TraitUtil::GetTraitDesc(126, 99), "");

  const auto makeTrait = [](net::EffectType type, std::int32_t value) {
    return net::TraitCfg{.EffectLvList = {{1, {{type, {value}}}}}};
  };
  // The trait table is shared beyond this test, so it is kept here and put back at the end.
  const auto earlier = traits.GetValue();
  net::BootConfigManager::AnimalTrait.SetValue(
      std::make_shared<net::AnimalTraits>(net::AnimalTraits{
          {net::TraitType(1), makeTrait(net::EffectType::EffectNaturalSkillCnt, 19999)},
          {net::TraitType(2), makeTrait(net::EffectType::EffectSetNaturalSkillCnt, 10000)}}));
  roster::AthleteInfo athlete;
  EXPECT_EQ(TraitUtil::GetTraitSkillTimesAdd(athlete, 3), 0);
  athlete.BasicInfo.TraitDict = {{1, 1}};
  // Values are in ten-thousandths and are cut, not rounded: 19999 gives 1 more use. An athlete
  // without traits gets 0.
  EXPECT_EQ(TraitUtil::GetTraitSkillTimesAdd(athlete, 3), 1);
  athlete.BasicInfo.TraitDict = {{2, 1}, {1, 1}};
  // Trait 2 sets the number of uses to 1 and trait 1 is then ignored. Starting from 3 uses, the
  // difference is 1 - 3 = -2. If both counted, it would be -1.
  EXPECT_EQ(TraitUtil::GetTraitSkillTimesAdd(athlete, 3), -2);
  net::BootConfigManager::AnimalTrait.SetValue(earlier);
}

TEST_F(AthletesTest, ListsFollowTheSelectedSortOrder) {
  const auto make = [](std::int32_t id, std::int32_t modelId, std::int32_t power,
                       std::int32_t trait) {
    auto athlete = std::make_shared<roster::AthleteInfo>();
    athlete->Id = id;
    athlete->BasicInfo = {.ModelId = modelId, .CombatPower = power};
    if (trait) athlete->BasicInfo.TraitDict[trait] = 1;
    return athlete;
  };
  // A common cat with a legendary trait, a legendary lion with a common one, and a cat without any.
  const AthleteUtils::List athletes{make(3, 202, 500, 21526), make(10, 102, 500, 126),
                                    make(7, 202, 900, 0)};
  // Athletes 10 and 3 have equal power, and 10 comes first. The two cats have equal rarity, so 7
  // with its power of 900 precedes 3. By time, the higher ID comes first. The unknown type 9 gives
  // the same order as TraitRarity.
  const std::pair<AthleteSortType, Ids> orders[] = {{AthleteSortType::CombatPower, {7, 10, 3}},
                                                    {AthleteSortType::Rarity, {10, 7, 3}},
                                                    {AthleteSortType::GetTime, {10, 7, 3}},
                                                    {AthleteSortType::TraitRarity, {3, 10, 7}},
                                                    {AthleteSortType(9), {3, 10, 7}}};
  for (const auto& [type, expected] : orders) {
    Ids ids;
    for (const auto& athlete : AthleteUtils::GetSortedAth(athletes, type)) {
      ids.push_back(athlete->Id);
    }
    EXPECT_EQ(ids, expected) << static_cast<int>(type);
  }
}

}  // namespace
}  // namespace racer::athletes
