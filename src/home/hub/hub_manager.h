#pragma once

#include <string>

#include "home/games/game_model.h"
#include "home/hub/hub_data.h"
#include "net/config/deferred.h"
#include "net/push/awaited_answer.h"
#include "net/push/optimistic_changes.h"
#include "net/push/reliable_requests.h"
#include "net/push/routes.h"
#include "ui/home/home_events.h"

namespace racer::home {

// The table "homeHubCfg".
struct HubCfg {
  std::int32_t MaxAnimals = 0;                                // most athletes in the home
  engine::OrderedMap<std::string, HomeGameModelCfg> GameCfg;  // by GameModel number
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

// Manages the player's home: its athletes, its furniture, and who plays on what. Also handles
// visits, likes and the best scores of the home's games. Changes are sent at once and stored on the
// device. The server's pushes correct them, and a refusal reverts them. Available as
// Context::Services<HubManager>().
class HubManager : public core::ManagerOf<HubManager, HubMsgHandler> {
 public:
  net::ConfigDeferred<home::HubCfg> HubCfg{"homeHubCfg"};
  // Always the same object, so views that hold it see every change.
  const std::shared_ptr<home::HubData> HubData = std::make_shared<home::HubData>();
  engine::OrderedMap<std::int32_t, std::int32_t>
      MiniGameRecord;  // best scores by GameModel, as received from the server

  void Init() override;
  void Dispose() override;

  // Replaces the athletes who live in the home.
  void SaveAthlete(const engine::OrderedSet<std::int32_t>& athIdSet);
  // Call these after changing HubData, to send and store the change.
  void SaveAthletePlay(const HubAthletePlayState& state);
  void SaveInteractState(std::int32_t interactId, std::int32_t state);
  void SaveInteractPos(std::int32_t interactId, engine::Vector3 position);
  // Resets the positions of the furniture, and who plays on it.
  void ResetHub();

  // Covers the screen and opens that player's home, or shows why it cannot be opened.
  void LoadOtherLayout(const std::string& userId);
  // If the server refuses, the screen receives net::EventPushRefused.
  void Like(const std::string& userId, bool isLiked);
  // The answers are published as pb::HomeStrangerList.
  void StrangerListReq();
  void StrangerListRefreshReq();

  // Reports a passed stage or the end of a game. Returns false if it could not be sent now. The
  // result of a finished game is kept until the server has received it.
  bool RecordMiniGame(GameModel gameModel, std::int32_t addScore, std::int32_t totalScore,
                      bool isFinish);
  // Includes new records that the server has not sent yet.
  std::int32_t GetBestScore(GameModel gameModel) const;

 private:
  friend HubMsgHandler;

  void SaveAllData();
  void LayoutSync(const pb::HomeSelfLayout& message);
  void OtherLayoutResp(const pb::HomeOtherLayout& message);
  void MiniGameRecordSync(const pb::HomeGameRecordSync& message);
  void StrangerListResp(const pb::HomeStrangerList& message);

  void RollBack(const net::OptimisticChanges<home::HubData>::Changes& refused);
  void OnStateReceived(const core::EventStateReceived&);
  static void SendLike(const std::string& userId, bool isLiked);
  // Returns when the report of a new best score counts as received.
  net::ReliableRequests::Outcome Expect(const pb::HomeGameFinishReq& report);
  void RecordChange();
  void SetOnDuty() const;
  void ShowHome();
  void OnVisitHome(const ui::EventVisitHome& event) { LoadOtherLayout(event.UserId); }

  net::AwaitedAnswer visit;
  std::string host;  // user ID of the home visited last
  net::ReliableRequests results;
  std::map<std::int32_t, std::int32_t> ownBest;  // best scores that the server may not know yet
  home::HubData known;                           // the home after the last change or push
  net::OptimisticChanges<home::HubData> changes;
  net::OptimisticChanges<bool, std::string> likes;  // by user ID of the home's owner
};

}  // namespace racer::home
