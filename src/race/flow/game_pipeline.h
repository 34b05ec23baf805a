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
  // The server knows by what is sent that it is the same search, or takes nothing for it. Else a
  // second request might be paid, too.
  virtual bool MayStartTwice() const { return true; }
  virtual void CancelMatch() = 0;
  virtual void Dispose() = 0;
};

// Carries one race from matching to the way home:
//
//   created → matching → connecting → loading → racing → ended → result held → result view
//
// Each mode derives its own, with its request and its result views, and hands it to the
// GameFlowManager; a pipeline is used once. Every wait for a server comes with an offer to leave;
// the game itself gives up no race that was found.
class GamePipeline : public engine::Tracked, public IGameClientReceiver {
 public:
  static constexpr float TimeoutDelay = 6;        // seconds, of every wait in the flow
  static constexpr float LongestStandstill = 30;  // of a race that loads, or gets no frames
  static constexpr float LongestWait = 120;       // for the athletes that arrive last

  bool InProgress = false;                   // the battle socket is in use
  bool RoomInitialized = false;              // the room has described itself
  bool IsDecided = false;                    // the room has closed properly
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
  // It was looked for at least so many milliseconds ago.
  bool MayHaveLasted(std::int32_t milliseconds) const;
  // The player has arrived, though others may still run, or his line is lost and he can't know it.
  bool MayBeOver() const;
  void ConnectServer();
  // Goes on with a race that an earlier run of the game has begun.
  void TakeUp(std::shared_ptr<const RoomDetail> roomDetail);
  // The same when no room of it is left.
  void BeginAnew();
  void DisconnectServer();
  // Dropped when it names another room: a race that was left ends, too.
  void ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult);
  void ShowResultView();
  void QuitGame();
  void QuitToHome();
  void CancelToReLaunch();
  // Once a frame: the race's own socket.
  void OnUpdate();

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
  // What the server tells of a race now is of that search, which it believes to go on.
  bool IsOfLeftSearch() const;
  void OnNetworkError(const std::string&) { isMatchLost = true; }
  void FindBack();
  void OnStateTold(const core::EventStateTold& state);
  void OnKickOut() { isMatchLost = true; }
  void OnMatchTimeout();
  void MatchCancel();
  void EndSearch();
  void OnConnectTimeout();
  void OnClosedReconnect();
  void OnClosedRoomNotExist();
  // Says why, and then leads home.
  void TipQuitToHome(const std::string& message, std::function<bool()> lasts);
  void OnFinishResultTimeout();
  void Reconnect();
  void TellReconnecting();
  void AskWhetherToLeave();
  void WaitForFinishResult(float delay = TimeoutDelay);
  void AskForFinishResult();
  void TellFinish();
  // The lobby shows how the race ends.
  void LeaveToLobby();
  bool MayTakeUpAnother() const;

  void ReceiveRoomInit(const std::string& bytes);
  engine::Task<> LoadRoom();
  void OnRoomLoaded(bool isLoaded);
  engine::Task<> LoadGameScene();
  void NoteProgress();
  bool StandsStill() const;

  engine::Tween timeout;
  core::TroubleBox trouble;
  std::uint32_t roomLoads = 0;
  double begun = 0;         // to look for it
  double lastProgress = 0;  // of loading, then of frames
  double lastTry = 0;       // to open the line to the room
  bool isMatchLost = false, isLineLost = false, isResultAskedFor = false, isTakenUp = false;
  bool isLoading = false;  // the scenes of the race do not stand yet: no view of the result either
};

}  // namespace racer::race
