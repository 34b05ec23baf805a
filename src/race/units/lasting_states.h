#pragma once

#include <vector>

#include "proto/battle_response.pb.h"

namespace racer::race {

// The items and operations that currently affect athletes. The server only sends their beginning
// and end, so this is needed to catch up after missed frames.
class LastingStates {
 public:
  using State = response::SkillAndBuffState;

  void Note(const State& state);
  void Note(const response::FrameState& frame);
  bool Contains(const State& state) const { return Find(state) != states.end(); }
  const std::vector<State>& Get() const { return states; }

 private:
  std::vector<State>::const_iterator Find(const State& state) const;

  std::vector<State> states;  // each as received when it began
};

}  // namespace racer::race
