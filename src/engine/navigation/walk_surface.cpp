/*
 * Builds a navigation mesh from the colliders below an object and answers questions about places
 * and paths on it. Build collects the triangles, then lets a SurfaceBuilder run on a worker:
 * Recast turns them into cells, regions and polygons, and Detour makes these searchable. The
 * finished Mesh replaces the former one in a single assignment, so FindNearest and FindPath use
 * the old surface until then. The surface that was enabled last is shared through CurrentSurface.
 */
#include "engine/navigation/walk_surface.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <numeric>

#include "engine/base/log.h"
#include "engine/physics/collider.h"
#include "engine/task/load_ticket.h"
#include "engine/task/worker.h"

namespace racer::engine {

RACER_COMPONENT(WalkSurface);

namespace {

// The resolution of the surface, fine enough for a room with furniture.
constexpr float CellSize = 0.1f, CellHeight = 0.05f;
// Wider surfaces are not built. No room is that wide, so a collider must be in the wrong place.
constexpr float WidestSurface = 300;
// How far a path's start and end may be from the surface.
constexpr float Reach = 2;

Ref<WalkSurface>& CurrentSurface() {
  static Ref<WalkSurface> current;
  return current;
}

// Makes a library's free function part of the deleter's type, so a Held pointer stores no function
// and frees its object by itself.
template <auto Free>
struct Freeing {
  void operator()(auto* object) const { Free(object); }
};
template <class T, void (*Free)(T*)>
using Held = std::unique_ptr<T, Freeing<Free>>;

// Builds a navigation mesh from triangles. Each step returns false if it runs out of memory or
// finds nothing.
class SurfaceBuilder {
 public:
  // Copies the settings, so that the steps on the worker need not read the component.
  SurfaceBuilder(const WalkSurface& surface, std::vector<Vector3> corners)
      : corners(std::move(corners)) {
    config.cs = CellSize;
    config.ch = CellHeight;
    config.walkableSlopeAngle = surface.steepestSlope;
    // Recast counts in whole cells. Height and radius round up and the step rounds down, so the
    // agent is never taken for more agile than it is: a radius of 0.25 becomes 3 cells, a step of
    // 0.22 becomes 4.
    config.walkableHeight = static_cast<int>(std::ceil(surface.agentHeight / CellHeight));
    config.walkableClimb = static_cast<int>(surface.highestStep / CellHeight);
    config.walkableRadius = static_cast<int>(std::ceil(surface.agentRadius / CellSize));
    // These lengths and areas are in cells too: 120 is 12 units, and an area of 100 is 1 square
    // unit. The two detail values below are in units.
    config.maxEdgeLen = 120;
    config.maxSimplificationError = 1.3f;
    config.minRegionArea = 16;
    config.mergeRegionArea = 100;
    config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    config.detailSampleDist = CellSize * 6;
    config.detailSampleMaxError = CellHeight;
    parameters.walkableHeight = surface.agentHeight;
    parameters.walkableRadius = surface.agentRadius;
    parameters.walkableClimb = surface.highestStep;
  }

  Held<dtNavMesh, dtFreeNavMesh> Build() {
    if (corners.empty() || !Rasterize() || !FindRegions() || !MakePolygons()) return nullptr;
    return MakeMesh();
  }

