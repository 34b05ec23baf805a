/*
 * Checks balances, the way counts are written, and the views that depend on both. Most steps push
 * JSON as the server would and then read the result from ResHandler, from a view built out of a
 * template, or from the events that the recorder has gathered. Balances are shared state: a later
 * push in the same test changes what earlier views show. The expected values therefore depend on
 * the order of the pushes.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/kits/string_kit.h"
#include "economy/collect/resource_group.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/resource_cost_tips.h"
#include "economy/resources/reward_display_item.h"
#include "economy/resources/source_manager.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "progression/tasks/task_manager.h"
#include "support/player_test.h"
#include "ui/items/res_display_handler.h"
#include "ui/items/reward_data_ext.h"

namespace racer::economy {

using ui::CountDisplayMode;

namespace {

using core::ResMainType;
using core::ResType;

// Short forms keep three digits and cut off the rest: 1,234,567 becomes 1.23M, and 9999 becomes
// 9.99K where rounding would give 10K. Mul leaves 9999 as it is, while MulMinFormat already
// shortens it.
TEST(ItemTest, FormatsCountsByDisplayMode) {
  const struct {
    core::RewardData reward;
    CountDisplayMode mode;
    const char* expected;
  } cases[] = {{{201, 1'234'567}, CountDisplayMode::Mul, "x1.23M"},
               {{201, 9999}, CountDisplayMode::Mul, "x9999"},
               {{201, 9999}, CountDisplayMode::MulMinFormat, "x9.99K"},
               {{201, -1500}, CountDisplayMode::MinFormat, "-1.5K"},
               {{201, 12'345}, CountDisplayMode::MulNoFormat, "x12345"},
               {{201, 12'345}, CountDisplayMode::Plus, "+12.3K"},
               {{201, 12'345}, CountDisplayMode::None, "12345"},
               {{201, 12'345}, CountDisplayMode::Hide, ""},
               {{1020032, 1}, CountDisplayMode::Plus, ""}};  // skins have no count
  // Extreme numbers, which a server may send.
  using Limits = std::numeric_limits<std::int64_t>;
  // The magnitude of this number does not fit into the same signed type, so the formatter cannot
  // simply negate it.
  EXPECT_EQ(core::StringKit::NumberFormat(Limits::min()), "-9220000000000M");
  // Counts beyond 32 bits stop at the nearest limit instead of wrapping around.
  EXPECT_EQ(core::RewardData::ToCount(Limits::max()), 2'147'483'647);
  EXPECT_EQ(core::RewardData::ToCount(Limits::min()), -2'147'483'648);
  for (const auto& [reward, mode, expected] : cases) {
    EXPECT_EQ(ui::ResDisplayHandler::GetRewardCountText(reward, mode), expected);
  }
  // The conversion must be reversible. In this pair, the sub id is the converted id without its
  // last two digits.
  EXPECT_EQ(ui::RewardDataExt::ConvertId(101, ResMainType::GameItem), 10122);
  EXPECT_EQ(ui::RewardDataExt::ParseSubId(10122), 101);
}

// Writes the events into one string, so that a single comparison checks their values, number and
// order. The subscriptions are bound to the address of this object, so it has to stay in place.
struct EventRecorder : engine::Tracked {
  EventRecorder() {
    core::Bus().Subscribe<EventResChange>(engine::Bind<&EventRecorder::OnResChange>(this));
    core::Bus().Subscribe<EventSourceTaskRedDot>(engine::Bind<&EventRecorder::OnTask>(this));
  }
  // A fall from 500 to 450 is recorded as "201:-50 ", with a space at the end.
  void OnResChange(const EventResChange& change) {
    received += fmt::format("{}:{} ", static_cast<int>(change.ResType), change.ChangeValue);
  }
  void OnTask(const EventSourceTaskRedDot&) { received += "task "; }
  std::string received;
};

class ResourcesTest : public test::PlayerTest {
 protected:
  // Puts the view on a page of its own, so that several views in one test do not share a parent.
  // The scene holds the view, and the caller gets a reference to it.
  template <class T>
  static T& Make(std::string_view address) {
    engine::SceneObject& canvas = engine::SceneObject::CreateRect("page");
    canvas.AddComponent<engine::Canvas>();
    return engine::Instantiate(*engine::FindTemplate<T>(address), &canvas);
  }
  // Looks through active children only, so a hidden text counts as missing. It throws, because a
  // reference cannot express that nothing was found.
  static const engine::Text& GetText(const engine::Component& view, std::string_view name) {
    for (const engine::Text* text : view.GetComponentsInChildren<engine::Text>()) {
      if (text->GetObject().GetName() == name) return *text;
    }
    throw std::runtime_error("the text is not shown");
  }
  EventRecorder recorder;
};

TEST_F(ResourcesTest, BalancesFollowServerAndReportChanges) {
  // The first state of the player is not a change, so it reports nothing.
  Push("game.user.base.sync", R"({"item": {"201": 500, "8": 3}})");
  EXPECT_EQ(recorder.received, "");
  Push("game.item.sync", R"({"currencyBalance": {"122": 3, "201": 450}})");
  // An equal balance is reported too, with a change of 0.
  Push("game.item.sync", R"({"currencyBalance": {"201": 450}})");
  EXPECT_EQ(recorder.received, "122:3 201:-50 201:0 ");
  // A balance equal to the price is enough, and one resource that falls short makes the whole list
  // fail.
  EXPECT_TRUE(ResHandler::ResEnough({{201, 450}, {122, 3}}));
  EXPECT_FALSE(ResHandler::ResEnough({{201, 450}, {122, 4}}));
  // The push contained 3 of item 8, yet it does not count as a balance.
  EXPECT_EQ(ResHandler::GetResCnt(8), 0);
  Push("game.user.base.sync", R"({"currency": {"201": 7}})");
  Push("game.user.base.sync", R"({"item": {"201": 400}})");
  EXPECT_EQ(ResHandler::GetResCnt(201), 400);
  EXPECT_EQ(ResHandler::GetResCnt(122), 3) << "must keep balances that the push does not contain";
}

TEST_F(ResourcesTest, PricesFollowTheBalance) {
  Push("game.item.sync", R"({"currencyBalance": {"201": 450}})");
  auto& strip = Make<ResourceCostTips>("rewards/cost_strip");
  strip.Setup(std::vector<core::RewardData>{{201, 500}});
  const engine::Text& price = GetText(strip, "rewardCount");
  // This copy keeps the colour for a balance of 450 against a price of 500. The text itself must
  // change with the pushes below, without another Setup.
  const engine::Color tooExpensive = price.GetColor();
  Push("game.item.sync", R"({"currencyBalance": {"201": 600}})");
  EXPECT_NE(price.GetColor(), tooExpensive);
  Push("game.item.sync", R"({"currencyBalance": {"201": 499}})");
  EXPECT_EQ(price.GetColor(), tooExpensive);

  auto& badge = Make<ResourceCostTipOne>("rewards/cost_badge");
  // The balance is still 499, so a price of 499 is met and 500 is not. The same badge is set up
  // repeatedly and must switch to the icon for each kind of item.
  const struct {
    core::RewardData cost;
    bool isEnough;
    const char* icon;
  } costs[] = {{{201, 499}, true, "itemIcon"},
               {{201, 500}, false, "itemIcon"},
               {{3420, 1}, true, "fashionIcon"},
               {{102, 1}, true, "animalIcon"},
               {{122, 5}, true, "raceItemIcon"}};
  for (const auto& [cost, isEnough, icon] : costs) {
    EXPECT_EQ(badge.Setup(cost), isEnough) << cost.ItemId;
    EXPECT_TRUE(badge.GetObject().Find(icon)->IsActive()) << cost.ItemId;
  }
}

TEST_F(ResourcesTest, MissingResourceLeadsToItsSource) {
  Push("event.task.sync", R"({"items": [{"taskGroupId": 4, "details": [
      {"taskGroupId": 4, "taskId": 9, "status": 1}]}]})");
  Push("game.item.res.source.sync", R"({"itemList": [{"id": 201, "redirectType": 6},
       {"id": 50132, "taskGroupId": 4, "taskId": 9}, {"id": 60132, "taskGroupId": 4, "taskId": 8}]})");
  EXPECT_FALSE(core::Context::Services<progression::TaskManager>().CheckShowTip(4));
  // The sources name group 4 but not group 5. The recorder must hold two task events by now, and
  // no change of a balance.
  core::Bus().Publish(progression::TaskGroupUpdate{4});
  core::Bus().Publish(progression::TaskGroupUpdate{5});
  EXPECT_EQ(recorder.received, "task task ");
  const auto& sources = core::Context::Services<SourceManager>();
  // Source 50132 points to task 9, which the task push contains. Source 60132 points to task 8,
  // which it does not.
  EXPECT_TRUE(sources.SkinTaskSourceRedDot(5));
  EXPECT_FALSE(sources.SkinTaskSourceRedDot(6));

  // Coins have an entry among the sources, so a dialog can lead there. Milk has none and gets just
  // a short message.
  ResSourceHandler::ResNotEnoughTip(ResType::Coin);
  EXPECT_TRUE(core::IsOpen<core::CommonMsgDialog>());
  core::Dialog<>::CloseAllDialogs();
  ResSourceHandler::ResNotEnoughTip(ResType::Milk);
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  core::Dialog<>::CloseAllDialogs();
}

TEST_F(ResourcesTest, ResourceBarFollowsTableRowOfItsScreen) {
  Push("game.item.res.source.sync", R"({"itemList": [{"id": 201, "redirectType": 6}]})");
  Push("game.item.sync", R"({"currencyBalance": {"201": 12345, "101": 7}})");
  // The bar picks its resources by the name of the page around it, so this name must match that of
  // the real dialog's copy.
  engine::SceneObject& page = engine::SceneObject::CreateRect("PvpSelectDialog(Clone)");
  page.AddComponent<engine::Canvas>();
  engine::Instantiate(*engine::FindTemplate("rewards/resource_bar"), &page);
  std::string shown;
  // Only item 201 has a source, so only its counter offers the add button: "12.3K+ " is followed
  // by "7 ".
  for (const auto* counter : page.GetComponentsInChildren<ResourceUIUpdater>()) {
    shown += GetText(*counter, "currencyText").GetText() +
             (counter->GetObject().Find("addBtn")->IsActive() ? "+ " : " ");
  }
  EXPECT_EQ(shown, "12.3K+ 7 ");
}

}  // namespace
}  // namespace racer::economy
