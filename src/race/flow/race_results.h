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

// Receives the results of the player's races and keeps each, also across restarts, until the player
// has seen it: after the race or, if it ended without the player, in the lobby.
//
// The current race ends with a result that names its room or no room. Trophy races accept no other.
// In other modes a result for an unknown room also counts if it arrives after the race, up to five
// seconds before its end, or while the connection to the room is lost. A repeated result may belong
// to an earlier race in that room, so it only counts if the room has closed and no other follows.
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
  // Matchmaking has begun. It may reuse rooms that the player left, so their results count again.
  static void OnMatchStarted();
  // Matchmaking found this room, which an earlier race may have used.
  static void OnRoomFound(const std::string& room);
  // The player joined with this athlete. Results need not say which entry it is.
  static void OnRoomJoined(const std::string& room, int unit);
  // The player has seen the result.
  static void OnResultSeen(const std::string& room);
  // The player has left the race.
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
