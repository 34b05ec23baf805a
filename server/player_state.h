#pragma once

#include "engine/data/type_description.h"
#include "server/player.h"

namespace racer::server {

void* UseState(Player& player, std::string_view feature, const engine::TypeDescription& type,
               bool mayChange);

// Returns what a feature stores about a player. `State` is usually a class with
// BOOST_DESCRIBE_CLASS:
//
//   struct RaceState {
//     int streak = 0, count = 0;
//     BOOST_DESCRIBE_CLASS(RaceState, (), (streak, count), (), ())
//     static RaceState& Of(Player& player) { return GetState<RaceState>(player, "races"); }
//   };
//
// Change it freely, but do not keep the reference after the current request. Only changed members
// are written. Members that have their initial value are left out of the file.
template <class State>
State& GetState(Player& player, std::string_view feature) {
  return *static_cast<State*>(UseState(player, feature, engine::TypeOf<State>(), true));
}
// Read-only access; much cheaper.
template <class State>
const State& ReadState(Player& player, std::string_view feature) {
  return *static_cast<State*>(UseState(player, feature, engine::TypeOf<State>(), false));
}

// Times or counts by id.
using NumbersById = std::map<std::string, std::int64_t, std::less<>>;

}  // namespace racer::server
