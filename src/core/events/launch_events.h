#pragma once

// Between the launch, which stands above all features, and those that it starts.
namespace racer::core {

// Asks for a new start of the game with the same user.
struct EventReLaunch {};
// A purchase has begun: the next return from the background must not start the game anew.
struct EventBlockAutoReLaunch {};
// The server has told its state: at a launch, and each time that a lost connection is back. What
// was pushed meanwhile may never have arrived, so open screens show their state anew.
struct EventStateTold {
  // With all balances and athletes, where all that is paid shows. Promised at the launch only.
  bool isWhole = true;
};
// Something that was sent gets no answer, though the connection stands: the server should tell its
// state anew as soon as that disturbs nobody. Repeated until then.
struct EventStateWanted {};
// The player's home is ready.
struct EventHomeLoadEnd {};

}  // namespace racer::core
