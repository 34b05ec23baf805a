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

// One of the player's races is over, whatever he looks at.
struct EventRaceResult {
  std::shared_ptr<const FinishResult> Result;
};

// Hears how the player's races end, and keeps each result until he has seen it: over the race, or
// in the lobby when that has ended without him, also after a new start of the game.
//
// The race that runs ends with the result that names its room, or none. Only trophy races must be
// named so: any other also ends with one of a name that nobody knows, when that comes after its end
// or at most five seconds before, or while its line is lost. One that was told before may be an
// earlier race's in that room, and counts only when the room has closed and nothing else comes.
class RaceResults : public core::ManagerOf<RaceResults, RaceResultsMsgHandler> {
 public:
  // Each mode names in its .cpp the push that ends its races. Its pipeline reads it by
  // `static std::shared_ptr<FinishResult> ReadResult(const Push&)`.
  template <class Pipeline, class Data, class Push>
  static bool Know(CompetitionType type, const SocketEvent<No, Push>& event) {
    GetModes().push_back(
        {type, event.name, &IsOf<Pipeline>, &Read<Pipeline, Push>, &Make<Pipeline, Data>});
    return true;
  }
  // One of them, once, over the lobby, which calls it when it stands free.
  void ShowUnseen();
  // The player looks for a race. It may run without him, in a room that he has left before.
  static void OnSought();
  // A race of his is found in that room, which may have served an earlier one.
  static void OnFound(const std::string& room);
  // His athlete there: results need not say which line is his.
  static void OnEntered(const std::string& room, int unit);
  // He has seen how that race ended.
  static void OnSeen(const std::string& room);
  // He has given it up.
  static void OnLeft(const std::string& room);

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

  // Whether a result is of the race that runs.
  enum class Fit { No, Maybe, Yes };

  void Hear(const pb::GeneralMsgData& push);
  static Fit Compare(const Mode& mode, const FinishResult& result, bool isNews);
};

}  // namespace racer::race