 private:
  bool Rasterize() {
    const int count = static_cast<int>(corners.size());
    rcCalcBounds(&corners[0].x, count, config.bmin, config.bmax);
    for (int axis = 0; axis < 3; ++axis) {
      // The negated comparison also refuses an extent that is not a number. The limit keeps the
      // grid below about 3000 cells a side.
      if (!(config.bmax[axis] - config.bmin[axis] < WidestSurface)) return false;
    }
    rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);
    std::vector<int> indices(corners.size());
    std::iota(indices.begin(), indices.end(), 0);
    std::vector<unsigned char> areas(corners.size() / 3, 0);
    // Marks only triangles that are flat enough. The others keep area 0, but are still rasterized,
    // as obstacles.
    rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, &corners[0].x, count,
                            indices.data(), count / 3, areas.data());
    solid.reset(rcAllocHeightfield());
    if (!rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin,
                             config.bmax, config.cs, config.ch) ||
        !rcRasterizeTriangles(&context, &corners[0].x, count, indices.data(), areas.data(),
                              count / 3, *solid, config.walkableClimb)) {
      return false;
    }
    // The first filter makes low obstacles walkable that can be stepped onto. The other two take
    // away ledges and places without headroom, so they must come later.
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);
    return true;
  }

  bool FindRegions() {
    open.reset(rcAllocCompactHeightfield());
    // Eroding by the agent's radius keeps its center away from walls and edges. It must precede
    // the distance field and the regions, which are made from the area that is left.
    return rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid,
                                     *open) &&
           rcErodeWalkableArea(&context, config.walkableRadius, *open) &&
           rcBuildDistanceField(&context, *open) &&
           rcBuildRegions(&context, *open, 0, config.minRegionArea, config.mergeRegionArea);
  }

  bool MakePolygons() {
    contours.reset(rcAllocContourSet());
    polygons.reset(rcAllocPolyMesh());
    detail.reset(rcAllocPolyMeshDetail());
    if (!rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen,
                         *contours) ||
        !rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *polygons) ||
        !rcBuildPolyMeshDetail(&context, *polygons, *open, config.detailSampleDist,
                               config.detailSampleMaxError, *detail)) {
      return false;
    }
    // The query filter accepts only polygons that have a flag it includes, so with flags of 0 none
    // would ever be found.
    std::fill_n(polygons->flags, polygons->npolys, static_cast<unsigned short>(1));
    return polygons->npolys > 0;
  }

  Held<dtNavMesh, dtFreeNavMesh> MakeMesh() {
    parameters.verts = polygons->verts;
    parameters.vertCount = polygons->nverts;
    parameters.polys = polygons->polys;
    parameters.polyAreas = polygons->areas;
    parameters.polyFlags = polygons->flags;
    parameters.polyCount = polygons->npolys;
    parameters.nvp = polygons->nvp;
    parameters.detailMeshes = detail->meshes;
    parameters.detailVerts = detail->verts;
    parameters.detailVertsCount = detail->nverts;
    parameters.detailTris = detail->tris;
    parameters.detailTriCount = detail->ntris;
    rcVcopy(parameters.bmin, polygons->bmin);
    rcVcopy(parameters.bmax, polygons->bmax);
    parameters.cs = config.cs;
    parameters.ch = config.ch;
    parameters.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&parameters, &data, &size)) return nullptr;
    Held<dtNavMesh, dtFreeNavMesh> mesh(dtAllocNavMesh());
    // With this flag the mesh frees the data itself once init has succeeded. After a failure it is
    // freed here.
    if (dtStatusSucceed(mesh->init(data, size, DT_TILE_FREE_DATA))) return mesh;
    dtFree(data);
    return nullptr;
  }

  std::vector<Vector3> corners;
  rcContext context{false};
  rcConfig config{};
  dtNavMeshCreateParams parameters{};
  Held<rcHeightfield, rcFreeHeightField> solid;
  Held<rcCompactHeightfield, rcFreeCompactHeightfield> open;
  Held<rcContourSet, rcFreeContourSet> contours;
  Held<rcPolyMesh, rcFreePolyMesh> polygons;
  Held<rcPolyMeshDetail, rcFreePolyMeshDetail> detail;
};

}  // namespace

struct WalkSurface::Mesh {
  explicit Mesh(Held<dtNavMesh, dtFreeNavMesh> polygons)
      : mesh(std::move(polygons)), query(dtAllocNavMeshQuery()) {
    constexpr int MaxNodes = 2048;
    // A failed query leaves the same state as a surface without polygons: a null mesh, for which
    // FindPlace returns polygon 0.
    if (mesh && dtStatusFailed(query->init(mesh.get(), MaxNodes))) mesh.reset();
  }
  struct Place {
    dtPolyRef polygon = 0;
    Vector3 point{0};
  };
  Place FindPlace(Vector3 point, float distance) const {
    Place place;
    if (!mesh) return place;
    const Vector3 reach(distance);
    query->findNearestPoly(&point.x, &reach.x, &filter, &place.polygon, &place.point.x);
    return place;
  }

