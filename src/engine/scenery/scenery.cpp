#include "engine/scenery/scenery.h"

#include "engine/base/log.h"
#include "engine/data/assets.h"
#include "engine/data/templates.h"
#include "engine/model/model.h"
#include "engine/render/light.h"
#include "engine/scenery/land.h"
#include "engine/scenery/track_mesh.h"

namespace racer::engine {

RACER_COMPONENT(Scenery);
RACER_TEMPLATE_CHECK(Scenery, [](const Scenery& scenery) {
  return FindTheme(scenery.theme) ? std::string() : "there is no theme \"" + scenery.theme + "\"";
});

namespace {

// The line with straight ends.
TrackLine Prolong(const TrackLine& line, float length) {
  return [line, length](float distance) {
    const float inside = std::clamp(distance, 0.0f, length);
    TrackPoint point = line(inside);
    point.position += Vector3(point.forward.x, 0, point.forward.y) * (distance - inside);
    return point;
  };
}

float GetYaw(const TrackPoint& point) {
  return std::atan2(point.forward.x, point.forward.y) * 180 / Pi;
}

}  // namespace

Scenery::~Scenery() {
  for (const auto& asset : assets) Destroy(asset);
}

void Scenery::Clear() {
  for (const auto& object : std::exchange(objects, {})) Destroy(object);
  for (const auto& asset : std::exchange(assets, {})) Destroy(asset);
}

void Scenery::Build(const TrackLine& newLine, float length) {
  Clear();
  const Theme* look = FindTheme(theme);
  if (!look) return LogError("there is no theme \"" + theme + "\"");
  line = Prolong(newLine, length);
  // Metres of track outside the race. A round one closes and does not lie upon itself.
  constexpr float Near = 40, Before = 40, Beyond = 60;
  const float gap = glm::distance(line(length).position, line(0).position);
  isRound = gap < Near;
  const float from = isRound ? 0 : -Before, to = length + (isRound ? gap : Beyond);
  const Land land(line, from, to, width);
  track = &ShowMesh("Track", MakeTrackMesh(look->track, line, from, to, width));
  ground = &ShowMesh("Ground", land.MakeMesh(look->ground, static_cast<std::uint32_t>(seed)));
  track->castsShadow = ground->castsShadow = false;
  ShowSky(*look, line(0));
  const TrackLine whole = [this, from](float distance) { return line(distance + from); };
  for (PlacedPiece& piece :
       PlaceScenery(*look, whole, to - from, width, static_cast<std::uint32_t>(seed))) {
    piece.position.y = land.GetHeight(piece.position.x, piece.position.z) + piece.rise;
    ShowPiece(piece);
  }
}

MeshRenderer& Scenery::ShowMesh(const char* name, MeshData data) {
  SceneObject& object = SceneObject::Create(name, &GetObject());
  object.SetLayer(GetObject().GetLayer());
  auto& renderer = object.AddComponent<MeshRenderer>();
  renderer.mesh = &Mesh::Create(std::move(data));
  objects.push_back(&object);
  assets.push_back(renderer.mesh);
  return renderer;
}

void Scenery::ShowSky(const Theme& look, const TrackPoint& start) {
  SceneObject& sun = SceneObject::Create("Sun", &GetObject());
  sun.SetLayer(GetObject().GetLayer());
  objects.push_back(&sun);
  const Quaternion course = FromEuler({0, GetYaw(start), 0});
  sun.GetTransform().SetRotation(LookRotation(course * -look.light.dir));
  auto& light = sun.AddComponent<Light>();
  light.color = look.light.color;
  light.intensity = look.light.power;
  light.shadowStrength = look.light.shadow;
  auto& air = sun.AddComponent<Atmosphere>();
  air.skyLight = look.ambient.sky;
  air.groundLight = look.ambient.ground;
  air.lightPower = look.ambient.power;
  air.fogColor = look.fog.color;
  air.fogNear = look.fog.near;
  air.fogFar = look.fog.far;
  air.showsSky = true;
  air.skyTop = look.sky.top;
  air.skyMiddle = look.sky.middle;
  air.skyBottom = look.sky.bottom;
}

void Scenery::ShowPiece(const PlacedPiece& piece) {
  auto* asset = FindAsset<ModelAsset>(piece.model);
  if (!asset) return;
  SceneObject& object = SceneObject::Create(piece.model, &GetObject());
  object.SetLayer(GetObject().GetLayer());
  objects.push_back(&object);
  Transform& transform = object.GetTransform();
  transform.SetLocalPosition(piece.position);
  transform.SetLocalEuler({0, piece.yaw, 0});
  transform.SetLocalScale(piece.scale);
  if (asset->GetAnimations()) {
    object.AddComponent<Model>().Show(piece.model);
  } else {
    asset->GetWhole().ShowOn(object);
  }
}

SceneObject& Scenery::PlaceAcross(std::string_view model, float distance) {
  constexpr float MadeFor = 12;
  SceneObject& object = CreateModel(model, &GetObject()).GetObject();
  objects.push_back(&object);
  const TrackPoint point = line ? line(distance) : TrackPoint();
  object.GetTransform().SetLocalPosition(point.position);
  object.GetTransform().SetLocalEuler({0, GetYaw(point), 0});
  object.GetTransform().SetLocalScale({width / MadeFor, 1, 1});
  return object;
}

}  // namespace racer::engine
