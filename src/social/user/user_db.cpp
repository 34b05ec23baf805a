/*
 * Turns profiles from server messages into database rows and reads them back, and also keeps the
 * list of the player's avatars. Messages pass through the overloads of Transfer, which fill in
 * gaps, and then UpdateUserDB or UpdateUsersDB stamps, publishes and stores the result and trims
 * the table. The player's own profile is kept apart as a SelfLocalUser, which those two leave
 * alone. UserDBCache does the same job for the extended profiles, and takes the player's own
 * values from the running game.
 */
#include "social/user/user_db.h"

#include <unordered_map>
#include <unordered_set>

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/resources/currency_manager.h"
#include "engine/base/find_value.h"
#include "engine/data/json.h"
#include "net/account/login_helper.h"
#include "net/copy/transfer.h"
#include "net/db/db.h"
#include "net/push/ws_client_events.h"
#include "net/time/server_time_manager.h"
#include "net/words/name_check.h"
#include "net/ws/ws_client.h"
#include "progression/stages/stage_handler.h"
#include "social/clan/clan_handler.h"
#include "social/user/user_mgr.h"

namespace racer::social {

using net::DB;
using net::LocalUser;
using net::LocalUserEx;
using net::LoginHelper;

namespace {

// The part of a profile that arrives as JSON in its ext field.
struct ProfileExtension {
  std::int32_t PraiseNum = 0;
  BOOST_DESCRIBE_CLASS(ProfileExtension, (), (PraiseNum), (), ())
};

// Fills in a missing name or avatar from the database.
LocalUser Complete(LocalUser user) {
  // Comes before the test for an empty name, so that a name which this step empties is also
  // replaced from the database.
  user.Nickname = net::NameCheck::MakeReadable(user.Nickname);
  if (!user.Nickname.empty() && !user.FaceURL.empty()) return user;
  // The player's own profile is not among the LocalUser rows, so it needs its own lookup.
  const auto known = LoginHelper::IsSelf(user.UserID) ? UserDB::GetSelfUserInfo()
                                                      : DB::Get<LocalUser>(user.UserID);
  if (known && user.Nickname.empty()) user.Nickname = known->Nickname;
  if (known && user.FaceURL.empty()) user.FaceURL = known->FaceURL;
  return user;
}

LocalUser Transfer(const pb::UserInfo& info) {
  return Complete(net::Transfer::Adapt<LocalUser>(info));
}
// These overloads unwrap the profile inside a message and hand it on, so that it is completed like
// a plain one.
LocalUser Transfer(const pb::FriendInfo& info) { return Transfer(info.frienduser()); }
LocalUser Transfer(const pb::GroupMemberFullInfo& member) { return Transfer(member.userinfo()); }
LocalUser Transfer(const pb::GroupRequest& request) { return Transfer(request.userinfo()); }
LocalUser Transfer(const pb::CmsUser& found) { return Transfer(found.user()); }

// Keeps the rest of the stored profile, because a friend request only has a name and an avatar.
LocalUser Transfer(const pb::FriendRequest& request) {
  LocalUser user = DB::Get<LocalUser>(request.fromuserid()).value_or(LocalUser());
  user.UserID = request.fromuserid();
  user.Nickname = request.fromnickname();
  user.FaceURL = request.fromfaceurl();
  return Complete(std::move(user));
}

template <class Record>
std::vector<LocalUser> TransferAll(const UserDB::List<Record>& records) {
  std::vector<LocalUser> users;
  users.reserve(records.size());
  for (const Record& record : records) users.push_back(Transfer(record));
  return users;
}

}  // namespace

// The pointer leads into the event's own list, so it must not be kept longer than the event. It is
// null if the event does not contain the user.
const LocalUser* EventUserInfoUpdate::TryGetLocalUser(const std::string& userId) const {
  const auto found =
      std::ranges::find_if(LocalUser, [&](const auto& user) { return user.UserID == userId; });
  return found == LocalUser.end() ? nullptr : &*found;
}

std::optional<LocalUser> UserDB::GetSelfUserInfo() {
  return DB::Get<net::SelfLocalUser>(LoginHelper::GetUserId());
}

LocalUser UserDB::UpdateSelfLocalUser(const pb::UserInfo& userInfo) {
  // Has to run before the write, because a missing name or avatar is taken from the profile stored
  // so far.
  const LocalUser user = Transfer(userInfo);
  UserDBCache::UpdateUserInfoEx(userInfo);
  WriteSelfLocalUser(user);
  return user;
}

void UserDB::WriteSelfLocalUser(const LocalUser& user) {
  DB::InsertOrReplace(net::SelfLocalUser{user});
}

// Unknown players are stored with a name made from their ID.
LocalUser UserDB::GetUserInfo(const std::string& userId) {
  LocalUser unknown;
  unknown.UserID = userId;
  // An empty ID causes neither a request nor a stored row.
  if (userId.empty()) return unknown;
  if (LoginHelper::IsSelf(userId)) return GetSelfUserInfo().value_or(unknown);
  const auto known = DB::Get<LocalUser>(userId);
  // UpdateUserDB and UpdateUsersDB stamp a profile with the server's time, so a value above 0
  // means that it came from a message. A row without a stamp, such as the placeholder stored
  // below, is still returned, but each call asks UserMgr for the profile until a stamped one
  // replaces it.
  if (known && known->UpdateTime > 0) return *known;
  if (auto* const users = core::Context::FindService<UserMgr>()) users->RequestProfile(userId);
  if (known) return *known;
  unknown.Nickname = unknown.GetDisplayName();
  DB::InsertOrReplace(unknown);
  return unknown;
}

void UserDB::DoRequestNewUserInfo(const std::string& userId) {
  pb::GetUsersReq request;
  request.set_operationid(userId);
  request.set_content(userId);
  net::WsClient::Instance().SendEvent(net::WsClientEvents::UserInfo, request);
}

void UserDB::UpdateUserInfo(const pb::UserInfo& userInfo) { UpdateUserDB(Transfer(userInfo)); }
void UserDB::UpdateUserInfo(const pb::FriendInfo& friendInfo) {
  UpdateUserDB(Transfer(friendInfo));
}
void UserDB::UpdateUserInfo(const pb::FriendRequest& request) { UpdateUserDB(Transfer(request)); }
void UserDB::UpdateUserInfo(const pb::GroupRequest& request) { UpdateUserDB(Transfer(request)); }
void UserDB::UpdateUserInfo(const pb::GroupMemberFullInfo& member) {
  UpdateUserDB(Transfer(member));
  // Uses the list version even for one member, because it keeps the stored clan ID, which
  // UpdateUserInfoEx would overwrite.
  UserDBCache::UpdateUserInfosEx({member.userinfo()});
}

void UserDB::UpdateUserInfos(const List<pb::FriendInfo>& friends) {
  UpdateUsersDB(TransferAll(friends));
}
void UserDB::UpdateUserInfos(const List<pb::FriendRequest>& requests) {
  UpdateUsersDB(TransferAll(requests));
}
void UserDB::UpdateUserInfos(const List<pb::GroupRequest>& requests) {
  UpdateUsersDB(TransferAll(requests));
}
void UserDB::UpdateUserInfos(const List<pb::CmsUser>& users) { UpdateUsersDB(TransferAll(users)); }
void UserDB::UpdateUserInfos(const List<pb::GroupMemberFullInfo>& members) {
  UpdateUsersDB(TransferAll(members));
  std::vector<pb::UserInfo> userInfos;
  for (const auto& member : members) userInfos.push_back(member.userinfo());
  UserDBCache::UpdateUserInfosEx(userInfos);
}

void UserDB::UpdateUserDB(LocalUser user) {
  if (user.UserID.empty()) return;
  user.UpdateTime = net::ServerTimeManager::GetServerTimestamp();
  // The player's own profile is announced like the others, but not stored among them.
  if (!LoginHelper::IsSelf(user.UserID)) DB::InsertOrReplace(user);
  // Moves the profile into the event, so the database write has to come first.
  core::Bus().Publish(EventUserInfoUpdate{{std::move(user)}});
  UserDataEviction();
}

// Publishes the event before it updates the database, so subscribers must use the profiles in the
// event.
void UserDB::UpdateUsersDB(std::vector<LocalUser> users) {
  std::erase_if(users, [](const LocalUser& user) { return user.UserID.empty(); });
  const std::int64_t now = net::ServerTimeManager::GetServerTimestamp();
  for (LocalUser& user : users) user.UpdateTime = now;
  // Gives the event a copy, because the list is still needed for the database.
  core::Bus().Publish(EventUserInfoUpdate{users});
  // Removes the player only after the event, so that subscribers also learn of changes to the
  // player's own profile.
  std::erase_if(users, [](const LocalUser& user) { return LoginHelper::IsSelf(user.UserID); });
  DB::InsertOrReplaceAll(users);
  UserDataEviction();
}

void UserDB::UserDataEviction() {
  // With a maxRow of 500 and 503 rows, the surplus is 3, and the 3 rows with the lowest UpdateTime
  // are deleted. Rows that were never stamped therefore go first.
  const std::int64_t surplus = DB::Query<LocalUser>().Count() - maxRow;
  if (surplus > 0) {
    DB::DeleteAll(DB::Query<LocalUser>().OrderBy("UpdateTime").Take(surplus).ToList());
  }
}

// Makes the table match the list, but keeps the marks of avatars that stay. If a is marked as new
// and b is not, the list a, a leaves one row for a, still marked, and drops b.
void UserDB::UpdateLocalAvatar(const std::vector<std::string>& ids) {
  std::unordered_map<std::string, bool> marks;
  for (LocalUserAvatar& row : DB::Query<LocalUserAvatar>().ToList()) {
    marks.emplace(std::move(row.Avatar), row.IsNew);
  }
  std::unordered_set<std::string> listed;
  std::vector<LocalUserAvatar> rows;
  for (const std::string& id : ids) {
    if (!listed.insert(id).second) continue;
    rows.push_back({id, engine::GetValue(marks, id)});
  }
  DB::ReplaceAll(rows);
}

void UserDB::AddAvatars(const std::vector<std::string>& ids) {
  std::vector<LocalUserAvatar> rows;
  for (const std::string& id : ids) {
    // Skips avatars that the player already has, or one whose mark was closed would become new
    // again.
    if (!AvatarUnlock(id)) rows.push_back({id, true});
  }
  DB::InsertOrReplaceAll(rows);
}

std::vector<LocalUserAvatar> UserDB::GetAllAvatars() {
  return DB::Query<LocalUserAvatar>().ToList();
}

// Having a row is what unlocks an avatar, whatever its mark says.
bool UserDB::AvatarUnlock(const std::string& avatar) {
  return DB::Get<LocalUserAvatar>(avatar).has_value();
}

bool UserDB::IsNewAvatar(const std::string& avatar) {
  const auto row = DB::Get<LocalUserAvatar>(avatar);
  return row && row->IsNew;
}

// Expects an avatar that the player has, because it writes the row even if there was none.
void UserDB::CloseNewAvatar(const std::string& avatar) {
  DB::InsertOrReplace(LocalUserAvatar{avatar, false});
}

LocalUserEx UserDBCache::GetUserInfoEx(const std::string& userId) {
  LocalUserEx unknown;
  unknown.UserID = userId;
  LocalUserEx user = DB::Get<LocalUserEx>(userId).value_or(unknown);
  // For other players the stored row is all there is, or just the ID if nothing is stored. The
  // player's clan, experience and score are known locally, so they replace the stored values.
  if (!LoginHelper::IsSelf(userId)) return user;
  const auto clan = ClanHandler::GetLocalClan();
  user.ClanID = clan ? clan->GroupID : "";
  user.Exp = economy::ResHandler::GetResCnt(core::ResType::PlayerExp);
  user.PvpScore = progression::StageHandler::Trophy();
  // Derived from the score set just above, so the two always agree.
  user.PvpStage = progression::StageHandler::CalStage(user.PvpScore);
  return user;
}

// Replaces the whole row, including the clan ID, even if the new one is empty.
void UserDBCache::UpdateUserInfoEx(const pb::UserInfo& userInfo) {
  if (!userInfo.userid().empty()) DB::InsertOrReplace(Transfer(userInfo));
}

// Keeps the stored clan ID, because the profiles of friends and members lack it.
void UserDBCache::UpdateUserInfosEx(const std::vector<pb::UserInfo>& userInfos) {
  std::vector<LocalUserEx> rows;
  for (const pb::UserInfo& userInfo : userInfos) {
    if (userInfo.userid().empty()) continue;
    LocalUserEx& row = rows.emplace_back(Transfer(userInfo));
    const auto known = DB::Get<LocalUserEx>(row.UserID);
    // With c1 stored, an empty ID becomes c1, while an incoming c2 is kept and replaces it.
    if (row.ClanID.empty() && known) row.ClanID = known->ClanID;
  }
  DB::InsertOrReplaceAll(rows);
}

LocalUserEx UserDBCache::Transfer(const pb::UserInfo& userInfo) {
  auto user = net::Transfer::Adapt<LocalUserEx>(userInfo);
  ProfileExtension extension;
  // An empty string is not valid JSON, so it is not parsed, and PraiseNum stays 0.
  if (!userInfo.ext().empty()) engine::ReadJsonOrLog(userInfo.ext(), extension, "a profile's Ext");
  user.PraiseNum = extension.PraiseNum;
  return user;
}

}  // namespace racer::social
