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
#include "race/flow/room_link.h"
#include "race/room/game_client.h"

namespace racer::race {

// Runs one race from matchmaking to the return home:
//
//   matching    IsMatching: Matchmaking looks for a room.
//   connecting  RoomLink connects to the room. Ends with the room's description: RoomInitialized.
//   loading     IsLoading: the map, the athletes and the scenes load.
//   racing      RoomLink keeps the connection.
//   ended       The room has closed, so InProgress is false. The result is on its way.
//   result      GameData has a FinishResult. The finish view leads to the result view, then home.
//
// The result may arrive in any phase after connecting. Most modes open the finish view before it,
// when the player's athlete arrives.
//
// Each mode derives its own pipeline, with its request and its result views, and passes it to the
// GameFlowManager. A pipeline runs a single race. The player can leave whenever the game waits for
// a server. The game itself never gives up a race that was found.
class GamePipeline : public engine::Tracked, public IGameClientReceiver {
 public:
  static constexpr float TimeoutDelay = 6;   // seconds; default of ScheduleTimeout
  static constexpr float StallTimeout = 30;  // seconds without progress; see RoomLink

  bool RoomInitialized = false, IsLoading = false;
  std::shared_ptr<race::GameData> GameData;  // null once disposed
  std::unique_ptr<IMatchReq> MatchReq;
  race::MatchLoading MatchLoading;
  race::Matchmaking Matchmaking{*this};
  std::unique_ptr<IGameClient> GameClient;
  race::RoomLink RoomLink{*this};
  core::ProblemBox Problem;  // says why the race does not go on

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
  // Whether the race needs its room. False once the room has closed or the result has arrived.
  bool InProgress() const { return RoomLink.IsInUse(); }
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
  void StopTimeout() { timeout.Kill(); }
  // Shows the message as long as `lasts` returns true. Its button leads to the lobby.
  void TipQuitToHome(const std::string& message, std::function<bool()> lasts);

 private:
  void OnClosedRoomNotExist();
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

  engine::Tween timeout;
  std::uint32_t roomLoads = 0;
  bool isResumed = false;
};

}  // namespace racer::race
