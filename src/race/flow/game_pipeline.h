#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "core/dialog/problem_box.h"
#include "engine/base/object.h"
#include "engine/tween/tween.h"
#include "race/flow/match_loading.h"
#include "race/flow/race_data.h"
#include "race/room/game_client.h"

namespace racer::core {
struct EventStateReceived;
}
namespace racer::race {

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

// Runs one race from matchmaking to the return home:
//
//   created → matching → connecting → loading → racing → finish view → result view
//
// Each mode derives its own pipeline, with its request and its result views, and passes it to the
// GameFlowManager. A pipeline runs a single race. The player can leave whenever the game waits for
// a server. The game itself never gives up a race that was found.
class GamePipeline : public engine::Tracked, public IGameClientReceiver {
 public:
  static constexpr float TimeoutDelay = 6;            // seconds; default of ScheduleTimeout
  static constexpr float StallTimeout = 30;           // seconds without progress; see IsStalled
  static constexpr float FinishedStallTimeout = 120;  // the limit once the player has finished

  bool InProgress = false;                   // the battle socket is in use
  bool RoomInitialized = false;              // the room has sent its description
  std::shared_ptr<race::GameData> GameData;  // null once disposed
  std::unique_ptr<IMatchReq> MatchReq;
  race::MatchLoading MatchLoading;
  std::unique_ptr<IGameClient> GameClient;

  void OnConnected() override;
  void OnClosed(int code) override;
  void OnError(const std::string& message) override;
  void OnReceiveEvent(const std::string& eventName, const std::string& bytes) override;

  // An override of Init, Dispose or a Load… method must call the base method first.
  virtual void Init(std::shared_ptr<race::GameData> gameData);
  virtual void Dispose();
  virtual std::unique_ptr<IMatchReq> CreateMatchReq() = 0;
  virtual void LoadGameAd();
  virtual void LoadGameBehavior() {}
  virtual void LoadHomeScene();
  virtual void ShowModeScreen() {}  // opens the mode's screen after the return home
  virtual void LoadGameAudio();
  virtual void ShowFinishView() = 0;  // the view must end by calling ShowResultView
  virtual void HideFinishView() = 0;
  virtual void DoResultViewShow() = 0;
  // Medals that the player won in earlier races; nullopt if the mode has no medals.
  virtual std::optional<int> GetClaimedMedals() const { return std::nullopt; }

  void MatchStart();
  // Whether no room has been found yet.
  bool IsMatching() const { return GameData && !GameData->RoomDetail; }
  // Whether the connection dropped during matchmaking, and the server has not sent the player's
  // state again yet.
  bool IsMatchInterrupted() const { return IsMatching() && isMatchInterrupted; }
  // Whether the server may have found a race since matchmaking began without the game noticing.
  bool MayHaveMissedRace() const { return isMatchInterrupted || matchRequests > 1; }
  // Whether matchmaking began at least that long ago.
  bool HasMatchedFor(std::int32_t milliseconds) const;
  // Whether the player has finished, the room has closed, or the connection to it is lost.
  bool MayBeOver() const;
  void ConnectServer();
  // Resumes a race that is running on the server without the player.
  void Resume(std::shared_ptr<const RoomDetail> roomDetail);
  // Starts matchmaking again for an interrupted race whose room is gone.
  void RestartMatchmaking();
  void DisconnectServer();
  // Ends the race with its result. Ignores results of other rooms, such as a room that the player
  // has left.
  void ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult);
  void ShowResultView();
  void QuitGame();
  void QuitToHome();
  void CancelToReLaunch();
  // Called once a frame. Updates and reconnects the battle socket.
  void OnUpdate();

 private:
  using Step = void (GamePipeline::*)();

  // Returns a callback that runs the step, unless this race is over by then.
  std::function<void()> Later(Step step);
  // Runs the step after `delay` seconds. Replaces a timeout that is already scheduled.
  void ScheduleTimeout(Step step, float delay = TimeoutDelay);
  void StopTimeout() { timeout.Kill(); }

  void RequestMatch();
  void OnMatchSuccess(std::shared_ptr<const RoomDetail> roomDetail);
  void OnMatchRefused();
  // Whether a race that the server reports now may belong to canceled matchmaking.
  bool MayBelongToCanceledMatch() const;
  void OnNetworkError(const std::string&) { isMatchInterrupted = true; }
  void ReconnectInBackground();
  void OnStateReceived(const core::EventStateReceived& state);
  void OnKickOut() { isMatchInterrupted = true; }
  void OnMatchTimeout();
  void MatchCancel();
  void EndSearch();
  void OnConnectTimeout();
  void OnClosedReconnect();
  void OnClosedRoomNotExist();
  // Shows the message as long as `lasts` returns true. Its button leads to the lobby.
  void TipQuitToHome(const std::string& message, std::function<bool()> lasts);
  void OnFinishResultTimeout();
  void Reconnect();
  void ShowReconnecting();
  void AskWhetherToLeave();
  void WaitForFinishResult(float delay = TimeoutDelay);
  void AskForFinishResult();
  void ShowFinish();
  // Leads to the lobby, which shows the result later, or into another unfinished race.
  void LeaveToLobby();
  bool CanResumeAnother() const;

  void ReceiveRoomInit(const std::string& bytes);
  engine::Task<> LoadRoom();
  void OnRoomLoaded(bool isLoaded);
  engine::Task<> LoadGameScene();
  void NoteProgress();
  bool IsStalled() const;

  // The connection to the room while InProgress.
  enum class RoomLink { Fine, Lost, ClosedByServer };

  engine::Tween timeout;
  core::ProblemBox problem;
  RoomLink roomLink = RoomLink::Fine;
  std::uint32_t roomLoads = 0;
  double begun = 0;         // start of matchmaking
  double lastProgress = 0;  // last loading step or frame
  double lastTry = 0;       // last attempt to connect to the room
  // How many matchmaking requests were sent. After several, a room that no longer exists may be the
  // room of an earlier request, so the game keeps waiting for the current one.
  int matchRequests = 0;
  bool isMatchInterrupted = false, isResultAskedFor = false, isResumed = false;
  bool isLoading = false;  // the race scenes are not ready, so no finish view can open
};

}  // namespace racer::race
