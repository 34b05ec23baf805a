// Measures a shop with 200 goods: how long it takes to open, and the time per frame while the
// player scrolls through it.
#include "bench/measure.h"
#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "economy/shop/shop_dialog.h"
#include "engine/data/templates.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"
#include "engine/scene/copy.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_content.h"
#include "engine/widgets/scroll_view.h"
#include "net/db/db.h"
#include "net/push/push_msg_controller.h"
#include "net/push/receive_push.h"

namespace racer::economy {
namespace {

using namespace bench;

// These give five tabs. The count must stay a multiple of the section size, because FillShop
// closes a tab's JSON only after its last full section.
constexpr int GoodsCount = 200, GoodsPerSection = 40;
constexpr double Frame = 1.0 / 60;

void SignIn() {
  engine::SceneObject& bus = engine::SceneObject::Create("bus");
  bus.AddComponent<core::EventBusObj>().MyEventBus = &bus.AddComponent<core::EngineEventBus>();
  core::TimeKit::SetupServerTimeGetter(&core::TimeKit::GetCurrentUnixTimeStamp);
  net::DB::New("bench");
  core::PlayerServices::Startup();
}

// Mixes goods with different prices, limits, discounts and contents, as in the real shop.
void FillShop() {
  std::string goods, tabs;
  for (int i = 0; i < GoodsCount; ++i) {
    // The remainders mix the cases independently. For i = 5 the goods have id 6, price 50, one
    // purchase left, discount 20 and item 101; for i = 0 the price is 0 and buyLeft is -1.
    goods += fmt::format(
        R"({}{{"goodsId": {}, "styleId": "item", "price": {{"itemId": 201, "itemCnt": {}}},
          "buyLeft": {}, "maxCnt": 5, "discount": {}, "display": [{{"itemId": {}, "itemCnt": 50}}]}})",
        i ? "," : "", i + 1, i * 10, i % 3 - 1, i % 5 ? 0 : 20, i % 2 ? 101 : 1301);
    // The first goods of a section open a tab: i = 40 starts tab 2 with window 102.
    if (i % GoodsPerSection == 0) {
      const int tab = i / GoodsPerSection + 1;
      tabs += fmt::format(R"({}{{"tabId": {}, "tabType": 1, "styleId": "list", "displayNavbar": 1,
        "windows": [{{"windowId": {}, "styleId": "grid", "goodsIds": [)",
                          i ? "," : "", tab, 100 + tab);
    }
    // Adds the id to the open window, followed by a comma or, after the section's last goods, by
    // the brackets that close the window and the tab. So i = 39 adds "40]}]}".
    tabs += fmt::format("{}{}", i + 1, (i + 1) % GoodsPerSection ? "," : "]}]}");
  }
  // The tabs refer to goods only by id, so the goods are sent first.
  net::ReceivePush("shop.goods.sync", R"({"goods": [)" + goods + "]}");
  net::ReceivePush("game.shop.sync", R"({"tabs": [)" + tabs + "]}");
}

// Returns the real time taken, in milliseconds, while the game's clock moves on by exactly one
// frame however long the work lasts. Refreshing the canvas here includes its content in the
// measurement.
double RunFrame(engine::Engine& engine, engine::Canvas& canvas) {
  const auto start = std::chrono::steady_clock::now();
  engine::Time::AdvanceManualClock(Frame);
  engine.RunFrame(Frame);
  canvas.GetContent().Refresh();
  const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
  return taken.count();
}

int Run() {
  engine::Time::UseManualClock(1'767'268'800'000);
  engine::Engine engine(engine::MakeNullHost());
  SignIn();
  FillShop();
  engine::SceneObject& root = engine::SceneObject::CreateRect("root");
  engine::Canvas& canvas = root.AddComponent<engine::Canvas>();
  // Starts before the template is looked up, so the first opening includes finding it, copying it
  // and running one frame.
  const auto begin = std::chrono::steady_clock::now();
  auto& shop = engine::Instantiate(*engine::FindTemplate<ShopDialog>("Dialogs/ShopDialog"), &root);
  shop.Open();
  RunFrame(engine, canvas);
  const std::chrono::duration<double, std::milli> opening =
      std::chrono::steady_clock::now() - begin;
  // Lets half a second of game time pass, so that work left over from opening does not count as
  // scrolling.
  for (int i = 0; i < 30; ++i) RunFrame(engine, canvas);

  auto& scroll = *shop.GetObject().Find("scrollView")->GetComponent<engine::ScrollView>();
  std::vector<double> frames;
  for (int i = 0; i < 600; ++i) {
    // Moves evenly from 1 towards 0 in 600 frames, or ten seconds of game time; frame 300 is at
    // 0.5.
    scroll.SetVerticalPosition(1 - static_cast<float>(i) / 600);
    frames.push_back(RunFrame(engine, canvas));
  }
  // The median and the percentile below are read by index, 300 and 570 of 600, which needs
  // ascending order.
  std::ranges::sort(frames);
  const engine::GraphicBatch& batch = canvas.GetContent().GetBatch();
  Report("draw calls", static_cast<double>(batch.GetDrawCallCount()), 60);
  Report("vertices, thousands", static_cast<double>(batch.GetVertexCount()) / 1000, 100);
  double rest = 1e9;
  // Keeps the fastest of 60 frames in which nothing was scrolled, so that a chance interruption by
  // the system does not count.
  for (int i = 0; i < 60; ++i) rest = std::min(rest, RunFrame(engine, canvas));
  Report("opening the shop for the first time, ms", opening.count(), 150);
  // The dialog already exists, so this leaves out finding and copying the template. The comma
  // joins the opening and its first frame in one measurement.
  const double again = MeasureTime([&] { shop.Open(), RunFrame(engine, canvas); }) * 1000;
  Report("opening the shop again, ms", again, 1000.0 / 60);
  Report("frame while scrolling, median, ms", frames[frames.size() / 2], 4);
  Report("frame while scrolling, 95th percentile, ms", frames[frames.size() * 95 / 100],
         1000.0 / 60);
  Report("frame without changes, ms", rest, 1);
  return isWithinLimits ? 0 : 1;
}

}  // namespace
}  // namespace racer::economy

int main() { return racer::economy::Run(); }
