#pragma once

// Events between features and the launch, whose headers features may not include.
namespace racer::core {

// Requests a relaunch of the game with the same user.
struct EventReLaunch {};
// Published when a purchase begins. The store's screen may keep the game in the background for a
// long time, and the game must not relaunch when it returns.
struct EventBlockAutoReLaunch {};
// The server has sent the player's state, at a launch or after a reconnect. Pushes may have been
// lost while the connection was down, so open screens refresh.
struct EventStateReceived {
  // Whether the state includes all balances and athletes, which show whether a payment was
  // accepted. Always true at launch.
  bool isComplete = true;
};
// Asks the game to reconnect, so that the server resends the player's state. Published when a
// request has had no answer for a long time, although the connection is up. Repeated every second,
// because the event is ignored while a reconnect would disturb the player, as in a race.
struct EventStateNeeded {};
// The player's home has loaded.
struct EventHomeLoadEnd {};

}  // namespace racer::core
