/*
 * Shows the host of a visited home with level, likes and friendship state, and handles liking,
 * friend requests and leaving. A like changes the display first and is then sent through
 * HubManager; a matching refusal from the server turns it back. The friendship button is derived
 * anew from the friend services whenever a followed event arrives. Closing the dialog publishes a
 * reload with the player's own data, which brings back their room.
 */
#include "home/visits/visitor_home_info_dialog.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/kits/string_kit.h"
#include "core/loading/transitions.h"
#include "core/services/context.h"
#include "engine/text/icon.h"
#include "home/hub/hub_manager.h"
#include "net/copy/transfer.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "progression/player/player_level_handler.h"
#include "social/friends/friend.h"
#include "social/user/user_db.h"

namespace racer::home {

using core::Context;
using net::WsClientEvents;

RACER_COMPONENT(HomeInfoItem);
RACER_COMPONENT(VisitorHomeInfoDialog);

void HomeInfoItem::Setup(const pb::UserInfo& host) {
  const auto user = net::Transfer::Adapt<net::LocalUser>(host);
  headView->Setup(user);
  userName->Setup(user);
  const auto row = progression::PlayerLevelHandler::GetLevel(host.exp());
  level->SetText(std::to_string(row ? row->Level : 1));
}

void HomeInfoItem::SetLike(bool isLike, std::int64_t likeValue) {
  constexpr std::int64_t WrittenInFull = 100'000;
  likeNumValue = likeValue;
  // Exactly one of the two objects is active. IsLiked reads the state back from this button, so
  // the button's visibility is the only record of it.
  likeBtn->SetActive(!isLike);
  likeNumItem->SetActive(isLike);
  const std::string count = core::StringKit::NumberFormat(likeValue, WrittenInFull);
  likeNum->SetText(count);
  btnLikeNum->SetText(count);
}

void HomeInfoItem::Like(bool isLiked) {
  // Subscribes with the first change only, so that later clicks do not add the handler again.
  if (!std::exchange(hasChanged, true)) {
    core::Bus().Subscribe(engine::Bind<&HomeInfoItem::OnRefused>(this));
  }
  // With 41 likes, liking shows 42 at once; if the server refuses, OnRefused returns to 41.
  SetLike(isLiked, likeNumValue + (isLiked ? 1 : -1));
  Context::Services<HubManager>().Like(headView->GetUserId(), isLiked);
}

void HomeInfoItem::OnRefused(const net::EventPushRefused& refusal) {
  // The state on display tells which change was made last: if it is liked, only a refused
  // UserPraise reverts it, and a refused UserUnPraise is ignored.
  const std::string_view change =
      IsLiked() ? WsClientEvents::UserPraise.name : WsClientEvents::UserUnPraise.name;
  if (refusal.EventName == change) SetLike(!IsLiked(), likeNumValue + (IsLiked() ? -1 : 1));
}

void VisitorHomeInfoDialog::Show() {
  Dialog::Show();
  auto& friends = Context::Services<social::Friend>().listener;
  refresh.Follow(*this, [this] { ShowFriendship(); });
  refresh.Follow(friends.OnRequestClosed);
  refresh.Follow(friends.OnFriendAdded);
  refresh.Follow(friends.OnFriendDeleted);
  // The context's GuestInfo is dereferenced here and in the handlers below, so it must be set when
  // the dialog is opened.
  Setup(*dialogContext.GuestInfo);
}

void VisitorHomeInfoDialog::Setup(const HubDataGuest& guestInfo) {
  item->Setup(guestInfo.UserInfo);
  item->SetLike(guestInfo.PraiseState, social::UserDBCache::Transfer(guestInfo.UserInfo).PraiseNum);
  ShowFriendship();
}

void VisitorHomeInfoDialog::ShowFriendship() {
  const std::string& userId = dialogContext.GuestInfo->UserInfo.userid();
  const bool wasAsked = Context::Services<social::Friend>().IsRequestPending(userId);
  addBtnIcon->SetIcon(wasAsked ? "claimed" : "addFriend");
  addBtn->SetActive(!social::FriendDB::IsFriend(userId));
}

void VisitorHomeInfoDialog::OnClickAdd() {
  const std::string& userId = dialogContext.GuestInfo->UserInfo.userid();
  auto& friends = Context::Services<social::Friend>();
  // The button stays active while a request is pending and only its icon differs, so further
  // clicks end here.
  if (friends.IsRequestPending(userId)) return;
  friends.AddFriend(userId);
  // The followed events report closed requests and added or deleted friends, not a request just
  // sent, so the icon is updated here.
  ShowFriendship();
}

void VisitorHomeInfoDialog::OnClickMotorcycle() { core::Open<VisitHomeListDialog>(); }

// Plays the sound of the back button, because the dialog does not close at once.
bool VisitorHomeInfoDialog::HandleBackEvent() {
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxBack);
  OnBackClick();
  return true;
}

// Ends the visit: TransitionFade::Hide closes all dialogs, and OnClosed then shows the player's own
// room.
void VisitorHomeInfoDialog::OnBackClick() {
  core::TransitionFade::Instance()->Show([] { core::TransitionFade::Instance()->Hide(); });
}

// Shows the player's own room again, however the visit ends.
void VisitorHomeInfoDialog::OnClosed() {
  // SubSceneHomeHub shows this at once if it is active, and otherwise when it is next enabled.
  core::Bus().Publish(EventHubReload{Context::Services<HubManager>().HubData});
}

}  // namespace racer::home
