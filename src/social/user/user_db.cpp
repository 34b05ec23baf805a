#include "social/user/user_db.h"

#include "engine/data/json.h"
#include "net/account/login_helper.h"
#include "net/copy/transfer.h"
#include "net/db/db.h"

namespace racer::social {

using net::DB;
using net::LocalUser;
using net::LocalUserEx;

namespace {

struct ProfileExtension {
  std::int32_t PraiseNum = 0;
  BOOST_DESCRIBE_CLASS(ProfileExtension, (), (PraiseNum), (), ())
};

}  // namespace

const LocalUser* EventUserInfoUpdate::TryGetLocalUser(const std::string& userId) const {
  const auto found = std::find_if(LocalUser.begin(), LocalUser.end(),
                                  [&](const auto& user) { return user.UserID == userId; });
  return found == LocalUser.end() ? nullptr : &*found;
}

std::optional<LocalUser> UserDB::GetSelfUserInfo() {
  return DB::Get<net::SelfLocalUser>(net::LoginHelper::GetUserId());
}

LocalUser UserDB::UpdateSelfLocalUser(const pb::UserInfo& userInfo) {
  const auto user = net::Transfer::Adapt<net::SelfLocalUser>(userInfo);
  UserDBCache::UpdateUserInfoEx(userInfo);
  DB::InsertOrReplace(user);
  return user;
}

void UserDB::UpdateLocalAvatar(const std::vector<std::string>& ids) {
  std::vector<LocalUserAvatar> rows;
  for (const std::string& id : ids) {
    const auto isListed = [&](const LocalUserAvatar& row) { return row.Avatar == id; };
    if (std::any_of(rows.begin(), rows.end(), isListed)) continue;
    rows.push_back(DB::Get<LocalUserAvatar>(id).value_or(LocalUserAvatar{id}));
  }
  DB::ReplaceAll(rows);
}

bool UserDB::IsNewAvatar(const std::string& avatar) {
  const auto row = DB::Get<LocalUserAvatar>(avatar);
  return row && row->IsNew;
}

void UserDB::CloseNewAvatar(const std::string& avatar) {
  DB::InsertOrReplace(LocalUserAvatar{avatar, false});
}

LocalUserEx UserDBCache::GetUserInfoEx(const std::string& userId) {
  LocalUserEx unknown;
  unknown.UserID = userId;
  return DB::Get<LocalUserEx>(userId).value_or(unknown);
}

void UserDBCache::UpdateUserInfoEx(const pb::UserInfo& userInfo) {
  DB::InsertOrReplace(Transfer(userInfo));
}

LocalUserEx UserDBCache::Transfer(const pb::UserInfo& userInfo) {
  auto user = net::Transfer::Adapt<LocalUserEx>(userInfo);
  ProfileExtension extension;
  if (!userInfo.ext().empty()) engine::ReadJson(userInfo.ext(), extension, "a profile's Ext");
  user.PraiseNum = extension.PraiseNum;
  return user;
}

}  // namespace racer::social
