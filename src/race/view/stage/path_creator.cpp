// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/stage/path_creator.h"

namespace racer::race {

// Both getters return references and cannot answer with null, so they throw engine::MissingObject;
// SetBezierPath drops the path it is given.
const VertexPath& PathCreator::GetPath() const { throw engine::MissingObject(); }
const race::BezierPath& PathCreator::GetBezierPath() const { throw engine::MissingObject(); }
void PathCreator::SetBezierPath(race::BezierPath value) {}

}  // namespace racer::race
