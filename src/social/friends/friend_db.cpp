/*
 * Reads friends and friend requests from the database on each call, so a result is a copy that
 * does not follow later changes.
 */
#include "social/friends/friend_db.h"

#include "net/db/db.h"
#include "net/db/local_user.h"

namespace racer::social {

using net::DB;

std::vector<LocalFriend> FriendDB::GetFriendList() { return DB::Query<LocalFriend>().ToList(); }
std::int64_t FriendDB::GetFriendListCount() { return DB::Query<LocalFriend>().Count(); }

std::optional<LocalFriend> FriendDB::GetFriend(const std::string& userId) {
  return DB::Get<LocalFriend>(userId);
}

std::vector<LocalFriend> FriendDB::SearchFriends(const std::string& keyword) {
  // Filters in memory, because the nickname is in LocalUser and not in the friend's own record.
  std::vector<LocalFriend> friends = GetFriendList();
  std::erase_if(friends,
                [&](const LocalFriend& one) { return !SearchMatched(one.FriendUserID, keyword); });
  return friends;
}

// Case matters: "bo" does not find "Bob". A user without a stored LocalUser can only be found by
// ID.
bool FriendDB::SearchMatched(const std::string& userId, const std::string& keyword) {
  if (userId.find(keyword) != std::string::npos) return true;
  const auto user = DB::Get<net::LocalUser>(userId);
  return user && user->Nickname.find(keyword) != std::string::npos;
}

std::optional<LocalFriendRequest> FriendDB::GetApplication(const std::string& fromUserId) {
  return DB::Get<LocalFriendRequest>(fromUserId);
}

bool FriendDB::IsApplicant(const std::string& fromUserId) {
  const auto request = GetApplication(fromUserId);
  return request && request->HandleResult == 0;
}

std::vector<LocalFriendRequest> FriendDB::GetApplicationList() {
  return DB::Query<LocalFriendRequest>().ToList();
}

std::vector<LocalFriendRequest> FriendDB::GetActiveApplicationList() {
  // Must agree with IsApplicant, since the request dialog lists by one and waits by the other.
  return DB::Query<LocalFriendRequest>().Where("HandleResult = 0").ToList();
}

}  // namespace racer::social
