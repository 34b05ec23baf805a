/*
 * Turns the server's messages about the signed-in player and other players into stored profiles
 * and events, and sends the matching requests. The handler stores an answer before it notifies
 * anyone, so a listener can read the new data at once. Changes to the player's own profile go out
 * on the event bus, while answers about other players go to Mgr.Listener. RequestProfile and
 * EndProfileRequest share pendingProfiles, which tells a profile lookup from a search, since both
 * are answered by the same message. The unlocked avatars are kept in memory, and the IDs of new
 * ones are also saved in the player's preferences.
 */
#include "social/user/user_mgr.h"

#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "engine/data/json.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {

using core::CPlayerPrefs;
using engine::Bind;
using Events = net::WsClientEvents;

RACER_PLAYER_SERVICE(UserMgr);

void UserMsgHandler::AddListener() {
  routes.On(Events::UserSync, Bind<&UserMsgHandler::OnUserSync>(this));
  routes.On(Events::UserUpdate, Bind<&UserMsgHandler::OnUserUpdateBase>(this));
  routes.On(Events::UserAvatarSync, Bind<&UserMgr::OnUserAvatarSync>(&Mgr));
  // Both ModifyUserName and ModifyUserAvatar are answered with a pb::UserInfo, so one method
  // handles the two answers.
  routes.On(Events::UserRename, Bind<&UserMsgHandler::OnUserUpdate>(this));
  routes.On(Events::UserProfile, Bind<&UserMsgHandler::OnUserUpdate>(this));
  routes.On(Events::UserInfo, Bind<&UserMsgHandler::OnReceiveUserInfos>(this));
  routes.On(Events::UserInfoQuery, Bind<&UserMsgHandler::OnUserInfoQuery>(this));
  routes.On(Events::UserRecommend, Bind<&UserMsgHandler::OnUserRecommend>(this));
}

void UserMsgHandler::OnUserSync(const pb::SyncUserInfoResp& sync) {
  UserDB::UpdateLocalAvatar({sync.avatarlist().begin(), sync.avatarlist().end()});
  core::Bus().Publish(EventUserInfoUpdate{{UserDB::UpdateSelfLocalUser(sync.userinfo())}});
}

void UserMsgHandler::OnUserUpdateBase(const pb::UserInfoUpdateResp& update) {
  OnUserUpdate(update.userinfo());
}

void UserMsgHandler::OnUserUpdate(const pb::UserInfo& userInfo, std::int32_t errCode) {
  // Without a user ID there is no profile to store. Going on would write the empty message over
  // the signed-in player's data.
  if (net::IsRefusal(errCode) || userInfo.userid().empty()) return;
  core::Bus().Publish(EventUserInfoUpdate{{UserDB::UpdateSelfLocalUser(userInfo)}});
}

void UserMsgHandler::OnReceiveUserInfos(const pb::GetUsersResp& found, std::int32_t errCode) {
  if (net::IsRefusal(errCode)) return;
  if (!found.userlist().empty()) UserDB::UpdateUserInfos(found.userlist());
  // EndProfileRequest is evaluated before the listeners are called, so the lookup is no longer
  // pending when they run.
  Mgr.Listener.OnUserInfos(found.userlist(), Mgr.EndProfileRequest(found.userlist()));
}

void UserMsgHandler::OnUserInfoQuery(const pb::UserInfoQueryResp& answer, std::int32_t errCode) {
  if (net::IsRefusal(errCode) || !answer.has_userinfo()) return;
  const pb::UserInfo& user = answer.userinfo();
  UserDB::UpdateUserInfo(user);
  UserDBCache::UpdateUserInfoEx(user);
  GroupDB::SaveGroupInfoCache(user.groupinfo());
  GroupDB::SaveGroupMemberInfoCache(user.groupinfo().groupid(), user.opuser());
  Mgr.Listener.OnUserInfoQuery(user);
}

void UserMsgHandler::OnUserRecommend(const pb::GetUsersResp& found, std::int32_t errCode) {
  if (net::IsRefusal(errCode)) return;
  if (!found.userlist().empty()) UserDB::UpdateUserInfos(found.userlist());
  Mgr.Listener.OnUserRecommend(found.userlist());
}

void UserMgr::Init() {
  const std::string stored = CPlayerPrefs::GetString(AvatarRedDotKey);
  if (!stored.empty()) engine::ReadJsonOrLog(stored, newAvatarIds, AvatarRedDotKey.name);
  // Must follow the loading above. This call also saves newAvatarIds, so an earlier call would
  // overwrite the stored IDs with an empty set.
  RefreshAvatarRedDot();
  core::Bus().Subscribe(Bind<&UserMgr::OnStateReceived>(this));
  ManagerOf::Init();
}

void UserMgr::RequestProfile(const std::string& userId) {
  // The insertion fails for an ID that was already requested, so repeated calls send nothing until
  // OnStateReceived clears the set.
  if (!requestedProfiles.insert(userId).second) return;
  UserDB::DoRequestNewUserInfo(userId);
  pendingProfiles[userId] = net::SentRequests::Instance().Follow();
}

