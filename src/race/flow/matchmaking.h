#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/object.h"
#include "net/push/sent_requests.h"
#include "race/flow/race_data.h"

namespace racer::core {
struct EventStateReceived;
}
namespace racer::race {

class GamePipeline;

// Sends the matchmaking request of one mode, and reports the room that the server finds.
class IMatchReq : public engine::Tracked {
 public:
  std::function<std::shared_ptr<GameData>()> GetGameData;
  std::function<void(std::shared_ptr<const RoomDetail>)> OnMatchSuccess;
  std::function<void()> OnMatchRefused;

  virtual void StartMatch() = 0;
  // Whether StartMatch can be repeated without charging the player twice, because the race is free
  // or the server recognizes the repeated request.
  virtual bool CanRepeatStart() const { return true; }
  virtual void CancelMatch() = 0;
  virtual void Dispose() = 0;
};

// Finds the room of a race. Sends the request again after a lost connection. The player can cancel
// if no answer comes.
class Matchmaking : public engine::Tracked {
 public:
  explicit Matchmaking(GamePipeline& race) : race(race) {}

  void Init();  // once the race has its MatchReq
  void Request();
  // Called if the room is gone. If it may be the room of an earlier request or of canceled
  // matchmaking, waits for the room of the current request and returns true.
  bool ContinueWithoutRoom();
  // Whether the game is looking for a room, but the server may not know it, because the connection
  // has dropped since the last request.
  bool IsInterrupted() const;
  // Whether the server may have run a race of that length without the game noticing.
  bool MayHaveMissedRace(std::int32_t milliseconds) const;

 private:
  void AwaitRoom();
  void OnFound(std::shared_ptr<const RoomDetail> room);
  void OnConnectionLost() { connection = Connection::Lost; }
  void OnStateReceived(const core::EventStateReceived& state);
  void Cancel();
  void End();

  // The main connection since the last request. Until it is restored, which means that the player's
  // state has arrived, the server may still report the room of that request.
  enum class Connection { Kept, Lost, Restored };

  GamePipeline& race;
  double begun = 0;  // time of the first request
  int requests = 0;  // after several, a room that is gone may be the room of an earlier one
  Connection connection = Connection::Kept;
};

// Canceled matchmaking. Resends the cancellation if the connection dropped before the server
// received it, so that the player is refunded.
class CanceledMatch : public engine::Tracked {
 public:
  CanceledMatch(std::unique_ptr<IMatchReq> request, std::shared_ptr<GameData> gameData);
  // Whether the server has received the cancellation. If not, a race that the server reports may
  // come from this matchmaking.
  bool IsAcknowledged() const { return cancellation->HasArrived(); }
  // Called when the next race is set up. Stops listening for rooms, because any new room belongs to
  // that race.
  void OnNextMatch() { request->Dispose(); }

 private:
  void Cancel();
  void OnStateReceived(const core::EventStateReceived&);

  const std::unique_ptr<IMatchReq> request;
  net::SentRequests::Ticket cancellation;
};

}  // namespace racer::race
