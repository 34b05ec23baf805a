#include "app/exhibit.h"

#include <fmt/ranges.h>

#include "engine/animation/animator.h"
#include "engine/data/assets.h"
#include "engine/data/templates.h"
#include "engine/model/athlete.h"
#include "engine/model/model.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/copy.h"
#include "engine/ui/canvas.h"
#include "race/stage/path_creator.h"
#include "race/stage/path_export.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr Color Background{0.996f, 0.894f, 0.78f, 1};

// Returns a new canvas as the parent of an interface element, or null if the object needs none.
SceneObject* CreateCanvasFor(const SceneObject& source) {
  if (!source.GetRect() || source.GetComponent<Canvas>()) return nullptr;
  return &SceneObject::CreateRect("canvas").AddComponent<Canvas>().GetObject();
}

// Shows the line of a track, for map designers. Tilts it towards the camera, and enlarges the marks
// on a long track so that they remain visible.
SceneObject& ShowTrack(const std::string& name) {
  SceneObject& track = SceneObject::Create(name);
  track.AddComponent<race::PathCreator>().path = name;
  auto& points = track.AddComponent<race::PathExport>();
  points.fitterOnCal = false;
  points.drawExportPointRadius =
      std::max(1.0f, track.Require<race::PathCreator>().GetPath().GetLength() / 120);
  points.CalPoints(3 * points.drawExportPointRadius);
  MeshRenderer& renderer = track.AddComponent<MeshRenderer>();
  renderer.mesh = &Mesh::Create(points.DrawExportPoints());
  renderer.materials = {&Material::Create({})};
  track.GetTransform().SetLocalEuler({55, 0, 0});
  return track;
}

SceneObject* Make(const std::string& name) {
  if (const SceneObject* source = FindTemplate(name)) {
    return &Instantiate(*source, CreateCanvasFor(*source));
  }
  if (FindModel(name)) return &CreateModel(name).GetObject();
  if (HasAsset<AthleteSpecies>(name)) {
    Athlete& athlete = SceneObject::Create(name).AddComponent<Athlete>();
    athlete.Show(name);
    return &athlete.GetObject();
  }
  if (race::LoadBezierPath(name)) return &ShowTrack(name);
  return nullptr;
}

void PlayState(SceneObject& object, const std::string& state) {
  std::vector<std::string> names;
  if (auto* animator = object.GetComponentInChildren<Animator>()) {
    for (const AnimationState& known : animator->GetStates()) names.push_back(known.name);
    animator->Play(state);
  }
  if (std::ranges::count(names, state) > 0) return;
  throw std::runtime_error(fmt::format("{} has no state \"{}\"; there are: {}", object.GetName(),
                                       state, fmt::join(names, ", ")));
}

void AddFloor(const Bounds& bounds, float size) {
  MeshData floor{.parts = {{0, 1, 2, 0, 2, 3}}};
  for (const Vector2& corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
    floor.vertices.push_back({.position = Vector3(corner.x, 0, corner.y) * size});
  }
  MeshRenderer& renderer = SceneObject::Create("floor").AddComponent<MeshRenderer>();
  renderer.mesh = &Mesh::Create(std::move(floor));
  renderer.materials = {&Material::Create({.color = Background})};
  renderer.castsShadow = false;
  renderer.GetTransform().SetPosition(
      {bounds.center.x, bounds.center.y - bounds.extent.y, bounds.center.z});
}

// Places a camera in front of the object, slightly above and to the side, as close as possible with
// everything in view. Returns the distance.
float AddCamera(const Bounds& bounds) {
  Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
  camera.background = Background;
  camera.fieldOfView = 24;
  const Vector3 way = glm::normalize(Vector3(-0.35f, 0.28f, 1));
  const Quaternion toCamera = glm::conjugate(LookRotation(-way));
  const float halfView = std::tan(glm::radians(camera.fieldOfView) / 2) * 0.8f;
  float distance = 0;
  for (int corner = 0; corner < 8; ++corner) {
    const Vector3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
    const Vector3 seen = toCamera * (side * bounds.extent);
    const float reach = std::max(std::abs(seen.y), std::abs(seen.x) / camera.GetAspect());
    distance = std::max(distance, reach / halfView - seen.z);
  }
  camera.GetTransform().SetPosition(bounds.center + way * distance);
  camera.GetTransform().LookAt(bounds.center);
  camera.farPlane = distance * 10;
  return distance;
}

void AddLight() {
  SceneObject& sun = SceneObject::Create("sun");
  sun.GetTransform().LookAt({-0.35f, -0.75f, -0.56f});
  sun.AddComponent<Light>();
  sun.AddComponent<Atmosphere>();
}

// Whether the camera draws to the screen, not to a texture for a window in the interface.
bool ShowsOnScreen(const Camera* camera) { return !camera->target; }

void AddMissingParts(SceneObject& object) {
  if (Light::GetAll().empty() && !object.GetRect()) AddLight();
  if (std::ranges::any_of(Camera::GetAll(), &ShowsOnScreen)) return;
  if (object.GetRect()) {
    Camera& camera = SceneObject::Create("interface camera").AddComponent<Camera>();
    camera.isOrthographic = true;
    camera.background = Background;
    return;
  }
  Bounds bounds = MeasureModel(object);
  if (bounds.extent == Vector3(0)) bounds = {Vector3(0, 1, 0), Vector3(1)};
  const float distance = AddCamera(bounds);
  AddFloor(bounds, distance * 5);
  // Fades the far end of the floor into the background.
  for (Atmosphere* air : Atmosphere::GetAll()) {
    air->fogColor = Background;
    air->fogNear = distance * 1.2f;
    air->fogFar = distance * 2.5f;
  }
}

}  // namespace

SceneObject* Exhibit(const std::string& name, const std::string& state) {
  SceneObject* object = Make(name);
  if (!object) return nullptr;
  if (!state.empty()) PlayState(*object, state);
  // Builds the meshes now, because the picture may be drawn before a worker has built them.
  for (Athlete* athlete : object->GetComponentsInChildren<Athlete>()) {
    athlete->ShowDetail(AthleteDetail::Fine);
  }
  AddMissingParts(*object);
  return object;
}

}  // namespace racer::app
