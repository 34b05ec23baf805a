#pragma once

#include <set>
#include <string>
#include <unordered_map>

#include "net/push/routes.h"

namespace racer::social {

enum class UserStateType { Unknown = -1, OffLine = 0, OnLine = 1 };

struct EventUserStateUpdate {
  std::string UserId;
  social::UserStateType UserStateType = social::UserStateType::Unknown;
};

class UserStateMgr;

class UserStateMsgHandler : public net::ManagerMsgHandler<UserStateMgr> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnStateSync(const pb::SyncUserStatusResp& sync);
  void OnUserStatusNotification(const pb::TipsComm& tips);
  void OnConnectionLost() { isOutdated = true; }

  bool isOutdated = false;  // whether the next list is the first one after a reconnect
};

// Knows which players are online. The server chooses whom to report. All others are unknown.
class UserStateMgr : public core::ManagerOf<UserStateMgr, UserStateMsgHandler> {
 public:
  UserStateType GetUserState(const std::string& userId) const;

  // These publish EventUserStateUpdate if the state has changed.
  void UpdateUserState(const std::string& userId, UserStateType newState);
  void RemoveUserState(const std::string& userId);
  void KeepOnly(const std::set<std::string>& listed);

 private:
  std::unordered_map<std::string, UserStateType> userStates;
};

}  // namespace racer::social
