// Compares features of the engine with the plain code that they replace. Prints the ratios, and
// fails if a ratio exceeds its limit.
#include <fmt/core.h>

#include "bench/measure.h"
#include "engine/base/delegate.h"
#include "engine/loop/engine.h"
#include "engine/physics/queries.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/scene.h"
#include "engine/tween/tween.h"

namespace racer::engine {
namespace {

using namespace bench;

// The sum needs 64 bits: one run adds 0 to 9,999, which is 49,995,000, and 30 runs for each of the
// two measurements make 2,999,700,000, more than a 32-bit int can hold.
struct Receiver {
  virtual ~Receiver() = default;
  virtual void Receive(int value) { sum += value; }
  std::int64_t sum = 0;
};

// Both sides reach the same 100 receivers through the same virtual method, so the ratio shows only
// what the event costs beyond a loop over std::function. The receivers are declared first and thus
// destroyed last, because the event and the calls keep plain pointers to them.
void CompareEvents() {
  constexpr int Subscribers = 100, Raises = 10'000;
  std::vector<std::unique_ptr<Receiver>> receivers;
  Event<int> event;
  std::vector<std::function<void(int)>> calls;
  for (int i = 0; i < Subscribers; ++i) {
    // The pointer stays valid while the vector grows, since only the unique_ptr moves.
    Receiver* receiver = receivers.emplace_back(std::make_unique<Receiver>()).get();
    event += Bind<&Receiver::Receive>(receiver);
    calls.emplace_back([receiver](int value) { receiver->Receive(value); });
  }
  const double raised = MeasureTime([&] {
    for (int i = 0; i < Raises; ++i) event(i);
  });
  const double called = MeasureTime([&] {
    for (int i = 0; i < Raises; ++i) {
      for (const auto& call : calls) call(i);
    }
  });
  Report("time to raise an event / to call in a loop", raised / called, 1.5);
}

// Does almost nothing per update, so that the cost of reaching the method dominates the measured
// time.
class Mover : public Component {
 public:
  void OnUpdate() override { sum += 1; }
  float sum = 0;
};

void CompareUpdates() {
  constexpr int Count = 10'000;
  Engine engine(MakeNullHost());
  std::vector<Component*> movers;
  for (int i = 0; i < Count; ++i) movers.push_back(&SceneObject::Create("m").AddComponent<Mover>());
  // Keeps the first frame after the movers' creation out of the measurement.
  engine.RunFrame(0.016);
  // Calls RunUpdates instead of RunFrame, so that the other work of a frame does not count.
  const double updated = MeasureTime([&] {
    for (int i = 0; i < 10; ++i) Scene::Instance().RunUpdates();
  });
  const double called = MeasureTime([&] {
    for (int i = 0; i < 10; ++i) {
      for (Component* mover : movers) mover->OnUpdate();
    }
  });
  Report("time for 10,000 updates / for their virtual calls", updated / called, 2);
}

void CountAllocations() {
  Engine engine(MakeNullHost());
  SceneObject& ground = SceneObject::Create("ground");
  ground.AddComponent<BoxCollider>().SetSize({100, 1, 100});
  SceneObject& ball = SceneObject::Create("ball");
  ball.AddComponent<SphereCollider>().SetRadius(1);
  ball.AddComponent<RigidBody>();
  SceneObject::Create("zone").AddComponent<SphereCollider>().SetIsTrigger(true);
  for (int i = 0; i < 1000; ++i) SceneObject::Create("m").AddComponent<Mover>();
  for (int i = 0; i < 100; ++i) Tween::Scale(SceneObject::Create("t"), 2, 1000);
  for (int i = 0; i < 100; ++i) engine.RunFrame(0.016);
  std::size_t before = allocations;
  for (int i = 0; i < 100; ++i) engine.RunFrame(0.016);
  Report("allocations in 100 frames without changes", static_cast<double>(allocations - before), 0);
  RayHit hit;
  // Read again, because the frames and the report above may have allocated.
  before = allocations;
  bool isHit = true;
  for (int i = 0; i < 100; ++i) isHit &= Raycast({{0, 3, 0}, {0, -1, 0}}, hit, 10);
  // A single miss turns the result into 1e9, so raycasts that find nothing cannot pass as free of
  // allocations.
  Report("allocations in 100 raycasts", isHit ? static_cast<double>(allocations - before) : 1e9, 0);
}

}  // namespace
}  // namespace racer::engine

int main() {
  racer::engine::CompareEvents();
  racer::engine::CompareUpdates();
  racer::engine::CountAllocations();
  return racer::engine::isWithinLimits ? 0 : 1;
}
