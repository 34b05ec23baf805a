/*
 * Loads the track on first use, derives the path from it and keeps both until SetBezierPath brings
 * a new curve.
 */
#include "race/stage/path_creator.h"

namespace racer::race {

RACER_COMPONENT(PathCreator);

const BezierPath& PathCreator::GetBezierPath() const {
  if (!bezierPath) bezierPath = LoadBezierPath(path);
  if (!bezierPath) throw engine::MissingObject("there is no track " + path);
  return *bezierPath;
}

const VertexPath& PathCreator::GetPath() const {
  if (!vertexPath) vertexPath = std::make_shared<VertexPath>(GetBezierPath());
  return *vertexPath;
}

void PathCreator::SetBezierPath(BezierPath value) {
  bezierPath = std::make_shared<BezierPath>(std::move(value));
  // Must come before the event, so that listeners who call GetPath get the new path.
  vertexPath.reset();
  pathUpdated();
}

}  // namespace racer::race
