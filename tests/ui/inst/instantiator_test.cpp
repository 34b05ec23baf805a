/*
 * Checks that objects are made from templates a few per frame, that returned objects are reused,
 * and that slow or closed loads come to an end. Each request runs in a coroutine of its own that
 * adds one letter to a log: "o" for an object, "-" for none and "x" for a cancelled request. Tests
 * run some frames and then take the log, which shows what was answered by that time and in which
 * order.
 */
#include "ui/inst/instantiator.h"

#include "engine/data/templates.h"
#include "engine/scene/transform.h"
#include "support/asset_text.h"
#include "support/engine_test.h"

namespace racer::ui {
namespace {

using engine::LoadTicket;
using engine::SceneObject;

// Answers only when it is told to.
struct SlowPipeline : LoadPipeline {
  // The test keeps its own completion, and setting that one also releases the waits on this copy.
  explicit SlowPipeline(engine::Completion<> answer) : answer(std::move(answer)) {}
  engine::Task<Template> InternalLoadAsset(std::string, std::stop_token token) override {
    co_await answer.OrCanceled(token);
    co_return engine::FindTemplate("lamp");
  }
  engine::Completion<> answer;
};

class InstantiatorTest : public test::EngineTest {
 protected:
  // The log and the last object are references into the fixture, so they must outlive the
  // coroutine, which may end several frames later.
  static engine::Task<> Await(Instantiator& maker, std::string address, LoadTicket ticket,
                              Instantiator::Place place, std::string& log,
                              engine::Ref<SceneObject>& last) {
    try {
      engine::Task<engine::Ref<SceneObject>> making =
          maker.Instantiate(std::move(address), std::move(ticket), std::move(place));
      const engine::Ref<SceneObject> made = co_await making;
      if (made) last = made;
      log += made ? "o" : "-";
    } catch (const engine::TaskCanceled&) {
      log += "x";
    }
  }
  // Each request takes the next of the 32 slots, so that it does not outdate an earlier one. A
  // test can outdate a request itself by raising its slot.
  void Ask(const std::string& address, Instantiator::Place place = {}) {
    engine::StartTask(
        Await(maker, address, LoadTicket(maker, loads[asked++]), std::move(place), log, last));
  }
  std::string Take() { return std::exchange(log, {}); }

  Instantiator& maker = Instantiator::Instance();
  std::uint32_t loads[32] = {};
  int asked = 0;
  std::string log;
  engine::Ref<SceneObject> last;
  test::AssetText lamp{"templates/lamp.xml", "<Object name='lamp'/>"};
};

// With a limit of 2, three requests take one frame more than two would. The empty address is
// answered at once, before a frame runs.
TEST_F(InstantiatorTest, MakesAFewAFrameAndHandsOutWhatCameBack) {
  maker.peakLoad = 2;
  for (int i = 0; i < 3; ++i) Ask("lamp");
  Ask("");
  EXPECT_EQ(Take(), "-");
  RunFrames(2);
  EXPECT_EQ(Take(), "oo");
  RunFrames(1);
  EXPECT_EQ(Take(), "o");
  Ask("none");
  RunFrames(2);
  EXPECT_EQ(Take(), "-");

  const engine::Ref<SceneObject> first = last;
  maker.Recycle(*first);
  // Returning the object twice must not store it twice; otherwise the request at the end would
  // receive it again while it is in use.
  maker.Recycle(*first);
  EXPECT_FALSE(first->IsActive());
  SceneObject& room = SceneObject::Create("room");
  // A returned object is handed out without running a frame, and gets the new position and parent.
  Ask("lamp", {.position = {1, 2, 3}, .parent = &room});
  EXPECT_EQ(Take(), "o");
  EXPECT_EQ(last, first);
  EXPECT_TRUE(first->IsActive());
  EXPECT_EQ(first->GetParent(), &room);
  EXPECT_EQ(first->GetTransform().GetPosition(), engine::Vector3(1, 2, 3));
  Ask("lamp");
  RunFrames(3);
  EXPECT_NE(last, first);
}

// The load is still pending after 9.5 seconds and given up by 10.5, with an empty result. Closing
// instead cancels both the request that is already loading and the one just made.
TEST_F(InstantiatorTest, SlowLoadsEnd) {
  engine::Completion<> answer;
  maker.SetLoadPipeline(std::make_unique<SlowPipeline>(answer));
  Ask("lamp");
  Run(9.5);
  EXPECT_EQ(Take(), "");
  Run(1);
  EXPECT_EQ(Take(), "-");

  Ask("lamp");
  RunFrames(2);
  Ask("lamp");
  maker.Close();
  RunFrames(2);
  EXPECT_EQ(Take(), "xx");

  Ask("lamp");
  Ask("lamp");
  // Outdates the second request, which therefore ends with "-", while the first waits for the
  // answer and gets its object.
  ++loads[asked - 1];
  RunFrames(2);
  answer.Set();
  RunFrames(3);
  EXPECT_EQ(Take(), "-o");
}

engine::Task<> Preload(Instantiator& maker, std::vector<std::string> addresses, std::string& log) {
  engine::Task<bool> loading = maker.Preload(std::move(addresses));
  log += co_await loading ? "all " : "some ";
}

// An empty list counts as fully loaded, and one missing template is enough for "some".
TEST_F(InstantiatorTest, LoadsAhead) {
  for (const std::vector<std::string>& addresses :
       std::vector<std::vector<std::string>>{{}, {"lamp"}, {"lamp", "none"}}) {
    engine::StartTask(Preload(maker, addresses, log));
    RunFrames(3);
  }
  EXPECT_EQ(log, "all all some ");
}

}  // namespace
}  // namespace racer::ui
