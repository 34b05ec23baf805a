/*
 * Loads a track, turns it into a small centered model of uniform size and has it drawn, decorated
 * and framed by the camera. Setup starts the load, OnPathArrived continues when it ends, and only
 * then does the caller's callback run. Marks come afterwards, because SetMarkSegment needs the
 * segments of the finished model. Problems with loading or building are sent to analytics together
 * with the ids of the map and path.
 */
#include "race/preview/map_preview.h"

#include "core/analytics/firebase_analytics_util.h"
#include "core/events/event_bus.h"
#include "race/stage/map_loader.h"
#include "race/stage/path_creator.h"
#include "race/stage/path_export.h"
#include "ui/loading/loading_system.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(MapPreview);

namespace {

Bounds Measure(const PathCreator& creator) {
  Vector3 min(std::numeric_limits<float>::max()), max(std::numeric_limits<float>::lowest());
  const VertexPath& path = creator.GetPath();
  for (int i = 0; i < path.GetNumPoints(); ++i) {
    const Vector3 point = creator.GetTransform().ToWorld(path.GetPoint(i));
    min = glm::min(min, point);
    max = glm::max(max, point);
  }
  return Bounds::Around(min, max);
}

// Moves the object's origin to the center of its track, without moving the track.
void CentrePath(PathCreator& creator) {
  // Compared with a squared length, so it stands for a distance of 0.00001.
  constexpr float SquaredTolerance = 1e-10f;
  Transform& transform = creator.GetTransform();
  const Vector3 centre = Measure(creator).center, way = centre - transform.GetPosition();
  if (glm::dot(way, way) < SquaredTolerance) return;
  BezierPath path = creator.GetBezierPath();
  Vector3 origin = transform.GetPosition();
  if (path.space == PathSpace::xy) origin.z = 0;
  if (path.space == PathSpace::xz) origin.y = 0;
  // Points move against the object so that the track stays in place. Without rotation or scale, an
  // origin at x = 0 and a center at x = 4 shift the points by -4, while the object moves by +4.
  const Vector3 shift = transform.ToLocal(origin) - transform.ToLocal(centre);
  for (Vector3& point : path.points) point += shift;
  transform.SetPosition(centre);
  creator.SetBezierPath(std::move(path));
}

}  // namespace

void MapPreview::OnCreated() {
  core::Bus().Subscribe<EventPreviewDepth>(Bind<&MapPreview::OnPreviewDepth>(this));
}

void MapPreview::OnFirstFrame() { core::Bus().Publish(EventPreviewCreated{}); }

void MapPreview::OnDestroyed() {
  // Destroyed before the load ended, so the track was never shown.
  if (isLoading) ReportMapError("gameObject is null");
}

void MapPreview::OnPreviewDepth(const EventPreviewDepth& event) {
  modelScreenFitter->SetDepth(event.Reset ? modelScreenFitter->GetDefaultDepth()
                                          : static_cast<float>(event.Depth));
}

void MapPreview::Setup(const net::MapData& mapData, std::function<void()> allComplete) {
  MapData = mapData;
  onAllComplete = std::move(allComplete);
  // Set before the request, as are the map and callback, so that they would be ready even if the
  // load answered at once.
  isLoading = true;
  ui::LoadingSystem::System().Instantiate(
      MapLoader::GetAddress(mapData.PathResId), LoadTicket(*this, loads),
      [this](ui::LoadingBase* path) { OnPathArrived(path ? &path->GetObject() : nullptr); });
}

void MapPreview::OnPathArrived(SceneObject* arrival) {
  // Cleared before any failure is reported, so that OnDestroyed does not report the same load
  // again.
  isLoading = false;
  if (!arrival) return ReportMapError("handle is null");
  // Destroys the previous track instead of returning it to the pool for races, because its points
  // have been moved.
  Destroy(mapPath);
  // Stored before the steps that can throw, so that a broken track is still held here and the next
  // arrival destroys it.
  mapPath = arrival;
  try {
    MapPathEntity& entity = arrival->Require<MapPathEntity>();
    PlacePath(entity);
    RenderPath(entity.pathCreator->Require<PathExport>());
  } catch (const std::exception& error) {
    return ReportMapError(error.what());
  }
  // Outside the try block, so an exception from the caller's callback is not reported as a map
  // error.
  if (onAllComplete) onAllComplete();
}

// Order matters: the track is centered on its own origin first, so that zeroing its local position
// puts its middle on the base. The base is turned before measuring, because the world-aligned box
// depends on the rotation.
void MapPreview::PlacePath(MapPathEntity& entity) {
  CentrePath(*entity.pathCreator);
  Transform& path = entity.pathCreator->GetTransform();
  path.SetLocalPosition(Vector3(0));
  path.SetLocalRotation({1, 0, 0, 0});
  MapLoader::ResetEntityTransform(*entity.baseTransform, mapPathRoot.Get());
  const net::Vector3Data& turn = MapData.PathPreviewRotation;
  entity.baseTransform->SetEuler({turn.X, turn.Y, turn.Z});
  // Shows all tracks at the same size, so that ribbon and marks fit them.
  constexpr float HalfSize = 150;
  const Vector3 extent = Measure(*entity.pathCreator).extent;
  // The longer horizontal side decides and height is ignored. Half sizes of 300 and 200 give a
  // scale of 0.5.
  entity.baseTransform->SetLocalScale(HalfSize / std::max(extent.x, extent.z));
}

// The renderer needs its data first: the finish flag is placed from its segments, and the fitter
// measures the resulting model.
void MapPreview::RenderPath(PathExport& pathExport) {
  path3DRender->SetPathData(pathExport);
  pathDirector->SetPathEndMark();
  modelScreenFitter->EnsureModelVisible();
}

void MapPreview::SetMarkSegment(const roster::AthleteUtils::List& athletes) {
  pathDirector->SetPathMark(
      MapPreviewUtil::CalMapPreviewMark(athletes, path3DRender->SegmentDataList));
}

void MapPreview::ReportMapError(const std::string& problem) const {
  core::FirebaseAnalyticsUtil::SendEvent(
      core::FireBaseEventName::MapError,
      "Map_" + MapData.MapId + " Path_" + MapData.PathResId + " => " + problem);
}

}  // namespace racer::race
