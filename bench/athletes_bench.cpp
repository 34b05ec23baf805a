/*
 * Drives eight runners through whole engine frames and compares the median wall time and the
 * median allocation count of a frame with their limits. MakeField runs once main has created the
 * engine. One lambda moves the runners and the camera and runs the frame, both in the warm-up and
 * in the 600 measured frames, so the two do the same work. The exit code is 1 if either median is
 * over its limit.
 */
#include <algorithm>
#include <vector>

#include "bench/count_allocations.h"
#include "bench/measure.h"
#include "engine/data/templates.h"
#include "engine/loop/engine.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/copy.h"
#include "race/athlete/athlete_runner.h"

namespace {

using namespace racer;
using race::RunType;
using race::SkillFlagType;

constexpr float Frame = 1 / 60.0f, Speed = 8;

// Half of the field sprints, and the other half uses skills.
std::vector<race::AthleteRunner*> MakeField() {
  std::vector<race::AthleteRunner*> field;
  for (const char* species :
       {"Lando", "Cat", "Vivi", "Hippo", "Bull", "RedPanda", "Giraffe", "Taro"}) {
    const auto* source =
        engine::FindTemplate<race::AthleteRunner>(std::string("athletes/models/") + species);
    race::AthleteRunner& model = engine::Instantiate(*source);
    // Lanes 0 to 7 spread the runners from x = -5 to 5.5 and from z = 0 to 4.9.
    const auto lane = static_cast<float>(field.size());
    model.GetTransform().SetPosition({lane * 1.5f - 5, 0, lane * 0.7f});
    model.InitData({.ModelId = 102}, false);
    model.RunSpeed = Speed;
    // The size is still this runner's own index, because push_back comes last: 0, 2, 4 and 6
    // sprint.
    const bool isSprinting = field.size() % 2 == 0;
    model.ChangeSkillType(isSprinting ? SkillFlagType::SkillNormal : SkillFlagType::SkillEnter, 0);
    model.ChangeRunType(RunType::Sprint);
    model.StartRun();
    field.push_back(&model);
  }
  return field;
}

}  // namespace

// Measures the time per frame of eight athletes with all their effects: animation, particles,
// ribbons and draw calls. The work of the graphics card is not included.
int main() {
  constexpr double MaxSeconds = 0.001;
  constexpr int Frames = 600;
  setenv("GALLIUM_NOOP", "1", 1);  // the driver accepts all calls but draws nothing
  engine::Engine engine(engine::MakeOffscreenHost({1080, 1920}));
  engine::SceneObject::Create("sun").AddComponent<engine::Light>();
  auto& camera = engine::SceneObject::Create("camera").AddComponent<engine::Camera>();
  const auto field = MakeField();
  float distance = 0;
  const auto run = [&] {
    // Adds 8 / 60, about 0.133, per frame. Each runner's z grows by the same step, so the camera
    // keeps pace with the field.
    distance += Speed * Frame;
    for (race::AthleteRunner* athlete : field) {
      engine::Transform& transform = athlete->GetTransform();
      transform.SetPosition(transform.GetPosition() + engine::Vector3(0, 0, Speed * Frame));
      athlete->UpdateRunAnimatorSpeed();
    }
    camera.GetTransform().SetPosition({0, 4, distance - 8});
    camera.GetTransform().LookAt({0, 1, distance + 2});
    engine.RunFrame(Frame);
  };
  for (int i = 0; i < 300; ++i) run();

  std::vector<double> seconds;
  std::vector<std::size_t> allocations;
  for (int i = 0; i < Frames; ++i) {
    // The count also includes the few frames in which `seconds` itself has to grow. They are too
    // rare among 600 to move the median.
    const std::size_t before = bench::threadAllocations;
    const auto start = std::chrono::steady_clock::now();
    run();
    seconds.push_back(
        std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    allocations.push_back(bench::threadAllocations - before);
  }
  std::ranges::sort(seconds);
  std::ranges::sort(allocations);
  bench::Report("frame with 8 athletes and their effects, median, ms", seconds[Frames / 2] * 1000,
                MaxSeconds * 1000);
  bench::Report("allocations per frame, median", static_cast<double>(allocations[Frames / 2]), 0);
  return bench::isWithinLimits ? 0 : 1;
}
