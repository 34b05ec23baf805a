#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::social {

// A friend; name and picture are in UserDB.
struct LocalFriend {
  static constexpr std::string_view PrimaryKey = "FriendUserID";

  std::string FriendUserID;

  bool operator==(const LocalFriend&) const = default;

  BOOST_DESCRIBE_CLASS(LocalFriend, (), (FriendUserID), (), ())
};

// Somebody who has asked to be a friend; the last time counts.
struct LocalFriendRequest {
  static constexpr std::string_view PrimaryKey = "FromUserID";

  std::string FromUserID;
  std::int32_t HandleResult = 0;  // Constant::UnhandledApplication and its like

  bool operator==(const LocalFriendRequest&) const = default;

  BOOST_DESCRIBE_CLASS(LocalFriendRequest, (), (FromUserID, HandleResult), (), ())
};

// Friends and requests in the player's database, as the server last told them.
struct FriendDB {
  static std::vector<LocalFriend> GetFriendList();
  static std::int64_t GetFriendListCount();
  static std::optional<LocalFriend> GetFriend(const std::string& userId);
  static bool IsFriend(const std::string& userId) { return GetFriend(userId).has_value(); }
  // By a part of the id or of the name; all of them for an empty keyword.
  static std::vector<LocalFriend> SearchFriends(const std::string& keyword);
  static bool SearchMatched(const std::string& userId, const std::string& keyword);

  static std::optional<LocalFriendRequest> GetApplication(const std::string& fromUserId);
  static bool IsApplicant(const std::string& fromUserId);  // who waits for an answer
  static std::vector<LocalFriendRequest> GetApplicationList();
  static std::vector<LocalFriendRequest> GetActiveApplicationList();  // those without an answer
};

}  // namespace racer::social
