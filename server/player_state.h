#pragma once

#include "engine/data/type_description.h"
#include "server/player.h"

namespace racer::server {

void* UseState(Player& player, std::string_view feature, const engine::TypeDescription& type,
               bool mayChange);

// What a feature keeps of a player, by its described type:
//
//   struct RaceState {
//     int streak = 0, count = 0;
//     BOOST_DESCRIBE_CLASS(RaceState, (), (streak, count), (), ())
//     static RaceState& Of(Player& player) { return GetState<RaceState>(player, "races"); }
//   };
//
// Change it as you like, and ask again in the next request. Only members that have changed are
// written; one that is as at the beginning has no place in the file.
template <class State>
State& GetState(Player& player, std::string_view feature) {
  return *static_cast<State*>(UseState(player, feature, engine::TypeOf<State>(), true));
}
// For who only looks, which costs much less.
template <class State>
const State& ReadState(Player& player, std::string_view feature) {
  return *static_cast<State*>(UseState(player, feature, engine::TypeOf<State>(), false));
}

// Moments and counts by some id.
using NumbersById = std::map<std::string, std::int64_t, std::less<>>;

}  // namespace racer::server
