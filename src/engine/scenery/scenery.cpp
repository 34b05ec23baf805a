/*
 * Turns a theme and a track line into scene objects under the component's own object. Build clears
 * the old scenery, lets MakePlan compute meshes, collision shapes and piece positions on a worker,
 * and creates the objects from that plan after the wait. What is created is recorded in `objects`
 * and `assets`, from which Clear destroys it. PlaceAcross reads the line that Build stores, so it
 * belongs after a finished Build.
 */
#include "engine/scenery/scenery.h"

#include "engine/data/assets.h"
#include "engine/data/templates.h"
#include "engine/model/model.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/scenery/land.h"
#include "engine/scenery/track_mesh.h"
#include "engine/task/worker.h"

namespace racer::engine {

RACER_COMPONENT(Scenery);
RACER_TEMPLATE_CHECK(Scenery, [](const Scenery& scenery) {
  return FindTheme(scenery.theme) ? std::string() : "there is no theme \"" + scenery.theme + "\"";
});

namespace {

// Extends the line by straight ends.
TrackLine ExtendLine(const TrackLine& line, float length) {
  return [line, length](float distance) {
    const float inside = std::clamp(distance, 0.0f, length);
    TrackPoint point = line(inside);
    // Inside the race the offset is zero. With a length of 100, distance 110 takes the point at
    // 100 and moves it 10 m forward, and -5 moves the start back by 5 m. The height stays that of
    // the end.
    point.position += Vector3(point.forward.x, 0, point.forward.y) * (distance - inside);
    return point;
  };
}

float GetYaw(const TrackPoint& point) {
  // With x as the first argument, the angle counts from the z axis: forward (0, 1) gives 0 and (1,
  // 0) gives 90 degrees.
  return std::atan2(point.forward.x, point.forward.y) * 180 / Pi;
}

// Whether the piece is on the right of the start, where it could hide the athletes from the camera
// that presents them.
bool IsBesideStart(const PlacedPiece& piece, const TrackPoint& start, float width) {
  constexpr float Ahead = 4.5f, Aside = 5, Radius = 7.5f;
  // The center of the circle is 4.5 m ahead of the start and 5 m outside the track's edge, so 11 m
  // from the middle at a width of 12. Height is ignored.
  const Vector3 way = piece.position - start.Beside(width / 2 + Aside) -
                      Vector3(start.forward.x, 0, start.forward.y) * Ahead;
  return std::hypot(way.x, way.z) < Radius;
}

}  // namespace

Scenery::~Scenery() {
  for (const auto& asset : assets) Destroy(asset);
}

void Scenery::Clear() {
  // The exchange empties the member before anything is destroyed, so no entry can be destroyed
  // twice. Objects from PlaceAcross go too and must be placed again after a Build.
  for (const auto& object : std::exchange(objects, {})) Destroy(object);
  for (const auto& asset : std::exchange(assets, {})) Destroy(asset);
}

Scenery::Plan Scenery::MakePlan(const Theme& look, const TrackLine& line, float length, float width,
                                std::uint32_t seed) {
  // Distances in meters. The track extends beyond the race, by Before at the start and by Beyond at
  // the end. If the gap between end and start is smaller than Near, the track is round: it extends
  // only from the end to the start.
  constexpr float Near = 40, Before = 40, Beyond = 60;
  Plan plan{.line = ExtendLine(line, length)};
  const float gap = glm::distance(line(length).position, line(0).position);
  plan.isRound = gap < Near;
  // With a length of 400, an open track runs from -40 to 460; a round one with a gap of 15 runs
  // from 0 to 415.
  const float from = plan.isRound ? 0 : -Before, to = length + (plan.isRound ? gap : Beyond);
  const Land land(plan.line, from, to, width);
  plan.track.mesh = MakeTrackMesh(look.track, plan.line, from, to, width);
  plan.ground.mesh = land.MakeMesh(look.ground, seed);
  for (Surface* surface : {&plan.track, &plan.ground}) {
    surface->shape = MakeMeshShape(surface->mesh);
  }
  // PlaceScenery counts from 0, so distances are shifted: on an open track, its 40 is the start of
  // the race.
  const TrackLine whole = [&](float distance) { return plan.line(distance + from); };
  plan.pieces = PlaceScenery(look, whole, to - from, width, seed);
  std::erase_if(plan.pieces, [&, start = plan.line(0)](const PlacedPiece& piece) {
    // Edge pieces are recognized by model name only, so a kit piece with the same model stays as
    // well. Pieces with a rise also stay.
    const bool isEdge = look.edge && piece.model == look.edge->model;
    return !isEdge && piece.rise == 0 && IsBesideStart(piece, start, width);
  });
  for (PlacedPiece& piece : plan.pieces) {
    piece.position.y = land.GetHeight(piece.position.x, piece.position.z) + piece.rise;
  }
  return plan;
}

Task<> Scenery::Build(TrackLine newLine, float length) {
  Clear();
  const Theme* look = FindTheme(theme);
  if (!look) throw std::runtime_error("there is no theme \"" + theme + "\"");
  Task<std::shared_ptr<Plan>> planning =
      OnWorker([look, newLine, length, width = width, seed = static_cast<std::uint32_t>(seed)] {
        return std::make_shared<Plan>(MakePlan(*look, newLine, length, width, seed));
      });
  const std::shared_ptr<Plan> plan = co_await planning;
  line = std::move(plan->line);
  isRound = plan->isRound;
  track = &ShowSurface("Track", std::move(plan->track));
  ShowSurface("Ground", std::move(plan->ground));
  // Needs the line stored above, as the sun is turned to the track's direction at the start.
  ShowSky(*look, line(0));
  for (const PlacedPiece& piece : plan->pieces) ShowPiece(piece);
}

MeshRenderer& Scenery::ShowSurface(const char* name, Surface surface) {
  SceneObject& object = SceneObject::Create(name, &GetObject());
  object.SetLayer(GetObject().GetLayer());
  object.AddComponent<MeshCollider>().SetShape(std::move(surface.shape));
  auto& renderer = object.AddComponent<MeshRenderer>();
  renderer.mesh = &Mesh::Create(std::move(surface.mesh));
  renderer.castsShadow = false;
  objects.push_back(&object);
  // The mesh is a separate object from the scene object that shows it, so it is recorded for its
  // own destruction.
  assets.push_back(renderer.mesh);
  return renderer;
}

void Scenery::ShowSky(const Theme& look, const TrackPoint& start) {
  SceneObject& sun = SceneObject::Create("Sun", &GetObject());
  sun.SetLayer(GetObject().GetLayer());
  objects.push_back(&sun);
  const Quaternion course = FromEuler({0, GetYaw(start), 0});
  // The theme's direction points toward the light and is relative to the start. It is turned by
  // the course's yaw and negated, so that the sun looks the way its light travels.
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
  // A piece whose model is not found is left out without an error.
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
  // Only the local x axis, which lies across the track, is stretched: a width of 15 gives 1.25.
  object.GetTransform().SetLocalScale({width / MadeFor, 1, 1});
  return object;
}

}  // namespace racer::engine
