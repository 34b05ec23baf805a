// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/stage/path_fitter_tool.h"

namespace racer::race {

engine::Vector3 PathFitterTool::FitterToGround(int layer, engine::Vector3 position) { return {}; }

}  // namespace racer::race
