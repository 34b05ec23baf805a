#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "net/push/routes.h"
#include "proto/parse_message.h"
#include "race/flow/game_flow_manager.h"

namespace racer::race {

class RaceResults;

class RaceResultsMsgHandler : public net::ManagerMsgHandler<RaceResults> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Published for each new result of the player's races.
struct EventRaceResult {
  std::shared_ptr<const FinishResult> Result;
};

// Receives the results of the player's races. Keeps each result, even across restarts, until the
// player has seen it. If the race ended without the player, the lobby shows the result.
//
// A result ends the current race if it names the race's room or no room. There are two exceptions:
// - A result for an unknown room may belong to the current race, too, except in trophy races. It
//   counts if the race is over or its connection is lost, now or within the next five seconds.
// - A repeated result may belong to an earlier race in the same room. It only counts if the room
//   has closed and no other result follows.
class RaceResults : public core::ManagerOf<RaceResults, RaceResultsMsgHandler> {
 public:
  // Registers the push that ends a mode's races. Called in the mode's .cpp. The pipeline needs a
  // `static std::shared_ptr<FinishResult> ReadResult(const Push&)`.
  template <class Pipeline, class Data, class Push>
  static bool RegisterMode(CompetitionType type, const SocketEvent<No, Push>& event) {
    GetModes().push_back(
        {type, event.name, &IsOf<Pipeline>, &Read<Pipeline, Push>, &Make<Pipeline, Data>});
    return true;
  }
  // Shows one unseen result. Called by the lobby while nothing else is open.
  void ShowUnseen();
  // Called when matchmaking starts. Accepts results of rooms that the player has left, because the
  // server may use such a room again.
  static void OnMatchStarted();
  // Called when matchmaking has found the room. Its results are accepted from now on, even if the
  // player has left an earlier race there.
  static void OnRoomFound(const std::string& room);
  // Called when the player has joined the room. Stores `unit`, the number of their athlete, because
  // a result may not say which of its entries is the player's.
  static void OnRoomJoined(const std::string& room, int unit);
  // Called when the player has seen the result of the race in that room.
  static void OnResultSeen(const std::string& room);
  // Called when the player has left the race in that room before its end.
  static void OnRaceLeft(const std::string& room);

 private:
  friend RaceResultsMsgHandler;
  struct Mode {
    CompetitionType type;
    std::string_view event;
    bool (*isOf)(const GamePipeline* race);
    std::shared_ptr<FinishResult> (*read)(const std::string& bytes);
    std::shared_ptr<GamePipeline> (*make)();
  };

  static std::vector<Mode>& GetModes();
  template <class Pipeline>
  static bool IsOf(const GamePipeline* race) {
    return dynamic_cast<const Pipeline*>(race) != nullptr;
  }
  template <class Pipeline, class Push>
  static std::shared_ptr<FinishResult> Read(const std::string& bytes) {
    Push message;
    if (!ParseMessage(bytes, message)) throw std::runtime_error("unreadable result of a race");
    return Pipeline::ReadResult(message);
  }
  template <class Pipeline, class Data>
  static std::shared_ptr<GamePipeline> Make() {
    auto race = std::make_shared<Pipeline>();
    race->GameData = std::make_shared<Data>();
    return race;
  }

  // Whether a result belongs to the current race.
  enum class Fit { No, Maybe, Yes };

  void OnResultPush(const pb::GeneralMsgData& push);
  static Fit Compare(const Mode& mode, const FinishResult& result, bool isNew);
};

}  // namespace racer::race
