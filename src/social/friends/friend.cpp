#include "social/friends/friend.h"

#include "core/services/player_services.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_helper.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {

using engine::Bind;
using Events = EventNameConst;

RACER_PLAYER_SERVICE(Friend);

namespace {

void Send(std::string_view event, const google::protobuf::MessageLite& request) {
  net::WsClient::Instance().SendEvent(event, request);
}

pb::CommID CommIdTo(const std::string& userId) {
  pb::CommID id = SocialHelper::SelfCommId();
  id.set_touserid(userId);
  return id;
}

// The first page of players, chosen by the server.
pb::GetUsersReq FirstPage() {
  constexpr int PlayersOnPage = 10;
  pb::GetUsersReq request;
  request.set_operationid(SocialHelper::UserId());
  request.mutable_pagination()->set_pagenumber(1);
  request.mutable_pagination()->set_shownumber(PlayersOnPage);
  return request;
}

}  // namespace

// The dot follows before any screen hears of a request.
void Friend::Init() {
  const auto refresh = Bind<&Friend::RefreshRedDot>(this);
  listener.OnApplicationAdded += refresh;
  listener.OnApplicationDeleted += refresh;
  listener.OnApplicationAccepted += refresh;
  listener.OnApplicationRejected += refresh;
  RefreshRedDot({});
  ManagerOf::Init();
}

void Friend::RefreshRedDot(const LocalFriendRequest&) {
  auto* const dots = core::Context::FindService<ui::RedDotManager>();
  if (!dots) return;
  dots->SetInvoke(ui::RedDotConst::HomeFriendsAdd,
                  static_cast<std::int32_t>(FriendDB::GetActiveApplicationList().size()), false);
}

void Friend::AddFriend(const std::string& toUserId) {
  listener.OnFriendApply(toUserId);
  pb::AddFriendReq request;
  *request.mutable_commid() = CommIdTo(toUserId);
  Send(Events::FriendAdd, request);
}

void Friend::DeleteFriend(const std::string& toUserId) {
  pb::DeleteFriendReq request;
  *request.mutable_commid() = CommIdTo(toUserId);
  Send(Events::FriendDelete, request);
}

void Friend::OptFriendApplication(const std::string& toUserId, std::int32_t handleResult) {
  listener.OnFriendApply(toUserId);
  pb::AddFriendResponseReq request;
  *request.mutable_commid() = CommIdTo(toUserId);
  request.set_handleresult(handleResult);
  Send(Events::FriendResponse, request);
}

void Friend::OptAllFriendApplication(std::int32_t handleResult) {
  pb::AddFriendResponseAllReq request;
  request.set_handleresult(handleResult);
  Send(Events::FriendResponseAll, request);
}

void Friend::GetFriendList() {
  pb::GetFriendListReq request;
  *request.mutable_commid() = SocialHelper::SelfCommId();
  Send(Events::FriendList, request);
}

void Friend::SearchUser(const std::string& content) {
  pb::GetUsersReq request = FirstPage();
  request.set_content(content);
  Send(net::WsClientEvents::UserInfo, request);
}

void Friend::GetRecommendFriends() { Send(net::WsClientEvents::UserRecommend, FirstPage()); }

}  // namespace racer::social
