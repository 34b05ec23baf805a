/*
 * Checks the system that serves requests for instances by priority and within a limit per frame,
 * and that pools returned instances across scenes. Requests either pass a callback or are awaited
 * in a coroutine, and both carry a ticket that ties them to an owner and a slot. Tests queue
 * requests, run frames and compare how many were answered and in which order. Two further tests
 * cover objects that outlive their scene and the counting of particles in effects.
 */
#include "ui/loading/loading_system.h"

#include "engine/data/files.h"
#include "engine/effects/particle_system.h"
#include "engine/host/device.h"
#include "engine/scene/transform.h"
#include "support/engine_test.h"
#include "support/temporary_asset.h"
#include "ui/loading/dont_destroy_loader.h"
#include "ui/toolkit/particle_effect_runtime_check.h"

namespace racer::ui {
namespace {

using engine::LoadTicket;
using engine::SceneObject;

class LoadingSystemTest : public test::EngineTest {
 protected:
  // Keeps slow machines from reaching the time limit of a frame.
  LoadingSystemTest() { LoadingSystem::System().SetFrameTimeLimit(60); }

  // Counts each answer but keeps just the instances that are not null, so failures show as the
  // difference between the two numbers.
  void Ask(const std::string& address) {
    // Each request has its own slot, so that none cancels another.
    static std::uint32_t loads[64] = {};
    LoadingSystem::System().Instantiate(address, LoadTicket(owner, loads[asked++]),
                                        [this](LoadingBase* instance) {
                                          ++answers;
                                          if (instance) got.push_back(instance);
                                        });
  }

