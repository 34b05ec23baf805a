/*
 * Keeps a map of the online states that the server reports and publishes EventUserStateUpdate when
 * an entry changes. Synchronized lists and notifications both end in UpdateUserState or
 * RemoveUserState, which check the map first, so a repeated report causes no event. After a lost
 * connection, the next list also decides who stays in the map.
 */
#include "social/user/user_state_mgr.h"

#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "engine/base/find_value.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "social/base/constant.h"
#include "social/base/social_helper.h"

namespace racer::social {

using engine::Bind;
using Events = net::WsClientEvents;

RACER_PLAYER_SERVICE(UserStateMgr);

void UserStateMsgHandler::AddListener() {
  routes.On(Events::UserStatusBootSync, Bind<&UserStateMsgHandler::OnStateSync>(this));
  routes.On(Events::UserStatusNotification,
            Bind<&UserStateMsgHandler::OnUserStatusNotification>(this));
  net::WsClient::Instance().EventConnectionLost +=
      Bind<&UserStateMsgHandler::OnConnectionLost>(this);
}

// Updates the listed players. The first list after a reconnect also removes all others. Later lists
// do not, because the states may arrive in several lists.
void UserStateMsgHandler::OnStateSync(const pb::SyncUserStatusResp& sync) {
  SocialHelper::Log("OnUserStatusBootSync SyncUserStatusResp", sync);
  std::set<std::string> listed;
  for (const pb::UserWatchInfo& user : sync.userwatchlist()) {
    listed.insert(user.userid());
    Mgr.UpdateUserState(user.userid(), static_cast<UserStateType>(user.onlinestatus()));
  }
  // The exchange resets the flag, so one lost connection leads to one cleanup. If players 1, 2 and
  // 3 were known and the list has 1 and 2, player 3 is removed.
  if (std::exchange(isOutdated, false)) Mgr.KeepOnly(listed);
}

void UserStateMsgHandler::OnUserStatusNotification(const pb::TipsComm& tips) {
  SocialHelper::Log("User OnUserNotification TipsComm", tips);
  const bool isUpdate = tips.tipstype() == Constant::UserOnlineStatusNotification ||
                        tips.tipstype() == Constant::UserWatchlistAddNotification;
  // Tips of other types are ignored before their content is read.
  if (!isUpdate && tips.tipstype() != Constant::UserWatchlistDelNotification) return;
  const auto states = ReadTips<pb::UserWatchlistTips>(
      tips, isUpdate ? "User OnUserStateUpdateNotification UserWatchlistTips"
                     : "User OnUserStateRemoveNotification UserWatchlistTips");
  for (const pb::UserWatchInfo& user : states.userwatchlist()) {
    if (isUpdate) {
      Mgr.UpdateUserState(user.userid(), static_cast<UserStateType>(user.onlinestatus()));
    } else {
      Mgr.RemoveUserState(user.userid());
    }
  }
}

UserStateType UserStateMgr::GetUserState(const std::string& userId) const {
  return engine::GetValue(userStates, userId, UserStateType::Unknown);
}

void UserStateMgr::UpdateUserState(const std::string& userId, UserStateType newState) {
  const auto [place, isNew] = userStates.try_emplace(userId, newState);
  // For a known player, the exchange stores the new state and returns the old one, so an equal
  // state ends here. A player who is new to the map causes an event whatever the state is.
  if (!isNew && std::exchange(place->second, newState) == newState) return;
  core::Bus().Publish(EventUserStateUpdate{userId, newState});
}

void UserStateMgr::RemoveUserState(const std::string& userId) {
  if (userStates.erase(userId)) {
    core::Bus().Publish(EventUserStateUpdate{userId, UserStateType::Unknown});
  }
}

// Removes the other players. The server stopped reporting them while the connection was down.
void UserStateMgr::KeepOnly(const std::set<std::string>& listed) {
  // The IDs are collected first because RemoveUserState erases from userStates, which would
  // invalidate the iterator of a loop over the map.
  std::vector<std::string> gone;
  for (const auto& [userId, state] : userStates) {
    if (!listed.contains(userId)) gone.push_back(userId);
  }
  for (const std::string& userId : gone) RemoveUserState(userId);
}

}  // namespace racer::social
