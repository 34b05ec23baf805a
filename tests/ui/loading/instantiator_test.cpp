/*
 * Checks an instantiator that makes objects a few per frame, pools the returned ones, clears the
 * pool in steps and gives up stuck loads. Each request is awaited in its own coroutine, which adds
 * "+" for an object, "-" for none or "x" for a cancelled request, and stores what it got,
 * including null. Tests compare these marks after a given number of frames.
 */
#include "ui/loading/instantiator.h"

#include "engine/scene/scene.h"
#include "engine/scene/transform.h"
#include "support/engine_test.h"
#include "support/temporary_asset.h"

namespace racer::ui {
namespace {

using engine::Ref;
using engine::SceneObject;

class Guest : public engine::Component, public IInstantiated {
 public:
  // Counts the calls, so that a test can see that the components of a returned object are told.
  void Recycle() override { ++timesGivenBack; }
  int timesGivenBack = 0;
  BOOST_DESCRIBE_CLASS(Guest, (Component), (), (), ())
};
RACER_COMPONENT(Guest);

// A pipeline whose templates never finish loading.
class Nowhere : public LoadPipeline {
  engine::Task<Template> InternalLoadAsset(std::string, std::stop_token token) override {
    // Nothing sets this completion, so the wait ends only when the token is cancelled.
    const engine::Completion<Template> never;
    co_return co_await never.OrCanceled(token);
  }
};

class InstantiatorTest : public test::EngineTest {
 protected:
  // The address is taken by value, so that it lives in the coroutine while the request waits.
  static engine::Task<> Order(InstantiatorTest* test, std::string address,
                              Instantiator::Pose pose) {
    try {
      engine::Task<Ref<SceneObject>> making = test->maker.Instantiate(address, pose);
      const Ref<SceneObject> made = co_await making;
      test->got.push_back(made);
      test->received += made ? "+" : "-";
    } catch (const engine::TaskCanceled&) {
      test->received += "x";
    }
  }
  void Ask(const std::string& address, Instantiator::Pose pose = {}) {
    engine::StartTask(Order(this, address, pose));
  }
  std::string Take() { return std::exchange(received, {}); }

  Instantiator& maker = Instantiator::Instance();
  std::vector<Ref<SceneObject>> got;
  std::string received;
  test::TemporaryAsset guest{"templates/guest.xml", "<Object name='any'><Guest/></Object>"};
};

TEST_F(InstantiatorTest, CreatesFewPerFrameAndReusesReturnedOnes) {
  maker.peakLoad = 2;
  SceneObject& room = SceneObject::Create("room");
  for (int i = 0; i < 3; ++i) Ask("guest", {.position = {1, 2, 3}, .parent = &room});
  // The empty address is answered at once. The unknown one waits its turn behind the three guests,
  // so its "-" comes in the second frame, after the third "+".
  Ask("");
  Ask("nobody");
  EXPECT_EQ(Take(), "-");
  RunFrames(1);
  EXPECT_EQ(Take(), "++");
  RunFrames(1);
  EXPECT_EQ(Take(), "+-");
  const Ref<SceneObject> first = got[1];
  // The object is named after its address, and not "any" as in the template.
  EXPECT_EQ(first->GetName(), "guest");
  EXPECT_EQ(first->GetParent(), &room);

  maker.Recycle(*first);
  // The component is told both times, but the object enters the pool once: of the next two
  // requests the first receives it at once, and the other has to wait for a new object.
  maker.Recycle(*first);
  EXPECT_FALSE(first->IsActive());
  EXPECT_EQ(first->GetComponent<Guest>()->timesGivenBack, 2);
  got.clear();
  Ask("guest", {.position = {4, 5, 6}});
  Ask("guest");
  EXPECT_EQ(Take(), "+");
  EXPECT_EQ(got[0], first);
  EXPECT_TRUE(first->IsActive());
  EXPECT_EQ(first->GetTransform().GetPosition(), engine::Vector3(4, 5, 6));
  RunFrames(1);
  EXPECT_NE(got[1], first);

  for (const Ref<SceneObject>& object : std::vector(got)) maker.Recycle(*object);
  // Two objects are in the pool. The first step destroys one and returns false because another is
  // left, and the second empties the pool. A reference to a destroyed object compares equal to
  // null.
  EXPECT_FALSE(maker.ClearByStep(1));
  EXPECT_EQ(first, nullptr);
  EXPECT_TRUE(maker.ClearByStep(1));
}

// The limit lies between 9.9 and 10.2 seconds. A timeout yields an empty result, whereas closing
// cancels both the load under way and the request still queued.
TEST_F(InstantiatorTest, StuckLoadsTimeOut) {
  maker.Init(Instantiator::TimeSliced, std::make_shared<Nowhere>());
  Ask("guest");
  Run(9.9);
  EXPECT_EQ(Take(), "");
  Run(0.3);
  EXPECT_EQ(Take(), "-");
  Ask("guest");
  RunFrames(1);
  Ask("guest");
  maker.Close();
  RunFrames(2);
  EXPECT_EQ(Take(), "xx");
}

}  // namespace
}  // namespace racer::ui