  // Requests made by Ask are tied to this object, so destroying it cancels those still pending.
  SceneObject& owner = SceneObject::Create("owner");
  int asked = 0, answers = 0;
  std::vector<LoadingBase*> got;
  test::TemporaryAsset map{"templates/maps/12.xml", "<Object name='map'><LoadingBase/></Object>"};
  // Exists as a template but has no LoadingBase, so requests for it fail.
  test::TemporaryAsset bare{"templates/maps/13.xml", "<Object name='map'/>"};
};

// Nothing is answered within the call itself. Of the 11 requests the first frame serves 10 and the
// second the last one. A new instance waits far away, at 9999, until it is given a place.
TEST_F(LoadingSystemTest, CreatesTenPerFrame) {
  for (int i = 0; i < 11; ++i) Ask("maps/12");
  EXPECT_EQ(answers, 0);
  RunFrames(1);
  EXPECT_EQ(answers, 10);
  RunFrames(1);
  EXPECT_EQ(got.size(), 11u);
  EXPECT_EQ(got[0]->GetTransform().GetPosition(), engine::Vector3(9999));
}

// In the heap, B and C lie below A, and D lies below B. When A is taken, C moves to the top, and B
// and D follow. Equal priorities are therefore not served in the order of asking, and a change of
// the queue would show here.
TEST_F(LoadingSystemTest, EqualPrioritiesAreServedInHeapOrder) {
  std::string order;
  std::uint32_t loads[4] = {};
  for (int i = 0; i < 4; ++i) {
    LoadingSystem::System().Instantiate("maps/12", LoadTicket(owner, loads[i]),
                                        [&order, i](LoadingBase*) { order += "ABCD"[i]; });
  }
  RunFrames(1);
  EXPECT_EQ(order, "ACBD");
}

TEST_F(LoadingSystemTest, ReusesLeastRecentlyReturnedFirst) {
  Ask("maps/12");
  Ask("maps/12");
  RunFrames(1);
  LoadingBase *first = got[0], *second = got[1];
  // The position is relative to the new parent, hence the check of the local one.
  second->RetPos({1, 2, 3}, {0, 90, 0}, &owner);
  EXPECT_EQ(second->GetTransform().GetLocalPosition(), engine::Vector3(1, 2, 3));
  second->Recycle();
  first->Recycle();
  // Returning it again must not move it behind the other, as it is expected first below.
  second->Recycle();
  EXPECT_EQ(second->GetTransform().GetPosition(), engine::Vector3(9999));
  // Pooled instances survive a change of scenes.
  engine::Scene::Instance().Load("none");
  RunFrames(1);
  got.clear();
  // These requests belong to an object made after the change of scenes, and not to owner.
  SceneObject& next = SceneObject::Create("next");
  std::uint32_t loads[3] = {};
  for (std::uint32_t& load : loads) {
    LoadingSystem::System().Instantiate("maps/12", LoadTicket(next, load),
                                        [this](LoadingBase* instance) { got.push_back(instance); });
  }
  RunFrames(1);
  ASSERT_EQ(got.size(), 3u);
  EXPECT_EQ(got[0], second);
  EXPECT_EQ(got[1], first);
  EXPECT_TRUE(second->Activated);
  // It has to be back in the pool, because clearing the cache is expected to destroy what is
  // pooled.
  got[0]->Recycle();
  LoadingSystem::System().ClearCache();
  EXPECT_FALSE(second->IsAlive());
}

// A template without the needed component and a missing template are both answered with null.
// After the owner is destroyed its request is dropped without an answer, so the count stays at 2.
TEST_F(LoadingSystemTest, ReportsFailuresAndDropsCanceledRequests) {
  Ask("maps/13");
  Ask("maps/99");
  RunFrames(1);
  EXPECT_EQ(answers, 2);
  EXPECT_TRUE(got.empty());
  Ask("maps/12");
  engine::Destroy(&owner);
  RunFrames(2);
  EXPECT_EQ(answers, 2);
}

// Adds the priority of a served request, or "-" when it ends without an instance. The slot and the
// text are references, so they must outlive the coroutine.
engine::Task<> Load(engine::Component& screen, std::uint32_t& loads, int priority,
                    std::string& order) {
  engine::Task<engine::Ref<LoadingBase>> loading =
      LoadingSystem::System().InstantiateAsync("maps/12", LoadTicket(screen, loads), priority);
  const engine::Ref<LoadingBase> instance = co_await loading;
  order += instance ? std::to_string(priority) : "-";
}

// The lower number is served first. The first frame gives 21 marks: one "1", one "-" and 19 times
// "2". The cancelled request thus takes no place among the 20 instances made in this frame, and
// the last "2" follows in the next.
TEST_F(LoadingSystemTest, HigherPriorityIsServedFirst) {
  std::string order;
  std::uint32_t loads[32] = {};
  for (int i = 0; i < 20; ++i) engine::StartTask(Load(LoadingSystem::System(), loads[i], 2, order));
  engine::StartTask(Load(LoadingSystem::System(), loads[20], 1, order));
  engine::StartTask(Load(LoadingSystem::System(), loads[21], 1, order));
  // Outdates the ticket of the second request with priority 1 while it is still queued.
  ++loads[21];
  RunFrames(1);
  EXPECT_EQ(order.size(), 21u);
  EXPECT_EQ(std::ranges::count(order, '1'), 1);
  EXPECT_EQ(std::ranges::count(order, '-'), 1);
  RunFrames(1);
  EXPECT_EQ(order.size(), 22u);
}

TEST_F(LoadingSystemTest, ClosingDropsPendingRequests) {
  std::string order;
  std::uint32_t loads = 0;
  // Limits requests with a callback to one per frame. The awaited request is served in the same
  // frame nevertheless.
  LoadingSystem::System().SetSyncPeakLoadCount(1);
  Ask("maps/12");
  Ask("maps/12");
  engine::StartTask(Load(LoadingSystem::System(), loads, 2, order));
  RunFrames(1);
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(order, "2");
  engine::StartTask(Load(LoadingSystem::System(), loads, 2, order));
  // The remaining callback is never called, whereas the waiting coroutine is resumed with an empty
  // result so that it can end. The system accepts new requests afterwards.
  LoadingSystem::System().Close();
  RunFrames(2);
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(order, "2-");
  Ask("maps/12");
  RunFrames(1);
  EXPECT_EQ(answers, 2);
}

TEST_F(LoadingSystemTest, PersistentObjectsAreCreatedOnce) {
  test::TemporaryAsset music{"templates/music.xml", "<Object name='music'/>"};
  test::TemporaryAsset first{
      "templates/First.xml",
      "<Object name='First'><DontDestroyLoader templates='music'/></Object>"};
  // The second visit to the scene runs its loader again, but must not add another "music" to the
  // objects that persist.
  for (int i = 0; i < 2; ++i) {
    engine::Scene::Instance().Load("First");
    RunFrames(2);
  }
  const SceneObject* made = engine::Scene::Instance().GetPersistentRoot().Find("DontDestroy");
  ASSERT_NE(made, nullptr);
  EXPECT_EQ(made->GetChildren().size(), 1u);
}

TEST_F(LoadingSystemTest, EffectsReportTheirMostParticles) {
  SceneObject& effect = SceneObject::Create("effect");
  auto& particles = effect.AddComponent<engine::ParticleSystem>();
  particles.rate = 0;
  particles.loops = false;
  particles.bursts = {{0, 50}};
  particles.lifetime = engine::Vector2(0.2f);
  auto& check = effect.AddComponent<ParticleEffectRuntimeCheck>();
  Run(0.1);
  EXPECT_EQ(check.GetParticleCount(), 50);
  Run(0.5);
  EXPECT_EQ(check.GetParticleCount(), 0);
  EXPECT_EQ(check.GetMaxParticleCount(), 50);

  auto& measured = SceneObject::Create("tool").AddComponent<ParticleEffectRuntimeCheckMgr>();
  measured.effectCount = 2;
  const std::filesystem::path results = engine::Device::GetDataFolder() / "effects.json";
  // The waits end after 1 and 2 seconds, and each lowers the number of effects still to be
  // measured. At 1.5 seconds one is left, and after 2.5 the file lists both results.
  engine::StartTask(check, check.DestroyWaitSeconds(1, results));
  engine::StartTask(check, check.DestroyWaitSeconds(2, results));
  Run(1.5);
  EXPECT_EQ(measured.effectCount, 1);
  Run(1);
  EXPECT_EQ(engine::ReadFile(results),
            R"({"effectPath":["effect","effect"],"effectCount":[50,50]})");
}

}  // namespace
}  // namespace racer::ui
