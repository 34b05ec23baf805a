/*
 * Fills the chat list from the database, opens a chat on a click and a menu on a long press.
 * Refresh turns the stored conversations into view models, and the list widget calls ShowRow to
 * copy one of them into a row. The menu works on its own copy and passes its clicks to the panel's
 * static functions, which forward them to the conversation handler. The handler's change events
 * lead back to Refresh, which rebuilds the whole list.
 */
#include "social/chat/conversation_panel.h"

#include "core/kits/time_kit.h"
#include "engine/data/localisation.h"
#include "net/analytics/page_open_report.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_handler.h"
#include "social/chat/chat_screens.h"
#include "social/chat/chat_view_ext.h"
#include "social/chat/conversation_handler.h"
#include "social/clan/clan_handler.h"

namespace racer::social {

using engine::Bind;
using engine::Localise;

RACER_COMPONENT(ConversationItem);
RACER_COMPONENT(ConversationItemBubble);
RACER_COMPONENT(ConversationPanel);

namespace {

// Returns the labels for unread mentions of the player or of all members.
std::string GetAtText(std::int32_t groupAtType) {
  // AtAllAtMe matches both tests and gives both labels, the player's own first. The text stays
  // empty if neither matches, and ShowLatestMessage then hides the label.
  std::string text;
  const auto add = [&](const char* key) { text += "[" + Localise(key) + "]"; };
  if (groupAtType == AtConstant::AtMe || groupAtType == AtConstant::AtAllAtMe) add("chat_at_me");
  if (groupAtType == AtConstant::AtAll || groupAtType == AtConstant::AtAllAtMe) add("chat_at_all");
  return text;
}

}  // namespace

void ConversationItem::Setup(ConversationViewModel conversation) {
  ViewModel = std::move(conversation);
  SetView();
}

// Returns the head that SetView has made visible, so that the menu opens next to it. Both take an
// empty UserID as the sign of a group.
const engine::RectTransform& ConversationItem::GetHead() const {
  return ViewModel.UserID.empty() ? groupHead->GetRect() : userHead->GetRect();
}

void ConversationItem::SetView() {
  const bool isGroup = ViewModel.UserID.empty();
  // Both heads are switched on every call, because a later Setup can turn a player's row into a
  // group's.
  userHead->GetObject().SetActive(!isGroup);
  groupHead->GetObject().SetActive(isGroup);
  if (isGroup) {
    groupHead->Setup(ViewModel.FaceUrl);
    userName->SetNameText(ViewModel.GetDisplayName());
  } else {
    userHead->Setup(ViewModel.UserID);
    userName->Setup(ViewModel.UserID);
  }
  pined->SetActive(ViewModel.IsPinned);
  doNotDisturb->SetActive(ViewModel.RecvMsgOpt != ChatConst::ReceiveMessage);
  constexpr int MaxShown = 99;
  unreadCountObj->SetActive(ViewModel.UnreadCount > 0);
  // A count of 99 is shown as it is, while 100 becomes "99+".
  unreadCountText->SetText(ViewModel.UnreadCount > MaxShown
                               ? fmt::format("{}+", MaxShown)
                               : std::to_string(ViewModel.UnreadCount));
  ShowLatestMessage();
}

void ConversationItem::ShowLatestMessage() {
  const bool isEmpty = ViewModel.LatestMsg.empty();
  // Without a latest message there is no mention label either, whatever GroupAtType holds.
  const std::string mention = isEmpty ? "" : GetAtText(ViewModel.GroupAtType);
  atText->GetObject().SetActive(!mention.empty());
  atText->SetText(mention);
  lastMessage->SetText(isEmpty ? "--" : ChatViewExt::JoinLines(ViewModel.LatestMsg));
  // Converts the send time from milliseconds to the seconds of the server time. A message sent at
  // 12,500 has an age of 72 - 12 = 60 when the server time is 72.
  const std::int64_t age = core::TimeKit::GetServerTime() - ViewModel.LatestMsgSendTime / 1000;
  lastMessageTime->GetObject().SetActive(!isEmpty);
  lastMessageTime->SetText(ChatHandler::GetIntervalByStamp(age));
}

void ConversationItemBubble::SetData(const engine::RectTransform& head,
                                     ConversationViewModel conversation) {
  ViewModel = std::move(conversation);
  // The labels name what a click will do, not the current state.
  pinText->SetTerm(ViewModel.IsPinned ? "ui_unpin" : "ui_pin");
  const bool isUnmuted = ViewModel.RecvMsgOpt == ChatConst::ReceiveMessage;
  msgTipsText->SetTerm(isUnmuted ? "ui_mute" : "ui_unmute");
  ShowTipsBelow(head);
}

void ConversationItemBubble::OnClickPin() {
  ConversationPanel::OnClickPin(ViewModel);
  // The panel's refresh waits while the menu is showing, so the list can follow the change only
  // once the menu is hidden.
  HideTips();
}

void ConversationItemBubble::OnClickMsgTips() {
  ConversationPanel::OnClickMsgTips(ViewModel);
  HideTips();
}

void ConversationItemBubble::OnClickDelete() {
  ConversationPanel::OnClickDelete(ViewModel);
  HideTips();
}

void ConversationPanel::OnCreated() {
  // Set before the first Refresh, because the list needs this function to fill its rows.
  conversationListPanel->bind = Bind<&ConversationPanel::ShowRow>(this);
  auto& listener = core::Context::Services<SocialController>().ConvHandler.Listener;
  refresh.Follow(*this, [this] { Refresh(); });
  // A new message would move the chats, and the open menu would point at another chat than the one
  // that it deletes.
  refresh.WaitWhile([this] { return conversationItemBubble->IsShowing(); });
  refresh.Follow(listener.OnConvChanged);
  refresh.Follow(listener.OnConvSync);
  Refresh();
}

void ConversationPanel::Show() {
  net::PageOpenReport::Report(net::PageOpenEvent::SocialChat);
  Refresh();
}

void ConversationPanel::Refresh() {
  const auto clan = ClanHandler::GetLocalClan();
  conversations.clear();
  for (const LocalConversation& one : ConversationDBUtil::GetAllLocalConversationList()) {
    if (one.ConversationType == ChatConst::TeamChatType) continue;
    const bool isClan = one.ConversationType == ChatConst::ClanChatType;
    // Hides chats of clans that the player isn't in. If the clan's group is "b", a stored clan
    // chat of group "a" is skipped, and without a clan all of them are.
    if (isClan && (!clan || clan->GroupID != one.GroupID)) continue;
    conversations.push_back(ConversationDBUtil::Transfer(one));
  }
  // The vector must be complete by now, because ShowRow looks up the row's index in it, and at()
  // throws outside its range.
  conversationListPanel->SetCount(static_cast<int>(conversations.size()), true);
  empty->SetActive(conversations.empty());
}

void ConversationPanel::ShowRow(engine::SceneObject& row, int index) {
  row.Require<ConversationItem>().Setup(conversations.at(index));
}

void ConversationPanel::OnItemClick(engine::Ref<ConversationItem> item) {
  // Hides only the badge of this row. The stored count isn't changed here.
  item->HideUnread();
  const ConversationViewModel& chat = item->GetViewModel();
  core::Open<ChatDialog>(
      ChatDialogCtx{{}, chat.GetDisplayName(), chat.UserID, chat.GroupID, chat.SessionType});
}

// Called repeatedly during a long press.
void ConversationPanel::OnLongClickListener(engine::Ref<ConversationItem> item) {
  if (conversationItemBubble->IsShowing()) return;
  conversationItemBubble->SetData(item->GetHead(), item->GetViewModel());
}

void ConversationPanel::OnClickPin(const ConversationViewModel& conversation) {
  core::Context::Services<SocialController>().ConvHandler.MarkConversationPinned(
      conversation.ConversationID);
}

void ConversationPanel::OnClickMsgTips(ConversationViewModel& conversation) {
  // Flips the caller's copy first and then sends the new value. Anything but ReceiveMessage counts
  // as muted, as in SetView and SetData, and so turns back into ReceiveMessage.
  conversation.RecvMsgOpt = conversation.RecvMsgOpt == ChatConst::ReceiveMessage
                                ? ChatConst::ReceiveNotNotifyMessage
                                : ChatConst::ReceiveMessage;
  core::Context::Services<SocialController>().ConvHandler.MarkConversationRecvMsgOpt(
      conversation.ConversationID, conversation.RecvMsgOpt);
}

void ConversationPanel::OnClickDelete(const ConversationViewModel& conversation) {
  core::Context::Services<SocialController>().ConvHandler.DeleteConversation(
      conversation.ConversationID, conversation.GetSourceId(), conversation.SessionType);
}

}  // namespace racer::social
