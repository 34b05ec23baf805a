/*
 * Loads a stored track and rejects one whose point and anchor counts do not fit together, since
 * the segment lookup reads the points without a range check.
 */
#include "race/track/bezier_path.h"

#include "engine/data/asset_files.h"
#include "engine/data/read_asset.h"

namespace racer::race {

std::array<engine::Vector3, 4> BezierPath::GetPointsInSegment(int index) const {
  const int first = index * 3;
  // The modulo closes the loop: with 12 points, segment 3 starts at point 9 and ends at point 0.
  return {points[first], points[first + 1], points[first + 2],
          points[(first + 3) % GetNumPoints()]};
}

std::shared_ptr<const BezierPath> LoadBezierPath(const std::string& pathResId) {
  // A name from outside must not contain path separators.
  if (pathResId.find_first_of("/\\.") != std::string::npos) return nullptr;
  const std::string file = "tracks/" + pathResId + ".json";
  auto path = std::make_shared<BezierPath>();
  if (!engine::FindAssetFile(file) || !engine::ReadAsset(file, *path)) return nullptr;
  // An open track of 7 points has 3 anchors and remainder 1; a closed one of 6 points has 2
  // anchors and remainder 0.
  const std::size_t anchors = path->points.size() / 3 + (path->isClosed ? 0 : 1);
  if (path->GetNumSegments() < 1 || path->points.size() % 3 != (path->isClosed ? 0 : 1) ||
      path->perAnchorExtraData.size() < anchors || path->perAnchorNormalsAngle.size() < anchors) {
    engine::LogError(file + ": the track has no points, or an anchor without data");
    return nullptr;
  }
  return path;
}

}  // namespace racer::race
