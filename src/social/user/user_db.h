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

  // Returns null if the event is not about that user.
  const net::LocalUser* TryGetLocalUser(const std::string& userId) const;
};

// Accesses the profiles and avatars in the player's database. Profiles that arrive with friends,
// members and requests are stored for screens that show these players later.
class UserDB {
 public:
  template <class Record>
  using List = google::protobuf::RepeatedPtrField<Record>;
  static constexpr int maxRow = 2000;  // the oldest profiles are deleted

  // Returns the signed-in player, or nullopt if the profile has never been received.
  static std::optional<net::LocalUser> GetSelfUserInfo();
  static net::LocalUser UpdateSelfLocalUser(const pb::UserInfo& userInfo);
  static void WriteSelfLocalUser(const net::LocalUser& user);

  // Returns a profile to show for any player. An unknown player is called "Player_" and the ID
  // until the requested profile arrives with EventUserInfoUpdate.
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

  // Replaces the stored avatars. An avatar that was marked as new stays marked.
  static void UpdateLocalAvatar(const std::vector<std::string>& ids);
  // Adds avatars, which are marked as new until the player selects them.
  static void AddAvatars(const std::vector<std::string>& ids);
  static std::vector<LocalUserAvatar> GetAllAvatars();
  static bool AvatarUnlock(const std::string& avatar);
  static bool IsNewAvatar(const std::string& avatar);
  static void CloseNewAvatar(const std::string& avatar);
};

// Other data about players: clan, trophies, experience and likes.
class UserDBCache {
 public:
  // For an unknown player, returns only the ID. For the signed-in player, returns the current
  // values.
  static net::LocalUserEx GetUserInfoEx(const std::string& userId);
  static void UpdateUserInfoEx(const pb::UserInfo& userInfo);
  static void UpdateUserInfosEx(const std::vector<pb::UserInfo>& userInfos);
  static net::LocalUserEx Transfer(const pb::UserInfo& userInfo);
};

}  // namespace racer::social
