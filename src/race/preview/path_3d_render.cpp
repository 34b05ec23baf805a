#include "race/preview/path_3d_render.h"

#include "race/stage/path_export.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(Path3DRender);

namespace {

void SetMiddle(PathSegmentData& segment) {
  segment.MiddlePointIndex = (static_cast<int>(segment.SegmentPoints.size()) - 1) / 2;
}

// Completes the last segment, or removes it if it is too short.
void CloseSegment(std::vector<PathSegmentData>& segments) {
  if (segments.empty()) return;
  if (segments.back().SegmentPoints.size() < 2) return segments.pop_back();
  SetMiddle(segments.back());
}

}  // namespace

void PathSegmentEntity::SetColliderEnable(bool value) {
  // Creates the shape only once, because that is slow. The shape has its full size, even while the
  // piece is still growing.
  if (value && !std::exchange(isSolid, true)) {
    Collider->SetShape(MakeMeshShape(MeshRenderer->mesh->GetData()));
  }
  Collider->SetEnabled(value);
}

std::vector<PathSegmentData> Path3DRender::CutSegments(const std::vector<PathExportData>& points) {
  std::vector<PathSegmentData> segments;
  int turnRadius = 0;
  for (int i = 0; i < std::ssize(points); ++i) {
    const PathExportData& point = points[i];
    const PathSegmentType kind = CheckPointSegmentType(point.slope, point.turnRadius);
    if (segments.empty() || kind != segments.back().PathSegmentType ||
        point.turnRadius != turnRadius) {
      CloseSegment(segments);
      segments.push_back({.SegmentIndex = i, .PathSegmentType = kind});
    }
    turnRadius = point.turnRadius;
    segments.back().SegmentPoints.push_back(point.position);
  }
  CloseSegment(segments);
  return segments;
}

void Path3DRender::SetPathData(race::PathExport& pathExport) {
  PathExport = &pathExport;
  pathExport.CalPoints(meterBetweenPoints);
  SegmentDataList = CutSegments(pathExport.GetExportPoints());
  DrawSegment();
}

void Path3DRender::DrawSegment() {
  Clear();
  normalMaterial->textureScale = {1, textureTiling};
  for (const PathSegmentData& segment : SegmentDataList) {
    SegmentEntityDic.emplace(segment.SegmentIndex, MakeEntity(segment));
  }
}

void Path3DRender::Clear() {
  for (const auto& [index, entity] : SegmentEntityDic) Destroy(entity.Root);
  SegmentEntityDic.clear();
  for (const Ref<Mesh>& mesh : meshes) Destroy(mesh);
  meshes.clear();
}

PathSegmentEntity Path3DRender::MakeEntity(const PathSegmentData& segment) {
  SceneObject& root =
      SceneObject::Create("Segment_" + std::to_string(segment.SegmentIndex), renderContent.Get());
  root.SetLayer(GetObject().GetLayer());
  root.GetTransform().SetPosition(segment.GetMiddle());
  // Puts the holder at the world's origin, because the mesh has world coordinates. Its parent is at
  // the segment's center, from which the piece grows.
  SceneObject& holder = SceneObject::Create("Mesh Holder", &root);
  holder.SetLayer(root.GetLayer());
  holder.GetTransform().SetPosition(Vector3(0));
  MeshRenderer& renderer = holder.AddComponent<MeshRenderer>();
  renderer.mesh = &Mesh::Create(MakeRibbon(segment.SegmentPoints));
  renderer.materials.assign(3, normalMaterial);
  meshes.push_back(renderer.mesh);
  // Disabled before the object becomes active, because creating a mesh shape is slow.
  holder.SetActive(false);
  MeshCollider& collider = holder.AddComponent<MeshCollider>();
  collider.SetEnabled(false);
  holder.SetActive(true);
  return {&root, &renderer, &collider};
}

namespace {

constexpr std::uint32_t VerticesAtPoint = 8;

// Adds the upper corners, the lower corners, and all four again for the sides.
void AddCrossSection(MeshData& mesh, Vector3 middle, Vector3 toEdge, float thickness, float along) {
  const Vector3 up(0, 1, 0), right = Normalize(toEdge), down = up * -thickness;
  const Vector3 corners[] = {middle - toEdge, middle + toEdge, middle - toEdge + down,
                             middle + toEdge + down};
  const Vector3 normals[] = {up, up, -up, -up, -right, right, -right, right};
  for (std::uint32_t i = 0; i < VerticesAtPoint; ++i) {
    mesh.vertices.push_back({.position = corners[i % 4], .normal = normals[i]});
  }
  Vertex* added = &mesh.vertices[mesh.vertices.size() - VerticesAtPoint];
  added[0].coordinate = {0, along};
  added[1].coordinate = {1, along};
}

}  // namespace

MeshData Path3DRender::MakeRibbon(const std::vector<Vector3>& points) const {
  // The triangles between two neighboring cross-sections: top, bottom and sides.
  static const std::vector<std::uint32_t> corners[] = {
      {0, 8, 1, 1, 8, 9},
      {11, 10, 3, 3, 10, 2},
      {4, 6, 14, 12, 4, 14, 5, 15, 7, 13, 15, 5},
  };
  MeshData mesh;
  mesh.parts.resize(std::size(corners));
  const std::size_t last = points.size() - 1;
  Vector3 right(0);
  for (std::size_t k = 0; k <= last; ++k) {
    if (k < last) right = glm::cross(Vector3(0, 1, 0), Normalize(points[k + 1] - points[k]));
    AddCrossSection(mesh, points[k], right * std::abs(pathWidth), pathThickness,
                    static_cast<float>(k) / static_cast<float>(last));
    if (k == last) break;
    const auto base = static_cast<std::uint32_t>(k) * VerticesAtPoint;
    for (std::size_t part = 0; part < mesh.parts.size(); ++part) {
      for (const std::uint32_t corner : corners[part]) mesh.parts[part].push_back(base + corner);
    }
  }
  return mesh;
}

}  // namespace racer::race
