#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/base/object.h"
#include "engine/task/task.h"
#include "net/ws/pb.h"
#include "proto/launch.pb.h"

namespace racer::launch {

// A server that no longer knows the session or the login lets the game in and ends the connection
// at once, each time. Once a bad line may do so, too.
class ServerMemory {
 public:
  ServerMemory();
  void OnTry();                       // to connect
  void OnState() { isKnown = true; }  // it tells the player what he has
  void OnEnd();                       // of a connection, or of a try
  bool IsLost() const;

 private:
  double lastTry = 0;
  bool isKnown = false;
  int openings, shortLines = 0;
};

// Answers trouble with the main socket, and shows how far the start has come.
class AppNetworkHandler : public engine::Tracked {
 public:
  AppNetworkHandler();

  // The socket of the signed-in user.
  static void LaunchSocket();
  // Keeps how far each topic has come.
  static void ReliableMsgSave();
  // In the game one attempt to connect again; before it a new start. So also when the server has
  // forgotten who plays.
  static void DoReconnect();
  // One box at most; its button is the only way on. It names the connection, unless told the term
  // of another trouble.
  static void ShowReConnectDialog(std::string_view trouble = {});
  // The same while the connection stands, as long as that lasts.
  static void OfferReconnect(std::function<bool()> lasts, std::string_view trouble = {});

 private:
  void EventKickOut();
  void EventNetworkError(const std::string& error);
  static engine::Task<> ReconnectSoon();
  void EventTimestampSynced(std::int64_t timestamp);
  void LaunchTimeout(const pb::GeneralMsgData&) { ShowReConnectDialog(); }
  void LaunchProgress(const pb::LaunchProgressResp& progress);
};

// Tells the server, once a launch, which topics and which state have arrived.
class AppSyncHandler : public engine::Tracked {
 public:
  static constexpr std::string_view SyncEventTag = ".sync";

  AppSyncHandler();
  void OnInit();

 private:
  void AddTopicFinish(pb::TopicType topic);
  void AddEventFinish(const pb::GeneralMsgData& record);

  std::set<std::string> EventSet;
  std::set<pb::TopicType> TopicSet;
};

// Leads the player into the game once everything is there.
class AppEnterHandler : public engine::Tracked {
 public:
  void LaunchLoadScene();

 private:
  void LoadSceneComplete();
  void HomeLaunchFlow();
};

}  // namespace racer::launch
