#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/base/object.h"
#include "engine/task/task.h"
#include "net/ws/pb.h"
#include "proto/launch.pb.h"

namespace racer::launch {

// Detects that the server no longer knows the session or the login. Such a server accepts each
// connection and closes it at once. A bad network may do that once, but rarely twice in a row.
class SessionMonitor {
 public:
  SessionMonitor();
  void OnTry();                       // called before connecting
  void OnState() { isKnown = true; }  // called when the server sends the player's state
  void OnEnd();                       // called when a connection or connection attempt has ended
  bool IsLost() const;

 private:
  double lastTry = 0;
  bool isKnown = false;
  int openings, shortConnections = 0;
};

// Handles errors of the main socket, and shows the progress of the launch.
class AppNetworkHandler : public engine::Tracked {
 public:
  AppNetworkHandler();

  // Opens the main socket for the signed-in user.
  static void LaunchSocket();
  // Stores which pushes have arrived, so that the next start only requests newer ones.
  static void ReliableMsgSave();
  // Makes one attempt to reconnect. Relaunches instead if the player is not in the game yet, or if
  // the server no longer knows the session. Signs in again if the server has refused the login.
  static void DoReconnect();
  // Closes the socket and opens the reconnect box, which the player can only leave by reconnecting.
  // At most one reconnect box is open. `messageTerm` is the text key of its message. By default,
  // the message reports a connection error.
  static void ShowReConnectDialog(std::string_view messageTerm = {});
  // Opens the reconnect box without closing the socket. The box closes when `lasts` returns false.
  static void OfferReconnect(std::function<bool()> lasts, std::string_view messageTerm = {});

 private:
  void EventKickOut();
  void EventNetworkError(const std::string& error);
  static engine::Task<> ReconnectSoon();
  void EventTimestampSynced(std::int64_t timestamp);
  void LaunchTimeout(const pb::GeneralMsgData&) { ShowReConnectDialog(); }
  void LaunchProgress(const pb::LaunchProgressResp& progress);
};

// Tells the server during a launch which topics and which parts of the player's state have arrived.
// Reports each only once.
class AppSyncHandler : public engine::Tracked {
 public:
  static constexpr std::string_view SyncEventTag = ".sync";

  AppSyncHandler();
  void OnInit();

 private:
  void AddTopicFinish(pb::TopicType topic);
  void AddEventFinish(const pb::GeneralMsgData& push);

  std::set<std::string> EventSet;
  std::set<pb::TopicType> TopicSet;
};

// Takes the player into the game once the launch is complete.
class AppEnterHandler : public engine::Tracked {
 public:
  void LaunchLoadScene();

 private:
  void LoadSceneComplete();
  void HomeLaunchFlow();
};

}  // namespace racer::launch
