#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/clip.h"

// The format of animation clips in model files.
namespace racer::engine {

struct JointTracks {
  std::vector<Vector4> pos, rot, scale;  // time, x, y, z
  BOOST_DESCRIBE_CLASS(JointTracks, (), (pos, rot, scale), (), ())
};

struct ClipFile {
  float length = 0;
  bool loop = false;
  std::string next;
  std::map<std::string, JointTracks> tracks;     // by joint
  std::vector<std::vector<std::string>> events;  // time, name
  BOOST_DESCRIBE_CLASS(ClipFile, (), (length, loop, next, tracks, events), (), ())
};

// Throws UnknownName for a joint that is not in `joints`, or for a malformed event.
std::shared_ptr<const Clip> MakeClip(const ClipFile& file, const std::vector<std::string>& joints,
                                     ClipStyle style);

}  // namespace racer::engine
