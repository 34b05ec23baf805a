/*
 * Shows athletes who run along a generated track, with a camera that follows them. Setup builds
 * the scenery, the runners and the camera, and then places them once. After that, OnUpdate moves
 * runners and camera along the same line function that shaped the scenery, so they stay on the
 * track.
 */
#include "app/running_show.h"

#include "engine/loop/time.h"
#include "engine/model/athlete.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr float TrackLength = 300, TrackWidth = 12, Speed = 7;

// Straight at first, then swinging from side to side.
TrackPoint SwingingLine(float distance) {
  const float bend = std::max(0.0f, distance - 20) / 60;
  TrackPoint point;
  point.position = {18 * (1 - std::cos(bend)), 0, distance};
  // 0.3 is 18 / 60, the slope of the sideways curve above, so the athletes face exactly where the
  // line leads. Change these numbers together.
  point.forward = glm::normalize(Vector2(0.3f * std::sin(bend), 1));
  return point;
}

}  // namespace

void RunningShow::Setup(const std::string& theme) {
  line = SwingingLine;
  Scenery& scenery = SceneObject::Create("scenery", &GetObject()).AddComponent<Scenery>();
  scenery.theme = theme;
  scenery.width = TrackWidth;
  scenery.Build(line, TrackLength);
  scenery.PlaceAcross("StartArch", 34);

  const struct {
    const char* species;
    float lane, start;
  } field[] = {{"Vivi", 0.6f, 6},    {"Clover", -4, 9},    {"BigP", 3.2f, 11.5f},
               {"Cat", 0.3f, 16},    {"Taro", -2.2f, 13},  {"Lando", 4.6f, 19},
               {"Nicholas", -3, 22}, {"Pudding", 1.8f, 25}};
  for (const auto& [species, lane, start] : field) AddRunner(species, lane, start);

  // OnUpdate does nothing until the camera is set, so the camera has to exist before the call
  // below.
  camera = &SceneObject::Create("camera", &GetObject()).AddComponent<Camera>();
  camera->fieldOfView = 50;
  OnUpdate();
}

void RunningShow::AddRunner(const char* species, float lane, float start) {
  Athlete& athlete = SceneObject::Create(species, &GetObject()).AddComponent<Athlete>();
  athlete.Show(species);
  if (auto* animator = athlete.GetComponent<Animator>()) {
    // Different offsets keep the athletes out of step: a start of 6 gives 0.22, and 9 gives 0.33.
    animator->Play("Run", std::fmod(start * 0.37f, 1.0f));
  }
  runners.push_back({&athlete.GetTransform(), lane, start, Speed});
}

void RunningShow::Place(Transform& object, float distance, float lane) const {
  const TrackPoint point = line(distance);
  object.SetPosition(point.Beside(lane));
  object.SetRotation(LookRotation(Vector3(point.forward.x, 0, point.forward.y)));
}

void RunningShow::OnUpdate() {
  if (!camera) return;
  seconds += Time::Delta();
  // Starts over after 220 units, about 31 seconds. The foremost runner starts at 25 and so gets to
  // 245 at most, with 55 units of track still ahead.
  const float run = std::fmod(seconds * Speed, TrackLength - 80);
  for (const Runner& runner : runners) Place(*runner.place, runner.start + run, runner.lane);
  Transform& eye = camera->GetTransform();
  Place(eye, run - 1, 0);
  // Place has just set position and rotation anew, so the lift and the tilt do not add up from
  // frame to frame.
  eye.SetPosition(eye.GetPosition() + Vector3(0, 4.4f, 0));
  eye.Rotate({12, 0, 0});
}

RunningShow& ShowRunners(const std::string& theme) {
  RunningShow& show = SceneObject::Create("show").AddComponent<RunningShow>();
  show.Setup(theme);
  return show;
}

}  // namespace racer::app