  Held<dtNavMesh, dtFreeNavMesh> mesh;
  Held<dtNavMeshQuery, dtFreeNavMeshQuery> query;
  dtQueryFilter filter;
};

WalkSurface::WalkSurface() = default;
WalkSurface::~WalkSurface() = default;

WalkSurface* WalkSurface::Current() {
  // When the surface enabled last is inactive, there is no current one; an earlier surface does
  // not take its place.
  WalkSurface* current = CurrentSurface().Get();
  return current && current->IsActiveAndEnabled() ? current : nullptr;
}

void WalkSurface::OnEnabled() { CurrentSurface() = this; }

Task<> WalkSurface::Build() {
  const LoadTicket ticket(*this, builds);
  std::vector<Vector3> corners;
  for (const Collider* collider : GetComponentsInChildren<Collider>()) {
    if (!collider->IsTrigger() && collider->IsActiveAndEnabled()) collider->AddTriangles(corners);
  }
  // The worker's function shares ownership of the builder, which therefore lives as long as the
  // work does.
  const auto builder = std::make_shared<SurfaceBuilder>(*this, std::move(corners));
  Task<std::shared_ptr<const Mesh>> building =
      OnWorker([builder] { return std::make_shared<const Mesh>(builder->Build()); });
  const std::shared_ptr<const Mesh> built = co_await building;
  // Checked right after the wait, before the result is stored, so a build whose ticket no longer
  // holds changes nothing.
  if (!ticket) co_return;
  mesh = built;
  if (!mesh->mesh) LogWarning(fmt::format("There is nothing to walk on below {}", GetName()));
}

std::optional<Vector3> WalkSurface::FindNearest(Vector3 point, float distance) const {
  if (!mesh) return std::nullopt;
  const Mesh::Place place = mesh->FindPlace(point, distance);
  // The search covers a box, whose corners are farther away than the distance: an offset of (1.5,
  // 0, 1.5) lies within 2 on each axis, but is 2.12 long.
  if (!place.polygon || glm::length(place.point - point) > distance) return std::nullopt;
  return place.point;
}

std::vector<Vector3> WalkSurface::FindPath(Vector3 from, Vector3 to) const {
  if (!mesh) return {};
  const Mesh::Place start = mesh->FindPlace(from, Reach), end = mesh->FindPlace(to, Reach);
  if (!start.polygon || !end.polygon) return {};
  std::array<dtPolyRef, 256> polygons;
  int count = 0;
  mesh->query->findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &mesh->filter,
                        polygons.data(), &count, static_cast<int>(polygons.size()));
  if (count == 0) return {};
  Vector3 last = end.point;
  // If the end cannot be reached, the search returns the way to the polygon nearest to it. The
  // path then stops at that polygon's closest point.
  if (polygons[static_cast<std::size_t>(count) - 1] != end.polygon) {
    mesh->query->closestPointOnPoly(polygons[static_cast<std::size_t>(count) - 1], &end.point.x,
                                    &last.x, nullptr);
  }
  std::vector<Vector3> corners(64);
  int cornerCount = 0;
  mesh->query->findStraightPath(&start.point.x, &last.x, polygons.data(), count, &corners[0].x,
                                nullptr, nullptr, &cornerCount, static_cast<int>(corners.size()));
  corners.resize(static_cast<std::size_t>(cornerCount));
  // A single corner is kept, as when start and end coincide, so the caller still gets a path.
  if (corners.size() > 1) corners.erase(corners.begin());  // the first corner is the start
  return corners;
}

}  // namespace racer::engine