// Returns whether `found` is an answer to RequestProfile. If it contains a single user, their ID
// identifies the request.
bool UserMgr::EndProfileRequest(const CmsUsers& found) {
  auto& requests = net::SentRequests::Instance();
  const auto isAnswered = [&](const auto& lookUp) {
    return lookUp.second == requests.GetAnswered();
  };
  const auto named =
      found.size() == 1 ? pendingProfiles.find(found[0].user().userid()) : pendingProfiles.end();
  if (named != pendingProfiles.end()) {
    // A single user's ID overrides the request that was taken for answered. If "7" and "9" are
    // pending with tickets A and B, an answer with only user 9 selects B, and the erasure below
    // removes "9" and keeps "7".
    requests.SetAnswered(named->second);
  } else if (!found.empty() && std::ranges::any_of(pendingProfiles, isAnswered)) {
    // These users belong to another request, such as a search. Clearing the answered request keeps
    // the lookup pending, so that its own answer is still recognized.
    requests.SetAnswered(nullptr);
  }
  // An empty list names nobody, so for it the ticket alone decides whether a lookup has ended.
  return std::erase_if(pendingProfiles, isAnswered) > 0;
}

void UserMgr::OnStateReceived(const core::EventStateReceived&) {
  requestedProfiles.clear();
  pendingProfiles.clear();
}

void UserMgr::QueryUserInfo(const std::string& userId) {
  pb::UserInfoQueryReq request;
  request.set_userid(userId);
  net::WsClient::Instance().SendEvent(Events::UserInfoQuery, request);
}

void UserMgr::PraiseUser(const std::string& userId) {
  pb::HomePraiseReq request;
  request.set_praiseuserid(userId);
  net::WsClient::Instance().SendEvent(Events::UserPraise, request);
}

void UserMgr::UnPraiseUser(const std::string& userId) {
  pb::HomeCancelPraiseReq request;
  request.set_praiseuserid(userId);
  net::WsClient::Instance().SendEvent(Events::UserUnPraise, request);
}

void UserMgr::ModifyUserName(const std::string& newName) {
  pb::NicknameChangeReq request;
  request.set_nickname(newName);
  net::WsClient::Instance().SendEvent(Events::UserRename, request);
}

bool UserMgr::ModifyUserAvatar(const std::string& avatar) {
  const auto self = UserDB::GetSelfUserInfo();
  // An empty ID or the avatar already in use counts as success without a request. If no own
  // profile is stored yet, the request is sent.
  if (avatar.empty() || (self && self->FaceURL == avatar)) return true;
  pb::UserReq request;
  request.set_faceurl(avatar);
  return net::WsClient::Instance().SendEvent(Events::UserProfile, request);
}

std::string UserMgr::GetFace(const net::LocalUser& user) {
  const auto* const users = core::Context::FindService<UserMgr>();
  if (!user.FaceURL.empty() || !users || users->userNewAvatar.empty()) return user.FaceURL;
  return users->userNewAvatar.front().Avatar;
}

// Marks added avatars as new, except in the first list after a login, which contains the avatars
// that the player already had.
void UserMgr::OnUserAvatarSync(const pb::UserAvatarList& list) {
  std::set<std::string> before;
  for (const net::AvatarData& known : userNewAvatar) before.insert(known.Avatar);
  userNewAvatar.clear();
  for (const std::string& avatar : list.avatarlist()) {
    userNewAvatar.push_back({avatar, net::AvatarType::Athlete});
    // If `before` is {a, b} and the list is a, b, c, only c becomes new. An empty `before` counts
    // as the first list and marks nothing.
    if (!before.empty() && !before.contains(avatar)) newAvatarIds.insert(avatar);
  }
  if (!before.empty()) RefreshAvatarRedDot();
}

void UserMgr::RemoveRedDot(const std::string& avatar) {
  newAvatarIds.erase(avatar);
  RefreshAvatarRedDot();
}

void UserMgr::CloseNewAvatar(const std::string& avatar) {
  // This mark is in the database and is separate from newAvatarIds, which RemoveRedDot changes.
  if (UserDB::IsNewAvatar(avatar)) UserDB::CloseNewAvatar(avatar);
}

void UserMgr::RefreshAvatarRedDot() {
  if (auto* const dots = core::Context::FindService<ui::RedDotManager>()) {
    // One dot stands for all new avatars, so the value is 0 or 1 and not the size of the set.
    dots->SetInvoke(ui::RedDotConst::HomeSettingAvatar, newAvatarIds.empty() ? 0 : 1, false);
  }
  SaveAvatarRedDot();
}

void UserMgr::SaveAvatarRedDot() const {
  CPlayerPrefs::SetString(AvatarRedDotKey, engine::WriteJson(newAvatarIds));
}

}  // namespace racer::social
