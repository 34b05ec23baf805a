#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "core/dialog/problem_box.h"
#include "engine/base/object.h"
#include "engine/tween/tween.h"
#include "race/flow/match_loading.h"
#include "race/flow/matchmaking.h"
#include "race/flow/race_data.h"
#include "race/room/game_client.h"

namespace racer::race {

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
  race::Matchmaking Matchmaking{*this};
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
  bool IsMatchInterrupted() const { return IsMatching() && Matchmaking.IsInterrupted(); }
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

  // Runs the action after `delay` seconds. Replaces a timeout that is already scheduled.
  void ScheduleTimeout(std::function<void()> action, float delay = TimeoutDelay);

 private:
  void StopTimeout() { timeout.Kill(); }
  void ReconnectInBackground();
  void OnConnectTimeout();
  void OnClosedReconnect();
  void OnClosedRoomNotExist();
  // Shows the message as long as `lasts` returns true. Its button leads to the lobby.
  void TipQuitToHome(const std::string& message, std::function<bool()> lasts);
  void Reconnect();
  void ShowReconnecting();
  void AskWhetherToLeave();
  // Offers to ask for the result after `delay` seconds. If the game has already asked, the result
  // will not come any more, so the player can only leave.
  void WaitForFinishResult(bool isAskedFor, float delay = TimeoutDelay);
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
  double lastProgress = 0;  // last loading step or frame
  double lastTry = 0;       // last attempt to connect to the room
  bool isResumed = false;
  bool isLoading = false;  // the race scenes are not ready, so no finish view can open
};

}  // namespace racer::race
