#include "race/track/bezier_path.h"

#include <map>
#include <memory>

#include "engine/data/asset_files.h"
#include "engine/data/json.h"

namespace racer::race {

namespace {

std::unique_ptr<const BezierPath> Load(const std::string& name) {
  const std::optional<std::string> text = engine::ReadAssetFile("tracks/" + name + ".json");
  BezierPath path;
  if (!text || !engine::ReadJson(*text, path, name)) return nullptr;
  const std::size_t anchors = path.points.size() / 3 + (path.isClosed ? 0 : 1);
  if (path.GetNumSegments() < 1 || path.points.size() % 3 != (path.isClosed ? 0 : 1) ||
      path.perAnchorExtraData.size() < anchors || path.perAnchorNormalsAngle.size() < anchors) {
    engine::LogError(name + ": the track lacks points, or data of its anchors");
    return nullptr;
  }
  return std::make_unique<BezierPath>(std::move(path));
}

}  // namespace

std::array<engine::Vector3, 4> BezierPath::GetPointsInSegment(int index) const {
  const int first = index * 3;
  return {points[first], points[first + 1], points[first + 2],
          points[(first + 3) % GetNumPoints()]};
}

const BezierPath* FindBezierPath(std::string_view pathResId) {
  static std::map<std::string, std::unique_ptr<const BezierPath>, std::less<>> paths;
  auto found = paths.find(pathResId);
  if (found == paths.end()) {
    const std::string name(pathResId);
    // A name from outside is never a piece of a path.
    const bool isName = name.find_first_of("/\\.") == std::string::npos;
    found = paths.emplace(name, isName ? Load(name) : nullptr).first;
  }
  return found->second.get();
}

}  // namespace racer::race
