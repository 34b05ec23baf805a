#include "race/preview/path_3d_render.h"

#include <span>

#include "race/stage/path_export.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(Path3DRender);

namespace {

// The parts of a piece's mesh. Lines are the edges and the middle line.
enum Part { Road, Bottom, Sides, Lines, PartCount };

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

void PathSegmentEntity::SetMaterial(Material& material) {
  std::fill_n(MeshRenderer->materials.begin(), Lines, &material);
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

namespace {

constexpr Vector3 Up(0, 1, 0);

// The edges of the track at one of its points.
struct CrossSection {
  Vector3 middle;
  Vector3 toLeft, toRight;  // unit vectors
  bool hasDash = false;     // a dash of the middle line leads to the next cross-section
};

constexpr int StepsOfEnd = 8;  // additional cross-sections around the half circle at each end

std::vector<CrossSection> CutTrack(const std::vector<Vector3>& points) {
  constexpr float DashLength = 14, DashDistance = 24;
  std::vector<CrossSection> track;
  const int last = static_cast<int>(points.size()) - 1;
  float distance = 0;
  for (int i = 0; i <= last; ++i) {
    const Vector3 way = points[std::min(i + 1, last)] - points[std::max(i - 1, 0)];
    const Vector3 right = Normalize(glm::cross(Up, way)), forward = glm::cross(right, Up);
    const int from = i == 0 ? -StepsOfEnd : 0, to = i == last ? StepsOfEnd : 0;
    for (int step = from; step <= to; ++step) {
      const float turn = glm::radians(90.0f) * static_cast<float>(step) / StepsOfEnd;
      const Vector3 out = forward * std::sin(turn), across = right * std::cos(turn);
      track.push_back({points[i], out - across, out + across});
    }
    if (i == last) break;
    track.back().hasDash = std::fmod(distance, DashDistance) < DashLength;
    distance += glm::distance(points[i], points[i + 1]);
  }
  return track;
}

void AddVertices(MeshData& mesh, const CrossSection& at, float width, Vector3 down, float along) {
  constexpr float RoadShare = 0.74f, MiddleLineShare = 0.08f, MiddleLineHeight = 0.4f;
  const Vector3 left = at.toLeft * width, right = at.toRight * width;
  const Vector3 line = Up * MiddleLineHeight;
  const Vertex added[] = {
      {left, Up},
      {left * RoadShare, Up, {0, along}},
      {right * RoadShare, Up, {1, along}},
      {right, Up},
      {left * MiddleLineShare + line, Up},
      {right * MiddleLineShare + line, Up},
      {left, at.toLeft},
      {left + down, at.toLeft},
      {right, at.toRight},
      {right + down, at.toRight},
      {left + down, -Up},
      {right + down, -Up},
  };
  for (Vertex vertex : added) {
    vertex.position += at.middle;
    mesh.vertices.push_back(vertex);
  }
}

void AddTriangles(MeshData& mesh, Part part, std::size_t base,
                  std::initializer_list<std::uint32_t> corners) {
  for (const std::uint32_t corner : corners) {
    mesh.parts[part].push_back(static_cast<std::uint32_t>(base) + corner);
  }
}

// Closes the end of a piece, because the end is visible until the next piece has appeared.
void AddEnd(MeshData& mesh, Vector3 from, Vector3 to, Vector3 down) {
  const Vector3 normal = Normalize(glm::cross(down, to - from));
  AddTriangles(mesh, Sides, mesh.vertices.size(), {0, 1, 2, 0, 2, 3});
  for (const Vector3& corner : {from, from + down, to + down, to}) {
    mesh.vertices.push_back({corner, normal});
  }
}

// Returns the piece of the track between two of its cross-sections.
MeshData MakePiece(std::span<const CrossSection> track, float width, float thickness) {
  const Vector3 down = Up * -thickness;
  MeshData mesh;
  mesh.parts.resize(PartCount);
  const std::size_t last = track.size() - 1;
  for (std::size_t i = 0; i <= last; ++i) {
    const std::size_t base = mesh.vertices.size();
    AddVertices(mesh, track[i], width, down, static_cast<float>(i) / static_cast<float>(last));
    if (i == last) break;
    // AddVertices adds 12 vertices, so those of the next cross-section begin at 12.
    AddTriangles(mesh, Road, base, {1, 13, 2, 2, 13, 14});
    AddTriangles(mesh, Bottom, base, {23, 22, 11, 11, 22, 10});
    AddTriangles(mesh, Sides, base, {6, 7, 19, 6, 19, 18, 8, 20, 21, 8, 21, 9});
    AddTriangles(mesh, Lines, base, {0, 12, 1, 1, 12, 13, 2, 14, 3, 3, 14, 15});
    if (track[i].hasDash) AddTriangles(mesh, Lines, base, {4, 16, 5, 5, 16, 17});
  }
  const auto close = [&](const CrossSection& end, Vector3 from, Vector3 to) {
    AddEnd(mesh, end.middle + from * width, end.middle + to * width, down);
  };
  close(track.front(), track.front().toRight, track.front().toLeft);
  close(track.back(), track.back().toLeft, track.back().toRight);
  return mesh;
}

}  // namespace

void Path3DRender::DrawSegment() {
  Clear();
  normalMaterial->textureScale = {1, textureTiling};
  std::vector<Vector3> points;
  for (const PathSegmentData& segment : SegmentDataList) {
    points.insert(points.end(), segment.SegmentPoints.begin(), segment.SegmentPoints.end());
  }
  const std::vector<CrossSection> track = CutTrack(points);
  std::size_t begin = 0, next = StepsOfEnd;
  for (const PathSegmentData& segment : SegmentDataList) {
    next += segment.SegmentPoints.size();
    // Each piece ends where the next one begins.
    const std::size_t end = &segment == &SegmentDataList.back() ? track.size() - 1 : next;
    const std::span piece = std::span(track).subspan(begin, end - begin + 1);
    SegmentEntityDic.emplace(
        segment.SegmentIndex,
        MakeEntity(segment, MakePiece(piece, std::abs(pathWidth), pathThickness)));
    begin = end;
  }
}

void Path3DRender::Clear() {
  for (const auto& [index, entity] : SegmentEntityDic) Destroy(entity.Root);
  SegmentEntityDic.clear();
  for (const Ref<Mesh>& mesh : meshes) Destroy(mesh);
  meshes.clear();
}

PathSegmentEntity Path3DRender::MakeEntity(const PathSegmentData& segment, MeshData piece) {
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
  renderer.mesh = &Mesh::Create(std::move(piece));
  renderer.materials = {normalMaterial, normalMaterial, normalMaterial, lineMaterial};
  meshes.push_back(renderer.mesh);
  // Adds the collider while the object is inactive, and disables it. This postpones building the
  // mesh shape, which is slow.
  holder.SetActive(false);
  MeshCollider& collider = holder.AddComponent<MeshCollider>();
  collider.SetEnabled(false);
  holder.SetActive(true);
  return {&root, &renderer, &collider};
}

}  // namespace racer::race
