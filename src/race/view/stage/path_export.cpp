// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/stage/path_export.h"

namespace racer::race {

// CalPoints and PathFitter change nothing, and GetPathCreator throws engine::MissingObject because
// a reference cannot be null.
void PathExport::CalPoints(float spacing) {}
void PathExport::PathFitter() {}
PathCreator& PathExport::GetPathCreator() const { throw engine::MissingObject(); }

}  // namespace racer::race
