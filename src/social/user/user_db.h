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

// The profiles and avatars in the player's database.
class UserDB {
 public:
  // The signed-in player; nothing before his profile has come for the first time.
  static std::optional<net::LocalUser> GetSelfUserInfo();
  static net::LocalUser UpdateSelfLocalUser(const pb::UserInfo& userInfo);

  // From now on these are all; those that were there keep their marks.
  static void UpdateLocalAvatar(const std::vector<std::string>& ids);
  static bool IsNewAvatar(const std::string& avatar);
  static void CloseNewAvatar(const std::string& avatar);
};

// What else is known about a player: trophies, experience, likes.
class UserDBCache {
 public:
  static net::LocalUserEx GetUserInfoEx(const std::string& userId);
  static void UpdateUserInfoEx(const pb::UserInfo& userInfo);
  static net::LocalUserEx Transfer(const pb::UserInfo& userInfo);
};

}  // namespace racer::social
