#pragma once

#include <optional>
#include <string>
#include <vector>

#include "net/db/local_user.h"
#include "net/ws/pb.h"

namespace racer::social {

// An avatar that the player has unlocked, as the client stores it.
struct LocalUserAvatar {
  static constexpr std::string_view PrimaryKey = "Avatar";

  std::string Avatar;
  bool IsNew = false;

  BOOST_DESCRIBE_CLASS(LocalUserAvatar, (), (Avatar, IsNew), (), ())
};

// Published when stored profiles have changed.
struct EventUserInfoUpdate {
  std::vector<net::LocalUser> LocalUser;

  // Null when the event is not about that user.
  const net::LocalUser* TryGetLocalUser(const std::string& userId) const;
};

// The profiles and avatars in the player's database. What arrives with friends, members and
// requests is kept for whoever shows these players later.
class UserDB {
 public:
  template <class Record>
  using List = google::protobuf::RepeatedPtrField<Record>;
  static constexpr int maxRow = 2000;  // the oldest profiles leave

  // The signed-in player; nothing before his profile has come for the first time.
  static std::optional<net::LocalUser> GetSelfUserInfo();
  static net::LocalUser UpdateSelfLocalUser(const pb::UserInfo& userInfo);
  static void WriteSelfLocalUser(const net::LocalUser& user);

  // What to show of any player. Who is not known yet is "Player_" and his id, until the server has
  // told and EventUserInfoUpdate names him.
  static net::LocalUser GetUserInfo(const std::string& userId);
  static void DoRequestNewUserInfo(const std::string& userId);

  static void UpdateUserInfo(const pb::UserInfo& userInfo);
  static void UpdateUserInfo(const pb::FriendInfo& friendInfo);
  static void UpdateUserInfo(const pb::FriendRequest& request);
  static void UpdateUserInfo(const pb::GroupMemberFullInfo& member);
  static void UpdateUserInfo(const pb::GroupRequest& request);
  static void UpdateUserInfos(const List<pb::FriendInfo>& friends);
  static void UpdateUserInfos(const List<pb::FriendRequest>& requests);
  static void UpdateUserInfos(const List<pb::GroupMemberFullInfo>& members);
  static void UpdateUserInfos(const List<pb::GroupRequest>& requests);
  static void UpdateUserInfos(const List<pb::CmsUser>& users);
  static void UpdateUserDB(net::LocalUser user);
  static void UpdateUsersDB(std::vector<net::LocalUser> users);
  static void UserDataEviction();

  // From now on these are all; those that were there keep their marks.
  static void UpdateLocalAvatar(const std::vector<std::string>& ids);
  // New ones, which are marked until somebody looks at them.
  static void AddAvatars(const std::vector<std::string>& ids);
  static std::vector<LocalUserAvatar> GetAllAvatars();
  static bool AvatarUnlock(const std::string& avatar);
  static bool IsNewAvatar(const std::string& avatar);
  static void CloseNewAvatar(const std::string& avatar);
};

// What else is known about a player: clan, trophies, experience, likes.
class UserDBCache {
 public:
  // Only the id for who is not known. Of the player himself it is what he has at this moment.
  static net::LocalUserEx GetUserInfoEx(const std::string& userId);
  static void UpdateUserInfoEx(const pb::UserInfo& userInfo);
  static void UpdateUserInfosEx(const std::vector<pb::UserInfo>& userInfos);
  static net::LocalUserEx Transfer(const pb::UserInfo& userInfo);
};

}  // namespace racer::social
