// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/track/bezier_path.h"

namespace racer::race {

std::array<engine::Vector3, 4> BezierPath::GetPointsInSegment(int index) const { return {}; }
const BezierPath* FindBezierPath(std::string_view pathResId) { return {}; }

}  // namespace racer::race
