/*
 * Sends the player's friend actions to the server and keeps track of the friend requests that are
 * still pending. The sending methods leave the stored friend list alone; its changes come from the
 * server, if need be through the list that OnAnswered requests. AddFriend goes through `requests`,
 * which can roll back, while the other actions are sent directly. `asked` holds the users with a
 * pending request, and screens learn of changes through the listener.
 */
#include "social/friends/friend.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "engine/data/localisation.h"
#include "net/db/db.h"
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

template <class Event, class Request>
bool Send(const Event& event, const Request& request) {
  return net::WsClient::Instance().SendEvent(event, request);
}

pb::CommID CommIdTo(const std::string& userId) {
  pb::CommID id = SocialHelper::SelfCommId();
  id.set_touserid(userId);
  return id;
}

// Returns a request for the first page of players, as chosen by the server.
pb::GetUsersReq FirstPage() {
  constexpr int PlayersOnPage = 10;
  pb::GetUsersReq request;
  request.set_operationid(SocialHelper::UserId());
  request.mutable_pagination()->set_pagenumber(1);
  request.mutable_pagination()->set_shownumber(PlayersOnPage);
  return request;
}

}  // namespace

void Friend::Init() {
  listener.OnFriendAdded += Bind<&Friend::OnFriendsChanged>(this);
  listener.OnFriendAdded += Bind<&Friend::OnFriendAdded>(this);
  listener.OnFriendDeleted += Bind<&Friend::OnFriendsChanged>(this);
  core::Bus().Subscribe(Bind<&Friend::OnAnswered>(this));
  core::Bus().Subscribe(Bind<&Friend::OnStateReceived>(this));
  // Counts the requests already in the database, so the dot does not wait for the next change.
  RefreshRedDot();
  ManagerOf::Init();
}

void Friend::OnFriendAdded(const LocalFriend& other) {
  // A new friend's request can no longer be open. Closing it here also covers an acceptance that
  // did not mark the request itself.
  CloseApplications({other.FriendUserID}, Constant::AcceptApplication);
}

// Requests the friend list after a change, because the server may accept the change without pushing
// it.
void Friend::OnAnswered(const net::EventPushAnswered& answer) {
  const bool isChange = answer.EventName == Events::FriendDelete ||
                        answer.EventName == Events::FriendResponse ||
                        answer.EventName == Events::FriendResponseAll;
  if (isChange) GetFriendList();
}

// Lets the player ask again, because the server does not repeat a rejection that was lost with the
// connection. If a request is still open, the server ignores the second one.
void Friend::OnStateReceived(const core::EventStateReceived&) {
  asked.clear();
  // Requests that still wait to be sent stay marked. If A and B were asked and only B is waiting,
  // `asked` ends up as {B} and A can be asked again.
  for (const auto& unsent : requests.GetWaiting<pb::AddFriendReq>())
    asked.insert(unsent.commid().touserid());
  listener.OnRequestClosed();
}

void Friend::RefreshRedDot() {
  auto* const dots = core::Context::FindService<ui::RedDotManager>();
  if (!dots) return;
  dots->SetInvoke(ui::RedDotConst::HomeFriendsAdd,
                  static_cast<std::int32_t>(FriendDB::GetActiveApplicationList().size()), false);
}

void Friend::AddFriend(const std::string& toUserId) {
  // Marked before the event, so a screen that checks IsRequestPending in its handler already gets
  // true. OnRefused undoes the mark.
  asked.insert(toUserId);
  listener.OnFriendApply(toUserId);
  pb::AddFriendReq request;
  *request.mutable_commid() = CommIdTo(toUserId);
  // The lambdas copy the user ID, because they can run after this call has returned.
  requests.Send(
      Events::FriendAdd, request,
      {.hasArrived = [toUserId] { return FriendDB::IsFriend(toUserId); },
       .rollBack = [this, toUserId] { OnRefused(toUserId); },
       .onSent = [] { core::TipsDialog::ShowDialog(engine::Localise("label_friend_applied")); }});
}

void Friend::OnRefused(const std::string& userId) {
  asked.erase(userId);
  listener.OnRequestClosed();
}

// Only asks the server. The friend stays in the local list until the deletion is pushed or the
// list requested by OnAnswered arrives.
bool Friend::DeleteFriend(const std::string& toUserId) {
  pb::DeleteFriendReq request;
  *request.mutable_commid() = CommIdTo(toUserId);
  return Send(Events::FriendDelete, request);
}

// Does not touch the stored HandleResult, so sending an answer does not by itself close the
// request.
bool Friend::OptFriendApplication(const std::string& toUserId, std::int32_t handleResult) {
  listener.OnFriendApply(toUserId);
  pb::AddFriendResponseReq request;
  *request.mutable_commid() = CommIdTo(toUserId);
  request.set_handleresult(handleResult);
  return Send(Events::FriendResponse, request);
}

// Only closes the requests. Accepted friends arrive in a separate notification.
void Friend::CloseApplications(const std::vector<std::string>& userIds, std::int32_t handleResult) {
  for (const std::string& userId : userIds) {
    auto request = FriendDB::GetApplication(userId);
    // A request that is missing or already has this result is skipped, so repeating the call
    // notifies nobody twice.
    if (!request || request->HandleResult == handleResult) continue;
    request->HandleResult = handleResult;
    // Saved first, then counted, then announced, because RefreshRedDot and the screens read the
    // database. With three open requests and one closed here, the dot gets 2.
    net::DB::UpdateItem(*request);
    RefreshRedDot();
    if (handleResult == Constant::RejectApplication) listener.OnApplicationRejected(*request);
    if (handleResult == Constant::AcceptApplication) listener.OnApplicationAccepted(*request);
  }
}

bool Friend::OptAllFriendApplication(std::int32_t handleResult) {
  pb::AddFriendResponseAllReq request;
  request.set_handleresult(handleResult);
  return Send(Events::FriendResponseAll, request);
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
