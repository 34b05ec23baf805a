#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/events/launch_events.h"
#include "core/settings/pref_keys.h"
#include "net/config/player_records.h"
#include "net/push/routes.h"
#include "net/push/sent_requests.h"
#include "net/ws/pb.h"

namespace racer::net {
struct LocalUser;
}
namespace racer::social {

class UserMgr;

class UserMsgHandler : public net::ManagerMsgHandler<UserMgr> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnUserSync(const pb::SyncUserInfoResp& sync);
  void OnUserUpdateBase(const pb::UserInfoUpdateResp& update);
  void OnUserUpdate(const pb::UserInfo& userInfo, std::int32_t errCode = 0);
  void OnReceiveUserInfos(const pb::GetUsersResp& found, std::int32_t errCode);
  void OnUserInfoQuery(const pb::UserInfoQueryResp& answer, std::int32_t errCode);
  void OnUserRecommend(const pb::GetUsersResp& found, std::int32_t errCode);
};

using CmsUsers = google::protobuf::RepeatedPtrField<pb::CmsUser>;

// Raised when the server has answered a request about other players, after their profiles have been
// stored.
struct UserListener {
  engine::Event<const pb::UserInfo&> OnUserInfoQuery;
  // The users found by a search or, if isLookUp is true, by RequestProfile. May be empty.
  engine::Event<const CmsUsers&, bool /*isLookUp*/> OnUserInfos;
  engine::Event<const CmsUsers&> OnUserRecommend;  // may be empty
};

// Requests the profiles of players. For the signed-in player, also manages the name, the avatar and
// the unlocked avatars.
class UserMgr : public core::ManagerOf<UserMgr, UserMsgHandler> {
 public:
  static constexpr core::PlayerKey AvatarRedDotKey{"AvatarRedDotKey"};

  void Init() override;

  UserListener Listener;

  void QueryUserInfo(const std::string& userId);
  // Requests the profile once per connection, because a dropped connection may lose the answer.
  void RequestProfile(const std::string& userId);
  // Add or remove a like for that player's home.
  static void PraiseUser(const std::string& userId);
  static void UnPraiseUser(const std::string& userId);

  // The answers arrive as EventUserInfoUpdate. ModifyUserAvatar returns false if the request could
  // not be sent.
  void ModifyUserName(const std::string& newName);
  bool ModifyUserAvatar(const std::string& avatar);

  // The unlocked avatars, in the server's order.
  const std::vector<net::AvatarData>& GetUserNewAvatar() const { return userNewAvatar; }
  // The avatar to show for a user: their own or, if they have not selected one, the first unlocked
  // avatar. Empty if there is none.
  static std::string GetFace(const net::LocalUser& user);
  // Avatars that were unlocked during play and not selected yet. The red dot is shown for them.
  const std::set<std::string>& GetNewAvatarIds() const { return newAvatarIds; }
  void RemoveRedDot(const std::string& avatar);
  void RefreshAvatarRedDot();
  void SaveAvatarRedDot() const;
  void CloseNewAvatar(const std::string& avatar);
  void OnUserAvatarSync(const pb::UserAvatarList& list);

 private:
  friend UserMsgHandler;
  bool EndProfileRequest(const CmsUsers& found);
  void OnStateReceived(const core::EventStateReceived&);

  std::vector<net::AvatarData> userNewAvatar;
  std::set<std::string> newAvatarIds;
  std::set<std::string> requestedProfiles;
  std::map<std::string, net::SentRequests::Ticket> pendingProfiles;  // unanswered, by user ID
};

}  // namespace racer::social
