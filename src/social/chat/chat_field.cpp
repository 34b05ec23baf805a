/*
 * Runs the open conversation: loads its history, sends the player's input, shows new, failed and
 * revoked messages, and fits the list above the keyboard. Enter chooses the conversation and has
 * to come before loading or sending. The field and the input share one draft, localMsgStruct. The
 * listeners stay registered between conversations, so IsHere decides whether a new or failed
 * message belongs to the open one, and ClearData makes it refuse them by emptying the source.
 */
#include "social/chat/chat_field.h"

#include "core/dialog/tips_dialog.h"
#include "core/platform/reg.h"
#include "engine/data/localisation.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/screen_points.h"
#include "net/words/sensitive_words.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_view_ext.h"
#include "social/friends/friend_db.h"
#include "social/groups/group_db.h"

namespace racer::social {

using core::TipsDialog;
using engine::Bind;
using engine::Localise;

RACER_COMPONENT(ChatField);

namespace {

constexpr float ScrollTime = 0.5f;

}  // namespace

void ChatField::OnCreated() {
  net::SensitiveWords::Init();
  // Registered here and not in Enter, which runs for each conversation and would add the same
  // handlers again.
  auto& listener = core::Context::Services<SocialController>().ChatNotify.Listener;
  listener.OnRecvNewMessage += Bind<&ChatField::EventRecvNewMessage>(this);
  listener.OnRevokeMessage += Bind<&ChatField::EventRevokeMessage>(this);
  listener.OnSendMessageError += Bind<&ChatField::EventSendMessageError>(this);
  bubble->onOperationEvent += Bind<&ChatField::OnMsgOperation>(this);
  bubble->onBubbleClose += Bind<&ChatField::OnMenuClosed>(this);
}

void ChatField::Enter(const std::string& source, std::int32_t type, const net::LocalUser& self) {
  sourceId = source;
  sessionType = type;
  selfData = self;
  // A fresh draft for each conversation, so that no text or quote is carried over from the last
  // one. The input gets the same object, not a copy; its second callback drops the quote from it.
  localMsgStruct = std::make_shared<MsgStruct>();
  localMsgStruct->RecvID = sourceId;
  localMsgStruct->SessionType = sessionType;
  chatInput->Setup(
      localMsgStruct, [this] { OnSelectedAtOption(); },
      [this] { localMsgStruct->QuoteElem.reset(); });
  chatList->Setup(
      [this](engine::RectTransform& at, const ChatContentData& data) { bubble->Show(at, data); });
  chatList->PreLoadHistoryMsg = [this] { PreLoadHistoryMessage(); };
  dropDown->CloseImmediate();
  // Must come before the first load, or the history would be put in front of the previous
  // conversation's messages.
  chatList->SetItems({});
  PreLoadHistoryMessage();
  MarkRead();
}

void ChatField::ClearData() {
  sourceId.clear();
  selfData = {};
  sessionType = 0;
  chatList->SetItems({});
}

void ChatField::MarkRead() {
  core::Context::Services<SocialController>().ConvHandler.MarkConversationRead(
      ChatUtil::GetConvIDBySessionType(sourceId, sessionType));
}

// Returns the localisation key of the first reason not to send the draft, or null if there is
// none. The draft must exist. A clan that isn't found doesn't count as muted.
const char* ChatField::GetSendError() const {
  const std::string& text = localMsgStruct->Content;
  if (text.empty()) return "label_message_empty";
  if (sessionType == ChatConst::SingleChatType && !FriendDB::IsFriend(sourceId)) {
    return "label_chat_deleted";
  }
  if (sessionType == ChatConst::ClanChatType) {
    const auto clan = GroupDB::GetJoinedGroup(sourceId);
    if (clan && clan->MuteSwitch == Constant::SwitchOn) return "group_mute_switch_on";
  }
  return net::SensitiveWords::HasSensitiveWords(text) ? "tip_text_illegal" : nullptr;
}

// The message appears when the server has sent its copy, or when it has failed.
void ChatField::OnSendMessage() {
  if (!localMsgStruct) return;
  if (const char* error = GetSendError()) return TipsDialog::ShowDialog(Localise(error));
  // Copied first, because the input shares the draft and may change it in OnSendMessage.
  const MsgStruct message = *localMsgStruct;
  chatInput->OnSendMessage();
  core::Context::Services<SocialController>().Integration.SendNormalMessage(message, sourceId,
                                                                            sessionType);
}

bool ChatField::IsHere(const MsgStruct& message) const {
  // The source is compared through GetSourceId, as the RecvID of an incoming message need not be
  // the conversation's source.
  return !sourceId.empty() && message.SessionType == sessionType &&
         ChatNotify::GetSourceId(message) == sourceId;
}

void ChatField::ShowMessage(const MsgStruct& message) {
  // Replaces a message that is already listed, such as one whose status has changed, so that it
  // doesn't appear twice.
  chatList->AddOrReplaceItem(message);
  // An open menu must keep pointing at its message.
  scrollsLater = bubble->IsShowing();
  if (!scrollsLater) chatList->ScrollToEnd(ScrollTime);
}

void ChatField::OnMenuClosed() {
  // Makes up for the scroll that ShowMessage put off. The exchange resets the flag, so closing the
  // menu again doesn't scroll.
  if (std::exchange(scrollsLater, false) && chatList) chatList->ScrollToEnd(ScrollTime);
}

void ChatField::EventRecvNewMessage(const MsgStruct& message) {
  if (!IsHere(message)) return;
  ShowMessage(message);
  MarkRead();
}

void ChatField::EventRevokeMessage(const MsgStruct& revoke) {
  // The Content of a revoke message is the ClientMsgID of the message it takes back.
  chatList->RemoveItem(revoke.Content);
}

void ChatField::EventSendMessageError(const pb::MsgDataResp*, const MsgStruct* message) {
  if (!message || !IsHere(*message)) return;
  // A revoke has no bubble of its own. Since OnMsgOperation removed the message before the server
  // answered, a failed revoke puts it back, provided that it is still in the database.
  if (message->ContentType != Constant::Revoke) return ShowMessage(*message);
  if (const auto stays = ChatDbUtil::GetLocalChatLog(message->Content)) {
    chatList->RestoreItem(LocalChatLogExt::ToMsgStruct(*stays));
  }
}

void ChatField::PreLoadHistoryMessage() {
  std::vector<MsgStruct> items =
      core::Context::Services<SocialController>().ChatHandler.GetHistoryMessageList(
          localMsgStruct->RecvID, sessionType, ChatList::OnePageMsgCount,
          chatList->GetTriggerPreLoadMsg());
  // A page can overlap with the list, for example by the message it starts from. If the list
  // begins with m5 and the page is m3, m4, m5, just m3 and m4 are added.
  std::erase_if(items,
                [this](const MsgStruct& message) { return chatList->Holds(message.ClientMsgID); });
  if (items.empty()) return;
  if (chatList->IsEmpty()) {
    chatList->SetItems(std::move(items));
  } else {
    // The page is ordered from the oldest, so inserting it whole at the front keeps the list in
    // order.
    chatList->AddItemsAt(0, std::move(items));
  }
}

void ChatField::OnSelectedAtOption() {
  dropDown->Setup(selfData, GroupDB::GetGroupMemberListByGroupID(localMsgStruct->RecvID),
                  [this](const net::LocalUser& user) { chatInput->OnAtOptionSelected(user); });
  dropDown->Open();
}

void ChatField::OnMsgOperation(const ChatContentData& data, OperationType operation) {
  const MsgStruct& message = data.MsgStruct;
  auto& integration = core::Context::Services<SocialController>().Integration;
  switch (operation) {
    case OperationType::Copy:
      core::Reg::PlatformAPI().CopyToClipboard(ChatViewExt::GetContentText(message));
      return TipsDialog::ShowDialog(Localise("copy_success"));
    case OperationType::Quote:
      // The quote waits in the draft and goes out with the next message, unless the input drops it
      // first.
      localMsgStruct->QuoteElem = QuoteElem{"", message.CopyForQuoting()};
      return chatInput->OnQuoteMessage(message);
    case OperationType::Mention:
      return chatInput->OnMention(data.PlayerData);
    case OperationType::Revoke:
      // Removed without waiting for the server; EventSendMessageError restores it if the revoke
      // fails.
      chatList->RemoveItem(message.ClientMsgID);
      return integration.SendRevokeMsg(message.ClientMsgID, sourceId, sessionType);
    case OperationType::Delete:
      chatList->RemoveItem(message.ClientMsgID);
      return integration.DeleteMsg(message.ClientMsgID);
  }
}

void ChatField::OnKeyBoardChanged(float height) {
  keyboardHeight = height;
  OnSizeChanged();
}

// Moves the input above the keyboard, and the messages above the input.
void ChatField::OnSizeChanged() {
  float bottom = 0;
  if (keyboardHeight > 0) {
    const engine::Canvas* canvas = GetComponentInParent<engine::Canvas>();
    const auto edge =
        ScreenToLocal(GetRect(), canvas ? canvas->GetCamera() : nullptr, {0, keyboardHeight});
    // The distance from the field's lower edge to the top of the keyboard. With the lower edge at
    // -400 and the keyboard reaching -100, the input moves up by 300. A keyboard that ends below
    // the field gives 0, as does a point that can't be converted.
    if (edge) bottom = std::max(edge->y - GetRect().GetLocalRect().y, 0.0f);
  }
  chatInput->GetRect().SetAnchoredY(bottom);
  const engine::Vector2 low = chatContent->GetOffsetMin();
  // Moves just the lower edge of the messages: a bottom of 300, an input 80 high and an offset of
  // 10 put it at 390.
  chatContent->SetOffsets({low.x, bottom + chatInput->GetRect().GetHeight() + offset.y},
                          chatContent->GetOffsetMax());
  chatList->ScrollToEnd(0);
}

void ChatField::OnLateUpdate() {
  // Not a width and a height but two heights, the field's and the input's. Checking them each
  // frame catches an input that grows with its text.
  const engine::Vector2 size(GetRect().GetHeight(), chatInput->GetRect().GetHeight());
  // The new heights are stored before OnSizeChanged runs, so a change is handled once.
  if (std::exchange(shownSize, size) != size) OnSizeChanged();
}

}  // namespace racer::social
