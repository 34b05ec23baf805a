// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/track/path_export_data.h"

namespace racer::race {

PathExportDataSet ExportPath(const VertexPath& path, bool isClosed, float meterBetweenPoints) {
  return {};
}
PathSegmentType CheckPointSegmentType(int slope, int turnRadius) { return {}; }

}  // namespace racer::race
