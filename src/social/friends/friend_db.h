#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::social {

// A friend. Name and avatar are in UserDB.
struct LocalFriend {
  static constexpr std::string_view PrimaryKey = "FriendUserID";

  std::string FriendUserID;

  bool operator==(const LocalFriend&) const = default;

  BOOST_DESCRIBE_CLASS(LocalFriend, (), (FriendUserID), (), ())
};

// A user's friend request. Only the latest one is kept.
struct LocalFriendRequest {
  static constexpr std::string_view PrimaryKey = "FromUserID";

  std::string FromUserID;
  std::int32_t HandleResult = 0;  // such as Constant::UnhandledApplication

  bool operator==(const LocalFriendRequest&) const = default;

  BOOST_DESCRIBE_CLASS(LocalFriendRequest, (), (FromUserID, HandleResult), (), ())
};

// Friends and friend requests in the player's database, as last received from the server.
struct FriendDB {
  static std::vector<LocalFriend> GetFriendList();
  static std::int64_t GetFriendListCount();
  static std::optional<LocalFriend> GetFriend(const std::string& userId);
  static bool IsFriend(const std::string& userId) { return GetFriend(userId).has_value(); }
  // Finds friends by a part of the ID or the name. An empty keyword finds all.
  static std::vector<LocalFriend> SearchFriends(const std::string& keyword);
  static bool SearchMatched(const std::string& userId, const std::string& keyword);

  static std::optional<LocalFriendRequest> GetApplication(const std::string& fromUserId);
  static bool IsApplicant(const std::string& fromUserId);  // has an unanswered request
  static std::vector<LocalFriendRequest> GetApplicationList();
  static std::vector<LocalFriendRequest> GetActiveApplicationList();  // only unanswered ones
};

}  // namespace racer::social
