#pragma once

#include <map>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "race/track/path_export_data.h"

namespace racer::race {

class PathExport;

// A stretch of the track with a single type.
struct PathSegmentData {
  int SegmentIndex = 0;      // index of the exported point where it begins
  int MiddlePointIndex = 0;  // index in SegmentPoints
  race::PathSegmentType PathSegmentType = race::PathSegmentType::None;
  std::vector<engine::Vector3> SegmentPoints;  // in world space; at least two

  engine::Vector3 GetMiddle() const { return SegmentPoints[MiddlePointIndex]; }
};

// The piece of the track model that shows a segment.
struct PathSegmentEntity {
  engine::Ref<engine::SceneObject> Root;  // at the segment's center
  engine::Ref<engine::MeshRenderer> MeshRenderer;
  engine::Ref<engine::MeshCollider> Collider;  // detects taps; only enabled for marked segments
  bool isSolid = false;                        // whether Collider has its shape

  void SetColliderEnable(bool value);
  void SetMaterial(engine::Material& material);  // of everything but the lines
};

// Builds the model of a track: a ribbon with white edges and a dashed middle line. Each segment has
// its own piece.
class Path3DRender : public engine::Component {
 public:
  float pathWidth = 8;  // on each side of the center line
  float pathThickness = 3;
  float textureTiling = 1;  // repetitions of the texture along a segment
  float meterBetweenPoints = 1;
  engine::Ref<engine::Material> normalMaterial, lineMaterial;
  engine::Ref<engine::SceneObject> renderContent;

  void SetPathData(race::PathExport& pathExport);
  // Rebuilds all pieces.
  void DrawSegment();

  engine::Ref<race::PathExport> PathExport;
  std::vector<PathSegmentData> SegmentDataList;       // in the order of the track
  std::map<int, PathSegmentEntity> SegmentEntityDic;  // by SegmentIndex

  // Starts a new segment where track type or turn radius change. Drops segments with a single
  // point.
  static std::vector<PathSegmentData> CutSegments(const std::vector<PathExportData>& points);

  void OnDestroyed() override { Clear(); }

 private:
  void Clear();
  PathSegmentEntity MakeEntity(const PathSegmentData& segment, engine::MeshData piece);

  std::vector<engine::Ref<engine::Mesh>> meshes;

  BOOST_DESCRIBE_CLASS(Path3DRender, (Component),
                       (pathWidth, pathThickness, textureTiling, meterBetweenPoints, normalMaterial,
                        lineMaterial, renderContent),
                       (), ())
};

}  // namespace racer::race
