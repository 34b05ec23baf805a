/*
 * Keeps a list of the item and operation states in progress, adding each when it begins and
 * dropping it when it ends.
 */
#include "race/units/lasting_states.h"

#include <algorithm>

#include "race/units/unit_types.h"

namespace racer::race {

std::vector<LastingStates::State>::const_iterator LastingStates::Find(const State& state) const {
  return std::ranges::find_if(states, [&](const State& other) {
    // These three fields identify a state. The flag is left out, so that an end finds its
    // beginning.
    return other.triggerid() == state.triggerid() && other.skillid() == state.skillid() &&
           other.statetype() == state.statetype();
  });
}

void LastingStates::Note(const State& state) {
  const auto type = static_cast<EffectStateType>(state.statetype());
  if (type != EffectStateType::Item && type != EffectStateType::Operate) return;
  const auto known = Find(state);
  // Any flag other than StateBegins counts as an end. A repeated beginning, or an end without a
  // beginning, changes nothing.
  if (state.stateflag() != StateBegins) {
    if (known != states.end()) states.erase(known);
  } else if (known == states.end()) {
    states.push_back(state);
  }
}

void LastingStates::Note(const response::FrameState& frame) {
  for (const response::UnitStateEntry& unit : frame.unitstatemap()) {
    for (const State& state : unit.value().skillbuffstate()) Note(state);
  }
}

}  // namespace racer::race
