#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "core/dialog/trouble_box.h"
#include "engine/base/object.h"
#include "engine/tween/tween.h"
#include "race/flow/match_loading.h"
#include "race/flow/race_data.h"
#include "race/room/game_client.h"

namespace racer::core {
struct EventStateTold;
}
namespace racer::race {

// Asks the server for a race of one mode and reports the room.
class IMatchReq : public engine::Tracked {
 public:
  std::function<std::shared_ptr<GameData>()> GetGameData;
  std::function<void(std::shared_ptr<const RoomDetail>)> OnMatchSuccess;
  std::function<void()> OnMatchRefused;

  virtual void StartMatch() = 0;
  virtual void CancelMatch() = 0;
  virtual void Dispose() = 0;
};

// Carries one race from matching to the way home:
//
//   created → matching → connecting → loading → racing → ended → result held → result view
//
// Each mode derives its own, with its request and its result views, and hands it to the
// GameFlowManager; a pipeline is used once. Every wait for a server is limited and ends with an
// offer to leave.
class GamePipeline : public engine::Tracked, public IGameClientReceiver {
 public:
  static constexpr float TimeoutDelay = 6;    // seconds, of every wait in the flow
  static constexpr float LongestSearch = 30;  // then nobody is found, or the race not reached

  bool InProgress = false;                   // the battle socket is in use
  bool RoomInitialized = false;              // the room has described itself
  std::shared_ptr<race::GameData> GameData;  // null once disposed
  std::unique_ptr<IMatchReq> MatchReq;
  race::MatchLoading MatchLoading;
  std::unique_ptr<IGameClient> GameClient;

  void OnConnected() override;
  void OnClosed(int code) override;
  void OnError(const std::string& message) override;
  void OnReceiveEvent(const std::string& eventName, const std::string& bytes) override;

  // Overrides of Init, Dispose and the Load… methods call these first.
  virtual void Init(std::shared_ptr<race::GameData> gameData);
  virtual void Dispose();
  virtual std::unique_ptr<IMatchReq> CreateMatchReq() = 0;
  virtual void LoadGameAd();
  virtual void LoadGameBehavior() {}
  virtual void LoadHomeScene();
  virtual void ShowModeScreen() {}  // over the home to which the race leads back
  virtual void LoadGameAudio();
  virtual void ShowFinishView() = 0;  // its continue action calls ShowResultView
  virtual void HideFinishView() = 0;
  virtual void DoResultViewShow() = 0;
  // How many medals the player has from earlier races; nothing where there are none to win.
  virtual std::optional<int> GetClaimedMedals() const { return std::nullopt; }

  void MatchStart();
  // No room has been found yet.
  bool IsMatching() const { return GameData && !GameData->RoomDetail; }
  // The connection broke meanwhile, and the server has not yet told what it knows.
  bool IsMatchLost() const { return IsMatching() && isMatchLost; }
  void ConnectServer();
  void DisconnectServer();
  // Dropped when it names another room: a race that was left ends, too.
  void ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult);
  void ShowResultView();
  void QuitGame();
  void QuitToHome();
  void CancelToReLaunch();

 private:
  using Step = void (GamePipeline::*)();

  // An action for later that does nothing once this race is over.
  std::function<void()> Later(Step step);
  // One at most; a new one replaces it.
  void ScheduleTimeout(Step step, float delay = TimeoutDelay);
  void StopTimeout() { timeout.Kill(); }

  void AskForMatch();
  void OnMatchSuccess(std::shared_ptr<const RoomDetail> roomDetail);
  void OnMatchRefused();
  // The player has given a search up before this one, and the server may not have known in time.
  bool FollowsLeftSearch() const;
  void OnNetworkError(const std::string&) { isMatchLost = true; }
  void OnStateTold(const core::EventStateTold&);
  void OnKickOut() { isMatchLost = true; }
  void OnMatchTimeout();
  void WaitForMatch();
  void MatchCancel();
  void GiveUpSearch();
  void EndSearch();
  void OnConnectTimeout();
  void GiveUpConnecting();
  void OnClosedReconnect();
  void OnClosedRoomNotExist();
  // Says why, and then leads home.
  void TipQuitToHome(const std::string& message);
  void OnFinishResultTimeout();
  void Reconnect();
  void WaitForFinishResult();
  void AskForFinishResult();
  void TellFinish();
  // The lobby shows how the race ends.
  void LeaveToLobby();

  void ReceiveRoomInit(const std::string& bytes);
  engine::Task<> LoadRoom();
  void OnRoomLoaded(bool isLoaded);
  engine::Task<> LoadGameScene();

  engine::Tween timeout;
  core::TroubleBox trouble;
  std::uint32_t roomLoads = 0;
  bool isMatchLost = false, isResultAskedFor = false;
  bool isLoading = false;  // the scenes of the race do not stand yet: no view of the result either
};

}  // namespace racer::race
