#pragma once

#include <set>
#include <string>
#include <vector>

#include "net/config/player_records.h"
#include "net/push/routes.h"
#include "net/ws/pb.h"

namespace racer::social {

class UserMgr;

class UserMsgHandler : public net::ManagerMsgHandler<UserMgr> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnUserSync(const pb::SyncUserInfoResp& sync);
  void OnUserUpdateBase(const pb::UserInfoUpdateResp& update);
  void OnUserUpdate(const pb::UserInfo& userInfo);
};

// The signed-in player's profile: name, avatar, and the avatars that he has unlocked.
class UserMgr : public core::ManagerOf<UserMgr, UserMsgHandler> {
 public:
  static constexpr const char* AvatarRedDotKey = "AvatarRedDotKey";

  void Init() override;

  // The answers arrive as EventUserInfoUpdate.
  void ModifyUserName(const std::string& newName);
  void ModifyUserAvatar(const std::string& avatar);

  // In the server's order.
  const std::vector<net::AvatarData>& GetUserNewAvatar() const { return userNewAvatar; }
  // Those that came during play and were not looked at yet; they light the red dot.
  const std::set<std::string>& GetNewAvatarIds() const { return newAvatarIds; }
  void RemoveRedDot(const std::string& avatar);
  void CloseNewAvatar(const std::string& avatar);
  void OnUserAvatarSync(const pb::UserAvatarList& list);

 private:
  void RefreshAvatarRedDot();

  std::vector<net::AvatarData> userNewAvatar;
  std::set<std::string> newAvatarIds;
};

}  // namespace racer::social
