#pragma once

#include "engine/base/object.h"

namespace racer::race {

class GamePipeline;

// Keeps a race connected to its room. Reconnects by itself, and asks the player whether to go on if
// the race makes no progress.
class RoomLink : public engine::Tracked {
 public:
  explicit RoomLink(GamePipeline& race) : race(race) {}

  // Called when the race starts to need the connection, and when it no longer does.
  void Begin();
  void End() { state = State::Unused; }
  bool IsInUse() const { return state != State::Unused; }
  bool IsFine() const { return state == State::Fine; }
  void OnConnected();
  // `isRaceOver` says that the server has closed the room, so the result is on its way.
  void OnClosed(bool isRaceOver);
  // Called for each loading step and frame of the race.
  void NoteProgress();
  // Called once a frame.
  void Update();

 private:
  enum class State { Unused, Fine, Lost, ClosedByServer };

  void AwaitConnection();
  void AwaitDescription();
  void ReconnectInBackground();
  void OfferRetry();
  void Reconnect();
  void ShowReconnecting();
  bool IsStalled() const;
  void OfferToLeave();

  GamePipeline& race;
  State state = State::Unused;
  double lastProgress = 0;
  double lastTry = 0;  // last attempt to connect
};

}  // namespace racer::race
