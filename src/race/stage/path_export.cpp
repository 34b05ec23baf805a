/*
 * Turns the track of the PathCreator on the same object into a list of evenly spaced points in
 * world space. CalPoints fills PathExportDataSet and, if fitterOnCal is set, lets PathFitter put
 * the points on the ground. SavePoints and DrawExportPoints only read that set, so CalPoints has
 * to run before them.
 */
#include "race/stage/path_export.h"

#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "race/stage/path_creator.h"
#include "race/stage/path_fitter_tool.h"

namespace racer::race {

RACER_COMPONENT(PathExport);

PathCreator& PathExport::GetPathCreator() const {
  PathCreator* creator = GetComponent<PathCreator>();
  if (!creator) throw engine::MissingObject(GetName() + " has no PathCreator");
  return *creator;
}

void PathExport::CalPoints(float spacing) {
  const PathCreator& creator = GetPathCreator();
  IsClosed = creator.GetBezierPath().isClosed;
  PathExportDataSet = ExportPath(creator.GetPath(), IsClosed, spacing);
  const engine::Transform& transform = creator.GetTransform();
  for (PathExportData& point : PathExportDataSet.ExportPoints) {
    // Rounding with NumberFormat comes last, since the conversion to world space would bring new
    // digits.
    point.position = NumberFormat(transform.ToWorld(point.position));
    const auto& [x, y, z, w] = point.quaternion;
    // The data keeps w last, but the constructor takes it first.
    const engine::Quaternion turned = transform.GetRotation() * engine::Quaternion(w, x, y, z);
    point.quaternion = {turned.x, turned.y, turned.z, turned.w};
  }
  if (fitterOnCal) PathFitter();
}

void PathExport::PathFitter() {
  for (PathExportData& point : PathExportDataSet.ExportPoints) {
    point.position = NumberFormat(PathFitterTool::FitterToGround(fitterLayerName, point.position));
  }
}

void PathExport::SavePoints(const std::string& name) {
  const std::filesystem::path file = name + ".json";
  // A name such as "a/b" differs from its file name "b.json" and is refused. An empty name needs
  // its own test, because ".json" would pass the other one.
  if (name.empty() || file != file.filename()) return;
  engine::WriteFile(engine::GetAssetsFolder() / "tracks" / "points" / file,
                    engine::WriteJson(PathExportDataSet));
}

namespace {

using engine::Vector3;

// Needs a color for each type that CheckPointSegmentType returns, since at() throws for a missing
// one.
const std::map<PathSegmentType, engine::Color> drawSegmentColor = {
    {PathSegmentType::Straight, {0x83 / 255.0f, 0xBD / 255.0f, 0x27 / 255.0f}},
    {PathSegmentType::Curve, {0xEE / 255.0f, 0xAB / 255.0f, 0x33 / 255.0f}},
    {PathSegmentType::Uphill, {0xDA / 255.0f, 0x7B / 255.0f, 0x83 / 255.0f}},
    {PathSegmentType::Downhill, {0x8C / 255.0f, 0xB7 / 255.0f, 0xDF / 255.0f}}};

void AddTriangle(engine::MeshData& mesh, std::array<Vector3, 3> corners,
                 const engine::Color& color) {
  const Vector3 normal =
      engine::Normalize(glm::cross(corners[1] - corners[0], corners[2] - corners[0]));
  for (const Vector3& corner : corners) {
    // Corners are not shared between triangles, so each face keeps its own flat normal.
    mesh.parts[0].push_back(static_cast<std::uint32_t>(mesh.vertices.size()));
    mesh.vertices.push_back({.position = corner, .normal = normal, .color = color, .glow = 1});
  }
}

// Adds an octahedron.
void AddMark(engine::MeshData& mesh, Vector3 middle, float radius, const engine::Color& color) {
  for (int side = 0; side < 8; ++side) {
    // The three bits of the number choose the signs: side 5 has bits 1 and 4, which gives −x, +y
    // and −z.
    const Vector3 way(side & 1 ? -radius : radius, side & 2 ? -radius : radius,
                      side & 4 ? -radius : radius);
    const Vector3 x = middle + Vector3(way.x, 0, 0), y = middle + Vector3(0, way.y, 0),
                  z = middle + Vector3(0, 0, way.z);
    // An odd number of negative signs mirrors the triangle. Swapping two corners then keeps its
    // normal outward.
    const bool isMirrored = way.x * way.y * way.z < 0;
    AddTriangle(mesh, {x, isMirrored ? z : y, isMirrored ? y : z}, color);
  }
}

void AddLine(engine::MeshData& mesh, Vector3 from, Vector3 to, float width,
             const engine::Color& color) {
  // A horizontal vector across the line, so that the strip lies flat and faces up. The ends must
  // not be directly above each other.
  const Vector3 side = engine::Normalize(glm::cross(Vector3(0, 1, 0), to - from)) * (width / 2);
  AddTriangle(mesh, {from - side, to - side, to + side}, color);
  AddTriangle(mesh, {from - side, to + side, from + side}, color);
}

}  // namespace

engine::MeshData PathExport::DrawExportPoints() const {
  engine::MeshData mesh{.parts = {{}}};
  const std::vector<PathExportData>& points = GetExportPoints();
  for (std::size_t i = 0; i < points.size(); ++i) {
    const PathSegmentType kind = CheckPointSegmentType(points[i].slope, points[i].turnRadius);
    AddMark(mesh, points[i].position, drawExportPointRadius, drawSegmentColor.at(kind));
    if (i == 0) continue;
    AddLine(mesh, points[i - 1].position, points[i].position, drawExportPointRadius / 3,
            drawExportLineColor);
  }
  return mesh;
}

}  // namespace racer::race
