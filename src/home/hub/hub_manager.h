#pragma once

#include <string>

#include "home/games/game_model.h"
#include "home/hub/hub_data.h"
#include "net/config/deferred.h"
#include "net/push/awaited_answer.h"
#include "net/push/routes.h"
#include "net/push/silent_changes.h"
#include "net/push/sure_requests.h"
#include "ui/home/home_events.h"

namespace racer::home {

// The table "homeHubCfg".
struct HubCfg {
  std::int32_t MaxAnimals = 0;                                // who live at home at once
  engine::OrderedMap<std::string, HomeGameModelCfg> GameCfg;  // by the number of the game
};
BOOST_DESCRIBE_STRUCT(HubCfg, (), (MaxAnimals, GameCfg))

class HubManager;

class HubMsgHandler : public net::ManagerMsgHandler<HubManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void GameStageChange(const pb::ItemChangeResp& message);
};

// The player's home: who lives there, what stands where and who plays on what; the ways to other
// homes and whether he likes them, and the best scores of the home's games. Each change is sent at
// once and kept on the device; a push of the server corrects it, a refusal takes it back. Reached
// with Context::Services<HubManager>().
class HubManager : public core::ManagerOf<HubManager, HubMsgHandler> {
 public:
  net::ConfigDeferred<home::HubCfg> HubCfg{"homeHubCfg"};
  // Always the same record: who shows it sees what becomes of it.
  const std::shared_ptr<home::HubData> HubData = std::make_shared<home::HubData>();
  engine::OrderedMap<std::int32_t, std::int32_t>
      MiniGameRecord;  // by GameModel, as the server has told

  void Init() override;
  void Dispose() override;

  // Others live there from now on.
  void SaveAthlete(const engine::OrderedSet<std::int32_t>& athIdSet);
  // These tell what has been changed in the record.
  void SaveAthletePlay(const HubAthletePlayState& state);
  void SaveInteractState(std::int32_t interactId, std::int32_t state);
  void SaveInteractPos(std::int32_t interactId, engine::Vector3 position);
  // Furniture goes back to its place, and nobody plays.
  void ResetHub();

  // Covers the screen and goes to that player's home, or tells why not.
  void LoadOtherLayout(const std::string& userId);
  // The screen hears a refusal as net::EventPushRefused.
  void Like(const std::string& userId, bool isLiked);
  // The answers are published as pb::HomeStrangerList.
  void StrangerListReq();
  void StrangerListRefreshReq();

  // A stage of a game was passed, or the game has ended. False when nobody hears it; the result of
  // one that has ended is told until the server has it.
  bool RecordMiniGame(GameModel gameModel, std::int32_t addScore, std::int32_t totalScore,
                      bool isFinish);
  // The server need not tell a record that was just set.
  std::int32_t GetBestScore(GameModel gameModel) const;

 private:
  friend HubMsgHandler;

  void SaveAllData();
  void LayoutSync(const pb::HomeSelfLayout& message);
  void OtherLayoutResp(const pb::HomeOtherLayout& message);
  void MiniGameRecordSync(const pb::HomeGameRecordSync& message);
  void StrangerListResp(const pb::HomeStrangerList& message);

  void TakeBack(const net::SilentChanges<home::HubData>::Changes& refused);
  void OnStateTold(const core::EventStateTold&);
  static void TellLike(const std::string& userId, bool isLiked);
  net::SureRequests::Outcome Expect(const pb::HomeGameFinishReq& report);  // of a best score
  void NoteChange();
  void SetOnDuty() const;
  void ShowHome();
  void OnVisitHome(const ui::EventVisitHome& event) { LoadOtherLayout(event.UserId); }

  net::AwaitedAnswer visit;
  std::string host;  // of the latest visit
  net::SureRequests results;
  std::map<std::int32_t, std::int32_t> ownBest;  // that the server may not have told yet
  home::HubData known;                           // since the last change, or as the server told it
  net::SilentChanges<home::HubData> changes;
  net::SilentChanges<bool, std::string> likes;  // by host
};

}  // namespace racer::home
