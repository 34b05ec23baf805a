#pragma once

#include <memory>
#include <string>

#include "engine/base/delegate.h"
#include "engine/scene/transform.h"
#include "race/track/vertex_path.h"

namespace racer::race {

// The track of a map in the scene. GetPath() uses the local space of this object, which in races
// equals world space. The preview moves the points of its own copy.
class PathCreator : public engine::Component {
 public:
  std::string path;  // name in assets/tracks

  // Throws MissingObject if the track does not exist.
  const VertexPath& GetPath() const;
  const race::BezierPath& GetBezierPath() const;
  void SetBezierPath(race::BezierPath value);
  engine::Event<> pathUpdated;

 private:
  mutable std::shared_ptr<const race::BezierPath> bezierPath;
  mutable std::shared_ptr<const VertexPath> vertexPath;

  BOOST_DESCRIBE_CLASS(PathCreator, (Component), (path), (), ())
};

}  // namespace racer::race
