/*
 * Fills the gaps in a scene so that a single object can be seen by itself. PutOnStage treats
 * interface elements, which have a rect, apart from 3D objects: the former get just a flat camera,
 * the latter light, a floor and a perspective camera placed by the bounds from Measure. What it
 * adds depends on what the scene already holds, so the object must be in the scene, with its own
 * cameras and lights, before the call.
 */
#include "app/stage.h"

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr Color Background{0.996f, 0.894f, 0.78f, 1};

Bounds Measure(SceneObject& object) {
  // Starts inverted, so that the first renderer sets both corners. Without renderers min.x stays
  // above max.x, and a default box of extent 1 at the origin is returned.
  Vector3 min(std::numeric_limits<float>::max()), max(std::numeric_limits<float>::lowest());
  for (const MeshRenderer* renderer : object.GetComponentsInChildren<MeshRenderer>()) {
    const Bounds bounds = renderer->GetBounds();
    min = glm::min(min, bounds.center - bounds.extent);
    max = glm::max(max, bounds.center + bounds.extent);
  }
  return min.x > max.x ? Bounds{Vector3(0), Vector3(1)} : Bounds::Around(min, max);
}

void AddFloor(const Bounds& bounds) {
  MeshData floor{.parts = {{0, 1, 2, 0, 2, 3}}};
  const float half = glm::length(bounds.extent) * 40;
  for (const Vector2& corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
    floor.vertices.push_back({.position = Vector3(corner.x, 0, corner.y) * half});
  }
  MeshRenderer& renderer = SceneObject::Create("floor").AddComponent<MeshRenderer>();
  renderer.mesh = &Mesh::Create(std::move(floor));
  renderer.materials = {&Material::Create({.color = Background})};
  renderer.castsShadow = false;
  renderer.GetTransform().SetPosition(
      {bounds.center.x, bounds.center.y - bounds.extent.y, bounds.center.z});
}

// From the front, a little from above and the side, as large as fits.
void AddCamera(const Bounds& bounds) {
  Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
  camera.background = Background;
  camera.fieldOfView = 24;
  // The 1.1 leaves a margin around the sphere that encloses the box. On a screen narrower than
  // high the width limits the view: extent (1, 1, 1) gives radius 1.9 and distance 9, and an
  // aspect of 0.5 doubles that to 18.
  const float radius = glm::length(bounds.extent) * 1.1f;
  const float halfView = std::tan(glm::radians(camera.fieldOfView) / 2);
  const float distance = radius / (halfView * std::min(1.0f, camera.GetAspect()));
  camera.GetTransform().SetPosition(bounds.center +
                                    glm::normalize(Vector3(-0.35f, 0.28f, 1)) * distance);
  camera.GetTransform().LookAt(bounds.center);
  camera.farPlane = distance * 10;
}

}  // namespace

void PutOnStage(SceneObject& object) {
  if (object.GetRect()) {
    if (!Camera::GetAll().empty()) return;
    Camera& camera = SceneObject::Create("interface camera").AddComponent<Camera>();
    camera.isOrthographic = true;
    camera.background = Background;
    return;
  }
  if (Light::GetAll().empty()) {
    SceneObject& sun = SceneObject::Create("sun");
    sun.GetTransform().LookAt({-0.35f, -0.75f, -0.56f});
    sun.AddComponent<Light>();
    if (Atmosphere::GetAll().empty()) sun.AddComponent<Atmosphere>();
  }
  // A camera that is already there has its own framing, so neither a floor nor a second camera is
  // added.
  if (!Camera::GetAll().empty()) return;
  const Bounds bounds = Measure(object);
  AddFloor(bounds);
  AddCamera(bounds);
}

}  // namespace racer::app
